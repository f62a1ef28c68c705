/*
 * Opens a popup when the player hits the gate and keeps the task running until the player is away,
 * which blocks further questions.
 */
#include "game/speed_course/teleports/popup_gate.h"

#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"

namespace Game {

void PopupGate::OnCollisionEnterFunc(Ref<Character> character) {
  if (character->IsPlayer() && !_asking.IsRunning()) _asking = Ask(character);
}

Task<> PopupGate::Ask(Ref<Character> character) {
  // If the popup can't open, the task ends at once and the next collision asks again.
  if (!GameStatic::Player()->OpenAtPlace([this] { OpenPopup(); })) co_return;
  auto isLeft = [this, character] { return IsLeftBy(character); };
  co_await WaitUntil(isLeft);
}

bool PopupGate::IsLeftBy(const Ref<Character>& character) const {
  if (!character) return true;
  const Vec3 place = character->GetTransform().Position();
  // Each collider must be at least kLeft away: distances of 1.5 and 3 still count as standing
  // there.
  return std::ranges::all_of(Colliders(), [&](const Ref<Collider>& collider) {
    return glm::distance(collider->ClosestPoint(place), place) >= kLeft;
  });
}

}  // namespace Game
