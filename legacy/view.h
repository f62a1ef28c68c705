#pragma once

#include "base/ui/view/view_container.h"
#include "base/ui/view/view_transitions.h"
#include "legacy/widgets.h"

namespace Yarnkit {

using Parlex::ViewExtra;
using Parlex::ViewExtraBackground;
using Parlex::ViewTransition;
using Parlex::ViewTransitionCanvasGroup;
using Parlex::ViewTransitionTransformMove;
using Parlex::ViewTransitionTransformRotate;
using Parlex::ViewTransitionTransformScale;

// Goes on a part of a view that moves when the view appears and disappears.
class ViewTransitionEntity : public MonoCached, public Parlex::ViewPart {
 public:
  void Describe(Fields& fields) override { DescribePart(fields); }
};

struct ViewRules {
  static constexpr float kDuration = 0.3f;
  static constexpr bool kStartsAtZero = true;
};

class View : public Parlex::BasicView<MonoCached, ViewRules> {
 public:
  View() { _destroyOnClose = false; }  // its container destroys it
  std::string BackdropName() override { return Owner().Name() + " Background"; }
};

// The views of this framework, one on top of the other.
class ViewContainer : public Parlex::BasicViewContainer<MonoSingleton<ViewContainer>, View> {
 public:
  void OnEnable() override;
  void OnDisable() override;
};

class ViewHelper {
 public:
  static Task<Ref<View>> PushAsync(std::string viewAsset);
};

// Opens a view when it is clicked.
class UIButtonOpenView : public Parlex::BasicViewButtonOpen<View, ViewHelper> {};

}  // namespace Yarnkit
