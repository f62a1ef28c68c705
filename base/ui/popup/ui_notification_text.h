#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/text/text.h"
#include "engine/tween/tween_handle.h"
#include "engine/ui/canvas_group.h"

namespace Parlex {

// A short message over the open popups. The next one takes its place.
//   UINotificationText::Push(GameConstants::MsgPurchaseSuccess());
class UINotificationText : public MonoCached {
 public:
  // Shows the message for this many seconds; below 0 for the usual time.
  static void Push(const std::string& message, float displayDuration = -1);

  static std::string Shown();  // the message on the screen, empty for none

  // Whether other texts stand at the usual height. Set by the speed course.
  static inline bool (*IsPlaceTaken)() = [] { return false; };
  // The share of the width that an ad covers on the left. Set by the popups beside it.
  static inline float (*CoveredWidth)() = [] { return 0.0f; };

  void Show(const std::string& message, float displayDuration);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void Place();  // makes room for other texts, even for those that come later

  static constexpr float DesignCanvasWidth = 1280;  // pixels; on other widths the text is scaled

  Ref<Text> _txtMain;
  float _fadeInDuration = 0.35f, _scaleDuration = 0.25f;
  Ease _scaleEase = Ease::Linear;
  Vec2 _anchorY{0.7f, 0.75f};           // where the text starts and ends, as shares of the height
  Vec2 _anchorYOverPopup{0.7f, 0.75f};  // the same over other texts, such as a popup's title
  float _moveDuration = 0.4f;
  Ease _moveEase = Ease::Linear;
  float _fadeOutDelay = 0.5f, _fadeOutDuration = 0.9f;

  Ref<RectTransform> _target;  // what moves: the first child
  Ref<CanvasGroup> _canvasGroup;
  TweenGroup _sequence;
  Vec2 _offset{0, 0};  // x as authored; y keeps a scaled text above its place
  float _risen = 0;    // from 0 to 1
  bool _isOverTexts = false;
};

}  // namespace Parlex
