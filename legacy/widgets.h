/*
 * Gathers the shared base widgets under this namespace and adds two thin types that take their
 * behaviour from templates and tweens in the base library.
 */
#pragma once

#include "base/core/components/ui_button_base.h"
#include "base/ui/animation/frame_animations.h"
#include "base/ui/widgets/auto_objects.h"
#include "base/ui/widgets/press_tweens.h"
#include "base/ui/widgets/ui_safe_area.h"
#include "legacy/components.h"

namespace Yarnkit {

using Parlex::UIButtonBase;
using Parlex::UIButtonOpenURL;
using Parlex::UISafeArea;
using Parlex::UITextBase;

// Shrinks something while it is pressed.
class UIGraphicScale : public Parlex::UIPressTweenA {
 public:
  void Describe(Fields& fields) override;
};

// The template arguments choose what is animated: a SpriteRenderer with Sprite frames.
class SpriteRendererAnimated : public Parlex::FrameAnimation<MonoCached, SpriteRenderer, Sprite> {};

}  // namespace Yarnkit
