/*
 * Keeps a list of the characters inside a trigger sphere and sizes that sphere to the attack range
 * of the character it belongs to. Trigger events edit _characters and mark it dirty;
 * GetSnapshotArray copies it into _snapshot when asked. The checks on the player read the live
 * list instead.
 */
#include "game/character/attack/character_other_detector.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"
#include "game/character/character_extensions.h"
#include "game/character/player/game_static.h"

namespace Game {

REGISTER_TYPE(Character_OtherDetector, "Game.Character_OtherDetector", MonoCached);

void Character_OtherDetector::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_character", _character);
}

void Character_OtherDetector::OnCreate() {
  OptCollisionRegister::OnCreate();
  if (!_character) _character = GetInParents<Character>(true);
  if (!_character || !_character->Attack()) return;
  _character->Attack()->Range().OnValueChanged.Add(this, &Character_OtherDetector::OnRangeChanged);
  // An NPC's sphere is also resized when the shared AI multiplier changes; the player's is not.
  if (!_character->IsPlayer())
    GameStatic::AIAttackRangeMultiplier().OnValueChanged.Add(
        this, &Character_OtherDetector::OnRangeChanged);
}

void Character_OtherDetector::UpdateRadius() {
  Ref<SphereCollider> sphere =
      _colliders.empty() ? nullptr : _colliders.front().As<SphereCollider>();
  // An AtkRange of 2 gives a radius of 2.84, just past the corner of the square, which lies 2.83
  // away.
  if (sphere && _character && _character->Attack())
    sphere->SetRadius(_character->Attack()->AtkRange() * Character_Attack::kBallRoundSquare);
}

void Character_OtherDetector::OnTriggerEnterFunc(Ref<Character> character) {
  // A second entry without an exit adds nothing, so a character stands in the list once.
  if (std::ranges::find(_characters, character) == _characters.end())
    _characters.push_back(character);
  _snapshotDirty = true;
}
void Character_OtherDetector::OnTriggerExitFunc(Ref<Character> character) {
  std::erase(_characters, character);
  _snapshotDirty = true;
}

void Character_OtherDetector::UpdateSnapshotIfDirty() {
  if (!std::exchange(_snapshotDirty, false)) return;
  std::erase_if(_characters, [](const Ref<Character>& character) { return !character; });
  _snapshot = _characters;
}

// Callers can loop over the copy while entries and exits change _characters. The next call after
// such a change overwrites the same vector, so don't call this again inside a loop over it.
const Character_OtherDetector::Characters& Character_OtherDetector::GetSnapshotArray() {
  UpdateSnapshotIfDirty();
  return _snapshot;
}

bool Character_OtherDetector::IsContainsPlayer() const {
  Ref<Character> player = GameStatic::PlayersCharacter();
  return player && std::ranges::find(_characters, player) != _characters.end();
}

bool Character_OtherDetector::IsPlayerAttackable() const {
  if (!_character || _character->IsPlayer() || !IsContainsPlayer()) return false;
  // With a ProbAttackPlayer of 0.3, a draw of 0.2 allows the attack and 0.5 refuses it.
  return Random::Global().Value() <= ProbAttackPlayer();
}

bool Character_OtherDetector::OverlooksPlayer() const {
  if (!IsContainsPlayer()) return false;
  // The player exists here, because IsContainsPlayer is false without one.
  auto cape =
      Character_Extensions::GetEquippedItem(GameStatic::PlayersCharacter()).As<Item_Info_Cape>();
  return cape && Random::Global().Value() < cape->AttackAimDecreaseRate;
}

}  // namespace Game
