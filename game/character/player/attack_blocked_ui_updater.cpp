/*
 * Sets the blocked image active or inactive in each frame by the character's IsMoreJumpStep; both
 * references must be authored, as they are used unchecked.
 */
#include "game/character/player/attack_blocked_ui_updater.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(AttackBlockedUIUpdater, "Game.AttackBlockedUIUpdater", Component);

void AttackBlockedUIUpdater::Describe(Fields& fields) {
  fields("_characterKC", _characterKC);
  fields("_blockedImage", _blockedImage);
}

void AttackBlockedUIUpdater::OnUpdate() {
  _blockedImage->Owner().SetActive(_characterKC->IsMoreJumpStep());
}

}  // namespace Game
