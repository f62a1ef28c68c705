#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/components/mono_cached.h"
#include "engine/core/authored_event.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"

namespace Parlex {

class Popup;

// One movement of a popup's opening. Closing plays it backwards.
class PopupAnimation : public Object {
 public:
  virtual Tween GetTween(Popup&, float /*duration*/) { return {}; }
  virtual void OnPopupOpened(Popup&) {}  // taps count from now on
  virtual void OnPopupGone() {}

  const Vec2& DurationRange() const { return _durationRange; }
  void Describe(Fields& fields) override { fields("_durationRange", _durationRange); }

 private:
  Vec2 _durationRange{0, 1};  // shares of the opening
};

// On the root of every popup template. It opens as soon as it exists; Close plays it backwards
// and destroys it. A Close while it opens is done when the opening has ended.
class Popup : public MonoCached {
 public:
  AuthoredEvent<> OnOpenStart, OnOpenEnd, OnCloseStart;
  AuthoredEvent<> OnCloseEnd;  // once for each opening, when it has left the stack

  void Close();
  void CloseForced(bool immediately);  // immediately: it is gone when this returns

  float OpenDuration() const { return _openDuration; }
  float CloseDuration() const { return _closeDuration; }
  bool IgnoreTimeScale() const { return _ignoreTimeScale; }
  bool IsOpen() const { return _stage == Stage::Open; }
  Ref<::CanvasGroup> CanvasGroup();
  void SetEnabledForBackKey(bool enabled);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

 private:
  enum class Stage { Gone, Opening, Open, Closing };

  void BuildSequence();
  void OnOpened();
  void BeginClosing();
  void SetInteractable(bool interactable);

  Ref<::CanvasGroup> _canvasGroup;
  float _openDuration = 0.1f, _closeDuration = 0.1f;  // seconds
  bool _ignoreTimeScale = false;
  Shared<Audio::AudioConfig> _sfxOpen, _sfxClose;
  std::vector<Owned<PopupAnimation>> _animations;

  Stage _stage = Stage::Gone;
  bool _closeRequested = false;
  int64_t _obeysBackKeySince = INT64_MAX;  // the first frame whose key press is its own
  Sequence _sequence;
};

}  // namespace Parlex
