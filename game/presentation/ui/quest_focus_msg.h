#pragma once

#include "engine/core/clock.h"
#include "game/presentation/ui/focus_overlay.h"

class Canvas;
class Text;

namespace Game {

// The frame with a message and no hand. A tap anywhere ends it, and so does the back key; once
// there was time to read it, an attempt to walk or jump ends it, too.
class Quest_Focus_Msg : public QuestFocus<Quest_Focus_Msg> {
 public:
  static constexpr char kName[] = "Quest_Focus_Msg";

  static void Focus(const Ref<RectTransform>& target, const std::string& message,
                    const BoundCall& onFocusCompleted = {}, const Vec2& extend = {0, 0});
  // In pixels from the bottom left; the zero point means the screen's middle.
  static void FocusScreen(const Vec3& screenPoint, const Vec2& focusSize,
                          const std::string& message, const BoundCall& onFocusCompleted = {},
                          const Vec2& extend = {0, 0});
  static void FocusWorld(const Vec3& worldPoint, const Vec2& focusSize, const std::string& message,
                         const BoundCall& onFocusCompleted = {}, const Vec2& extend = {0, 0});

  // Measured from the canvas's middle, which is also the result without a canvas or camera.
  static Vec2 WorldToCanvasPosition(const Ref<Canvas>& canvas, const Vec3& worldPosition);

  void SetScreenPoint(const Vec3& point) { GetTransform().SetPosition(point); }

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

 protected:
  void FindParts() override;
  void SetArmed(bool isArmed) override;
  void OnIntro() override { _shownTime = Clock::UnscaledTime(); }
  void PlaceMessage() override;
  Vec2 ScreenPoint(const Vec3& point) const override;

 private:
  static void Begin(const FocusTarget& target, const std::string& message,
                    const BoundCall& onFocusCompleted);
  void EndIfArmed();

  double _shownTime = 0;
  Ref<Text> _messageText;
  Ref<RectTransform> _messageAnchor;  // what moves with the text; else the text alone
  float _messageAboveOffset = 140;    // pixels above the frame
  Ref<Button> _buttonLeft, _buttonRight, _buttonTop, _buttonDown;
};

}  // namespace Game
