/*
 * Brings an area's warriors into the level one after another, keeps track of who stands in its
 * trigger and picks opponents from them. Spawning starts in OnStart when it is forced, or on
 * Event_AI_ConstructAllowed, and measures the box once. GetRandomPoint and NearestInside work in
 * that box and have simple fallbacks until it exists. The trigger callbacks keep the list and the
 * player that GetRandomCharacter chooses from.
 */
#include "game/npc/battle/area_battle.h"

#include "base/ui/extensions/extensions_list.h"
#include "base/ui/utils/halton.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/npc/ai.h"
#include "game/npc/battle/ai_battle.h"
#include "game/npc/factory_ai.h"
#include "game/shell/shell_events.h"

namespace Game {

REGISTER_TYPE(Area_Battle, "Game.Area_Battle", MonoCached);

namespace UtilsHaltonBox = Parlex::Utilities::Utils::UtilsHaltonBox;

constexpr double kFirstWait = 0.5, kSpawnInterval = 3;  // seconds

void Area_Battle::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_overrideAI", _overrideAI);
  fields("_respawnPoint", _respawnPoint);
  fields("_npcCount", _npcCount);
  fields("_shopStand", _shopStand);
  fields("_forceSpawnWarrior", _forceSpawnWarrior);
  fields("_overrideRateAttackPlayer", _overrideRateAttackPlayer);
  fields("_overrideRateAttackPlayerValue", _overrideRateAttackPlayerValue);
}

void Area_Battle::OnCreate() {
  OptCollisionRegister::OnCreate();
  Parlex::StaticBus<Event_AI_ConstructAllowed>::Subscribe(this, &Area_Battle::OnConstructAllowed);
}

void Area_Battle::OnStart() {
  if (_forceSpawnWarrior) _spawning = SpawnWarriors();
}

// ---- Its warriors

Area_Battle::Box Area_Battle::Measure() const {
  const Ref<BoxCollider> box = Get<BoxCollider>();
  const Transform& place = GetTransform();
  if (!box) return {place.Position(), {5, 1, 5}, place.Rotation()};
  return {place.PointToWorld(box->Center()), box->Size() * place.WorldScale(), place.Rotation()};
}

// Has an effect only the first time.
Task<> Area_Battle::SpawnWarriors() {
  // A set _box also marks that spawning has begun, so a later call returns before it clones
  // anything.
  if (_box) co_return;
  _box = Measure();
  // An unforced area brings its first warrior after 0.5 s and waits 3 s after each one, so the
  // last of five comes after about 12.5 s.
  if (!_forceSpawnWarrior) co_await WaitSeconds(kFirstWait);
  for (int i = 0; i < _npcCount; ++i) {
    Ref<AI> warrior =
        CloneObject(_overrideAI ? _overrideAI : Factory_AI::Prefab())->GetInChildren<AI>(true);
    Ref<Character> character = warrior->Character();
    character->Revive(GetRandomPoint(), {1, 0, 0, 0});
    co_await WaitNextFrame();
    // The warrior can be gone after the wait, so it is tested again before use.
    if (!warrior) continue;
    warrior->SetType(AI_Type::Battle);
    if (warrior->Battle()) warrior->Battle()->SetArea(this);
    OnWarriorSpawned.Raise(character);
    if (!_forceSpawnWarrior) co_await WaitSeconds(kSpawnInterval);
  }
}

Vec3 Area_Battle::GetRandomPoint() const {
  return _box ? UtilsHaltonBox::NextPosition(_box->center, _box->size, _box->rotation)
              : GetTransform().Position();
}

Vec3 Area_Battle::NearestInside(const Vec3& point) const {
  if (!_box) return point;
  // Keeps a margin, because a character already counts as arrived a bit beside its goal.
  constexpr Vec3 kRim{AI::REACHED_THRESHOLD, 0, AI::REACHED_THRESHOLD};
  // A box narrower than twice the margin would give a negative half, and clamp needs its lower
  // limit below the upper one. The floor of 0 puts such points on the middle line.
  const Vec3 half = glm::max(_box->size * 0.5f - kRim, Vec3(0));
  const Vec3 local = glm::inverse(_box->rotation) * (point - _box->center);
  return _box->center + _box->rotation * glm::clamp(local, -half, half);
}

// ---- Characters inside

bool Area_Battle::IsContains(const Ref<Character>& character) const {
  return std::ranges::find(_charactersInArea, character) != _charactersInArea.end();
}

void Area_Battle::OnTriggerEnterFunc(Ref<Character> character) {
  if (IsContains(character)) return;
  _charactersInArea.push_back(character);
  if (character->IsPlayer()) _characterPlayer = character;
}

void Area_Battle::OnTriggerExitFunc(Ref<Character> character) {
  std::erase(_charactersInArea, character);
  if (character != _characterPlayer) return;
  _characterPlayer = nullptr;
  // Frees the place at the player, else GetRandomCharacter would not offer a returning player
  // again.
  _characterFocusingOnPlayer = nullptr;
}

float Area_Battle::ChanceOfPlayer() const {
  return _overrideRateAttackPlayer ? _overrideRateAttackPlayerValue
                                   : Factory_AI::AIProbAttackPlayerOnBattleArea();
}

bool Area_Battle::CanFight(const Ref<Character>& character) {
  if (!character || character->IsDead() || character->IsPermanentShieldEnabled()) return false;
  // The player skips the tests for Alive and visibility that other characters must pass.
  if (character->IsPlayer()) return true;
  return character->State() == Character_State::Alive && character->IsVisibleOnCamera().Value();
}

Ref<Character> Area_Battle::GetRandomCharacter(const Ref<Character>& exclude) const {
  if (Random::Global().Value() < ChanceOfPlayer() && CanFight(_characterPlayer) &&
      _characterPlayer != exclude && !_characterFocusingOnPlayer)
    return _characterPlayer;
  std::vector<Ref<Character>> others;
  for (const Ref<Character>& character : _charactersInArea)
    if (CanFight(character) && character != exclude && character != _characterPlayer)
      others.push_back(character);
  return others.empty() ? nullptr : ExtensionsList::GetRandom(others);
}

}  // namespace Game
