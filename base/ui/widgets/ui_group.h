#pragma once

#include "base/core/components/mono_base.h"
#include "engine/core/authored_event.h"
#include "engine/tween/tween_handle.h"
#include "engine/ui/canvas_group.h"

namespace Parlex {

// Shows and hides a panel with a fade; hidden it is switched off.
class UIGroup : public MonoBase {
 public:
  Event<> OnShow, OnShowComplete, OnHide, OnHideComplete;

  void Show();
  void Hide(bool immediately = false);

  void Describe(Fields& fields) override;
  void OnDestroy() override { _tween.Stop(); }

 private:
  Ref<CanvasGroup> Group();
  void EndHide();

  float _fadeInDuration = 0.3f;  // from invisible
  Ease _fadeInEase = Ease::OutSine;
  float _fadeOutDuration = 0.2f;
  Ease _fadeOutEase = Ease::Linear;
  AuthoredEvent<> _eventShow, _eventHide;

  Ref<CanvasGroup> _canvasGroup;
  TweenHandle _tween;
};

// Invisible while the developers' switch hides the interface. It still takes touches.
class UIHidden : public MonoBase {
 public:
  void OnCreate() override;

 private:
  void Refresh(const bool&);
  Ref<CanvasGroup> _canvasGroup;
};

}  // namespace Parlex
