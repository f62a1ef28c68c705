/*
 * Frames a target and shows a message beside it until a tap, the back key or a movement key ends
 * the focus. The static entry points turn their target into a FocusTarget and meet in Begin, which
 * fills in the message and hands over to Show. The four buttons are armed and disarmed together,
 * and both kinds of key go through EndIfArmed, so a key does nothing while taps are not accepted
 * either.
 */
#include "game/presentation/ui/quest_focus_msg.h"

#include "base/ui/popup/back_key.h"
#include "engine/core/type_registry.h"
#include "engine/input/input.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "game/presentation/config/factory_prefab.h"
#include "game/presentation/ui/ui_global_canvas.h"

namespace Game {

REGISTER_TYPE(Quest_Focus_Msg, "Game.Quest_Focus_Msg", Parlex::MonoBase);

void Quest_Focus_Msg::Begin(const FocusTarget& target, const std::string& message,
                            const BoundCall& onFocusCompleted) {
  // Without an overlay the request is dropped, and the callback is not called.
  Ref<Quest_Focus_Msg> overlay =
      Ensure(Factory_Prefab::QuestFocusMsg(), UIGlobalCanvas::CanvasRectTrans());
  if (!overlay) return;
  // Text and visibility are set before Show, so a new focus does not start with the message of the
  // last one. An empty message hides the anchor and what hangs on it.
  if (overlay->_messageText) overlay->_messageText->SetContent(message);
  if (overlay->_messageAnchor) overlay->_messageAnchor->Owner().SetActive(!message.empty());
  overlay->Show(target, onFocusCompleted);
}

void Quest_Focus_Msg::Focus(const Ref<RectTransform>& target, const std::string& message,
                            const BoundCall& onFocusCompleted, const Vec2& extend) {
  // A null target is ignored: a focus already on screen stays, and the new callback is not called.
  if (target) Begin({.rect = target, .extend = extend}, message, onFocusCompleted);
}

void Quest_Focus_Msg::FocusScreen(const Vec3& screenPoint, const Vec2& focusSize,
                                  const std::string& message, const BoundCall& onFocusCompleted,
                                  const Vec2& extend) {
  // A point has no size of its own, so the frame's size comes from here: a focusSize of 200 by 100
  // with an extend of 20 by 10 gives 220 by 110.
  Begin({.mode = TargetMode::ScreenPoint, .point = screenPoint, .extend = focusSize + extend},
        message, onFocusCompleted);
}

void Quest_Focus_Msg::FocusWorld(const Vec3& worldPoint, const Vec2& focusSize,
                                 const std::string& message, const BoundCall& onFocusCompleted,
                                 const Vec2& extend) {
  Begin({.mode = TargetMode::WorldPoint, .point = worldPoint, .extend = focusSize + extend},
        message, onFocusCompleted);
}

Vec2 Quest_Focus_Msg::WorldToCanvasPosition(const Ref<Canvas>& canvas, const Vec3& worldPosition) {
  return canvas ? WorldToCanvas(*canvas, worldPosition).value_or(Vec2(0)) : Vec2(0);
}

void Quest_Focus_Msg::Describe(Fields& fields) {
  FocusOverlay::Describe(fields);
  fields("_messageText", _messageText);
  fields("_messageAnchor", _messageAnchor);
  fields("_messageAboveOffset", _messageAboveOffset);
  fields("_buttonLeft", _buttonLeft);
  fields("_buttonRight", _buttonRight);
  fields("_buttonTop", _buttonTop);
  fields("_buttonDown", _buttonDown);
}

void Quest_Focus_Msg::EndIfArmed() {
  // The top button speaks for all four, because SetArmed switches them together. Without it
  // neither the back key nor a movement key ends the focus.
  if (_buttonTop && _buttonTop->CanBeClicked()) Stop(true);
}

void Quest_Focus_Msg::OnEnable() {
  QuestFocus::OnEnable();
  Parlex::BackKey::Take(*this, [this] { EndIfArmed(); });
}
void Quest_Focus_Msg::OnUpdate() {
  constexpr double kSecondsToRead = 1;
  constexpr KeyCode kWalkOrJump[] = {KeyCode::W, KeyCode::A, KeyCode::S, KeyCode::D,
                                     KeyCode::Space};
  // Must read the same clock as OnIntro. Shown at 12.0, a press at 12.6 is ignored and one at 13.0
  // counts.
  if (Clock::UnscaledTime() - _shownTime >= kSecondsToRead &&
      std::ranges::any_of(kWalkOrJump, [](KeyCode key) { return Input::WentDown(key); }))
    EndIfArmed();
}
void Quest_Focus_Msg::OnDisable() {
  QuestFocus::OnDisable();
  Parlex::BackKey::Leave(*this);
}

void Quest_Focus_Msg::FindParts() {
  if (!_messageText) _messageText = GetInChildren<Text>(true);
  // Needs the text from the step before; with neither, PlaceMessage does nothing.
  if (!_messageAnchor && _messageText) _messageAnchor = _messageText->GetRect();

  // The slots hold references, so filling one sets the member itself.
  struct Slot {
    Ref<Button>& button;
    std::initializer_list<std::string_view> words;
  } slots[] = {{_buttonLeft, {"left"}},
               {_buttonRight, {"right"}},
               {_buttonTop, {"top", "up"}},
               {_buttonDown, {"down", "bottom"}}};
  for (const Ref<Button>& button : Buttons()) {
    for (Slot& slot : slots) {
      // A slot that is already filled keeps its button, and the first free match takes the button.
      // The break keeps one button from filling two slots.
      if (slot.button || !IsNamed(button, slot.words)) continue;
      slot.button = button;
      break;
    }
  }
  for (Slot& slot : slots) BindToEnd(slot.button);
}

void Quest_Focus_Msg::SetArmed(bool isArmed) {
  for (const Ref<Button>& button : {_buttonLeft, _buttonRight, _buttonTop, _buttonDown})
    if (button) button->SetInteractable(isArmed);
}

void Quest_Focus_Msg::PlaceMessage() {
  if (_messageAnchor) PlaceBeside(*_messageAnchor, _messageAboveOffset);
}

Vec2 Quest_Focus_Msg::ScreenPoint(const Vec3& point) const {
  // Without this early return the zero point would be converted as a pixel, which is the bottom
  // left corner and not the middle.
  if (point == Vec3(0)) return Vec2(0);
  return ScreenToLocalPoint(*UIGlobalCanvas::CanvasRectTrans(), Vec2(point)).value_or(Vec2(0));
}

}  // namespace Game
