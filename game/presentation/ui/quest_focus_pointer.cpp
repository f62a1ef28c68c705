/*
 * Frames a target with an optional message and a hand, and decides which taps may end the focus.
 * Each static entry point ends in Focus with a FocusOptions, which stores the tap permissions,
 * sets up message and hand, and calls Show last. The overrides supply what is special to this
 * overlay: finding its parts, arming its buttons, fading the message in and placing it. FindParts
 * has to come before the message is set, since ShowMessage relies on what it found.
 */
#include "game/presentation/ui/quest_focus_pointer.h"

#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "game/presentation/config/factory_prefab.h"
#include "game/presentation/ui/ui_global_canvas.h"

namespace Game {

REGISTER_TYPE(Quest_Focus_Pointer, "Game.Quest_Focus_Pointer", Parlex::MonoBase);

namespace {
constexpr float kMessageGap = 4;  // pixels above the frame
}

void Quest_Focus_Pointer::Focus(const FocusOptions& options) {
  Ref<Quest_Focus_Pointer> overlay =
      Ensure(Factory_Prefab::QuestFocusPointer(), UIGlobalCanvas::ContainerOverlay());
  if (!overlay) return;
  // SetArmed reads both permissions, so they have to be stored before Show starts the focus.
  overlay->_allowBlockTargetClick = options.dismissOnClickFocusBox;
  overlay->_allowCloseOnClick = options.dismissOnClickOutside;
  overlay->ShowMessage(options.showMessage ? options.message : "");
  overlay->ShowHand(options.showHand, options.handOffset);
  overlay->Show({.mode = options.focusMode,
                 .rect = options.uiTarget,
                 .point = options.point,
                 .offset = options.offsetPosition,
                 .extend = options.extendSize},
                options.onCompleted);
}

void Quest_Focus_Pointer::Focus(const Ref<RectTransform>& target, const std::string& message,
                                const BoundCall& onFocusCompleted, const Vec2& extend) {
  // The other options keep their defaults: the hand is shown at the frame's middle, and a tap on
  // the frame or outside it ends the focus.
  Focus({.uiTarget = target,
         .extendSize = extend,
         .message = message,
         .onCompleted = onFocusCompleted});
}

void Quest_Focus_Pointer::FocusScreen(const Vec3& screenPoint, const Vec2& focusSize,
                                      const std::string& message, const BoundCall& onFocusCompleted,
                                      const Vec2& extend) {
  // The size around the point is the sum: 80 by 80 with an extend of 10 by 10 makes 90 by 90.
  Focus({.focusMode = TargetMode::ScreenPoint,
         .point = screenPoint,
         .extendSize = focusSize + extend,
         .message = message,
         .onCompleted = onFocusCompleted});
}

void Quest_Focus_Pointer::FocusWorld(const Vec3& worldPoint, const Vec2& focusSize,
                                     const std::string& message, const BoundCall& onFocusCompleted,
                                     const Vec2& extend) {
  Focus({.focusMode = TargetMode::WorldPoint,
         .point = worldPoint,
         .extendSize = focusSize + extend,
         .message = message,
         .onCompleted = onFocusCompleted});
}

void Quest_Focus_Pointer::Describe(Fields& fields) {
  FocusOverlay::Describe(fields);
  fields("_textMessage", _textMessage);
  fields("_message", _message);
  fields("_btnBlockTargetClick", _btnBlockTargetClick);
  fields("_btnCloses", _btnCloses);
  fields("_hand", _hand);
}

void Quest_Focus_Pointer::FindParts() {
  if (!_textMessage) _textMessage = GetInChildren<Text>(true);
  if (_textMessage && !_message) _message = _textMessage->GetRect();
  // The fade in OnIntro needs a group on the board, so one is added where it is lacking.
  if (_message) _msgCanvasGroup = _message->Owner().Get<CanvasGroup>();
  if (_message && !_msgCanvasGroup) _msgCanvasGroup = _message->Owner().Add<CanvasGroup>();

  // Taken before the loop, because the loop itself fills the list. Asking again for each button
  // would stop after the first close button, while this way three of them are all added.
  bool listsNone = _btnCloses.empty();
  Ref<Button> firstClose;
  for (const Ref<Button>& button : Buttons()) {
    // Tested first, so a button that matches here is never taken for the one over the frame.
    if (IsNamed(button, {"close"})) {
      if (!firstClose) firstClose = button;
      if (listsNone) _btnCloses.push_back(button);
    } else if (!_btnBlockTargetClick && IsNamed(button, {"block", "target"})) {
      _btnBlockTargetClick = button;
    }
  }
  for (Ref<Button>& close : _btnCloses) {
    // An empty entry in a given list is filled with the first close button found; if there is none
    // it stays null, and SetArmed skips it.
    if (!close) close = firstClose;
    BindToEnd(close);
  }
  BindToEnd(_btnBlockTargetClick);
}

void Quest_Focus_Pointer::SetArmed(bool isArmed) {
  if (_btnBlockTargetClick) {
    // Ending the focus needs both the armed state and the permission, but taking hits depends on
    // the permission alone. With the permission given and the button not yet armed, a tap on the
    // frame is caught and ends nothing.
    _btnBlockTargetClick->SetInteractable(isArmed && _allowBlockTargetClick);
    if (Ref<Graphic> area = _btnBlockTargetClick->TargetGraphic())
      area->SetTakesHits(_allowBlockTargetClick);
  }
  // Here just the response changes; the graphics of the close buttons are left as they are.
  for (const Ref<Button>& close : _btnCloses)
    if (close) close->SetInteractable(isArmed && _allowCloseOnClick);
}

void Quest_Focus_Pointer::OnIntro() {
  // A fade still running from an earlier focus would write to the same alpha as the new one.
  _tweenMsg.Kill();
  if (!_msgCanvasGroup) return;
  _msgCanvasGroup->SetAlpha(0);
  _tweenMsg = Tween::Fade(_msgCanvasGroup, 1, _duration).SetEase(Ease::Linear);
}

void Quest_Focus_Pointer::PlaceMessage() {
  if (_message) PlaceBeside(*_message, kMessageGap);
}

void Quest_Focus_Pointer::ShowMessage(const std::string& message) {
  if (!_textMessage) return;
  _textMessage->SetContent(message);
  // Hides the whole board, not just the text. FindParts made _message the text's own rect if there
  // was no board, so it is set whenever the text is.
  _message->Owner().SetActive(!message.empty());
}

void Quest_Focus_Pointer::ShowHand(bool isShown, const Vec2& offset) {
  if (!_hand) return;
  _hand->Owner().SetActive(isShown);
  if (!isShown) return;
  // The parent comes first, because the anchored position is relative to it. A hidden hand is not
  // moved at all.
  _hand->SetParent(&GetTransform(), false);
  _hand->SetLocalScale(Vec3(1));
  _hand->SetAnchoredPosition(offset);
}

}  // namespace Game
