#pragma once

#include "game/presentation/ui/focus_overlay.h"

class CanvasGroup;
class Text;

namespace Game {

struct FocusOptions {
  TargetMode focusMode = TargetMode::ScreenTarget;
  Ref<RectTransform> uiTarget = {};
  Vec3 point{0, 0, 0};        // in the world, or on the canvas from its middle
  Vec2 offsetPosition{0, 0};  // of the frame from its target
  Vec2 extendSize{0, 0};      // added to the target; the whole size around a point
  std::string message = {};
  bool showMessage = true;
  bool showHand = true;
  Vec2 handOffset{0, 0};               // from the frame's middle
  bool dismissOnClickFocusBox = true;  // else taps reach what is framed
  bool dismissOnClickOutside = true;
  BoundCall onCompleted = {};
};

// The frame with a pointing hand.
//   Quest_Focus_Pointer::Focus({.uiTarget = button, .onCompleted = {this, &Shop::OnShown}});
class Quest_Focus_Pointer : public QuestFocus<Quest_Focus_Pointer> {
 public:
  static constexpr char kName[] = "Quest_Focus_Pointer";

  // While a focus is shown the new one takes its place; the first callback is never called.
  static void Focus(const FocusOptions& options);
  static void Focus(const Ref<RectTransform>& target, const std::string& message,
                    const BoundCall& onFocusCompleted = {}, const Vec2& extend = {0, 0});
  static void FocusScreen(const Vec3& screenPoint, const Vec2& focusSize,
                          const std::string& message, const BoundCall& onFocusCompleted = {},
                          const Vec2& extend = {0, 0});
  static void FocusWorld(const Vec3& worldPoint, const Vec2& focusSize, const std::string& message,
                         const BoundCall& onFocusCompleted = {}, const Vec2& extend = {0, 0});

  void Describe(Fields& fields) override;

 protected:
  void FindParts() override;
  void SetArmed(bool isArmed) override;
  void OnIntro() override;
  void PlaceMessage() override;

 private:
  void ShowMessage(const std::string& message);
  void ShowHand(bool isShown, const Vec2& offset);

  Ref<Text> _textMessage;
  Ref<RectTransform> _message;  // the board behind the text; none: just the text
  Ref<CanvasGroup> _msgCanvasGroup;
  Ref<Button> _btnBlockTargetClick;     // over the frame
  std::vector<Ref<Button>> _btnCloses;  // all around it
  Ref<RectTransform> _hand;
  bool _allowBlockTargetClick = false, _allowCloseOnClick = false;
  Tween _tweenMsg;
};

}  // namespace Game
