#include "game/npc/battle/ai_battle_states.h"

#include "engine/core/clock.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"
#include "game/character/character_extensions.h"
#include "game/character/item/item_static.h"
#include "game/npc/ai.h"
#include "game/npc/ai_attack.h"
#include "game/npc/battle/ai_battle.h"
#include "game/npc/battle/area_battle.h"

namespace Game {

constexpr float kStuckTime = 4;         // seconds
constexpr float kStuckSpeed2 = 0.1f;    // (metres a second) squared
constexpr float kInside = 0.1f;         // metres from the area's box
constexpr float kGuardDistance = 1.5f;  // from a shop's stand
constexpr float kOffTarget = 3;         // metres that a warrior stops short of its target

Ref<Area_Battle> AI_State_Battle::Area() const {
  return _AI->Battle() ? _AI->Battle()->Area() : nullptr;
}

// ---- On its way

void AI_State_Battle_MoveToArea::OnStart() {
  _stuckTimer = 0;
  if (Area())
    _destination = Area()->GetRandomPoint();
  else
    _AI->SetState(AI_State::Battle_Frenzy);
}

void AI_State_Battle_MoveToArea::OnUpdate() {
  _AI->JumpIfNecessary();
  const Vec3 place = _AI->Character()->GetTransform().Position();
  const bool isInside = glm::distance(place, Area()->NearestInside(place)) < kInside;
  if (_AI->MoveTo(_destination, true, false) || isInside)
    return _AI->SetState(AI_State::Battle_Frenzy);
  bool isStuck = SquaredLength(_AI->Character()->Motor()->BaseVelocity()) < kStuckSpeed2;
  _stuckTimer = isStuck ? _stuckTimer + Clock::Delta() : 0;
  if (_stuckTimer <= kStuckTime) return;
  _stuckTimer = 0;
  _destination = Area()->GetRandomPoint();
  _AI->Battle()->AppearAt(_destination);
}

// ---- Fighting

void AI_State_Battle_Frenzy::OnStart() { _AI->Battle()->GiveUpTarget(); }

void AI_State_Battle_Frenzy::OnUpdate() {
  _AI->ClearMove();  // without a target it stands still, or it would run off the ground
  // A beaten warrior gives up the player, so that another one can attack.
  if (_AI->Character()->State() != Character_State::Alive) return _AI->Battle()->GiveUpTarget();
  if (_AI->Battle()->TryTeleportToArea()) return;
  const Ref<Character>& focus = _AI->Character()->CharacterFocus;
  const Ref<Character> target = focus ? focus : ChooseTarget();
  if (!target) return _AI->SetState(AI_State::Battle_PatrolInsideArea);
  if (!Area_Battle::CanFight(target) || !Area()->IsContains(target))
    return _AI->Battle()->GiveUpTarget();
  const Vec3 self = _AI->Character()->GetTransform().Position();
  const Vec3 place = target->GetTransform().Position();
  const Vec3 way = ProjectOnPlane(place - self, kUp);
  // When stepping back it stays in its area.
  const Vec3 goal = Area()->NearestInside(place - Normalized(way) * DistanceToTarget());
  const Vec3 step = ProjectOnPlane(goal - self, kUp);
  // Close to its goal it stands, or it would overstep it in each frame.
  const bool stands = glm::length(step) < AI::REACHED_THRESHOLD;
  if (!stands) _AI->MoveTo(goal, true, false);
  if (stands || glm::dot(step, way) < 0) _AI->LookAt(place);
}

// Never out of its weapon's reach, but not too close: at few frames a second, two warriors would
// run round each other.
float AI_State_Battle_Frenzy::DistanceToTarget() const {
  const Ref<Character_Attack>& attack = _AI->Character()->Attack();
  return attack ? std::min(kOffTarget, attack->AtkRange() * 0.6f) : kOffTarget;
}

Ref<Character> AI_State_Battle_Frenzy::ChooseTarget() {
  const Ref<Character>& self = _AI->Character();
  const Ref<Character> target = Area() ? Area()->GetRandomCharacter(self) : nullptr;
  self->CharacterFocus = target;
  if (!target || !target->IsPlayer()) return target;
  Area()->SetCharacterFocusingOnPlayer(target);
  // Against the player it may draw a better weapon.
  Shared<Item_Info> drawn = Item_Static::GetEquippableItem(self);
  if (drawn && (drawn->Type() == Item_Type::SwordDeadly || drawn->Type() == Item_Type::SwordFreeze))
    Character_Extensions::DoEquipItem(self, drawn);
  return target;
}

// ---- Alone

void AI_State_Battle_PatrolInsideArea::OnStart() {
  if (_AI->Attack()) _AI->Attack()->SetEnabled(false);
  if (Area()) _patrolDest = Area()->GetRandomPoint();
}

void AI_State_Battle_PatrolInsideArea::OnStop() {
  if (_AI->Attack()) _AI->Attack()->SetEnabled(true);
}

void AI_State_Battle_PatrolInsideArea::OnUpdate() {
  if (!Area()) return;
  if (Area()->GetRandomCharacter(_AI->Character())) return _AI->SetState(AI_State::Battle_Frenzy);
  if (_AI->Battle()->TryTeleportToArea()) return;
  const auto guarded = Area()->ShopStand().As<IGuarded>();
  if (guarded && guarded->IsFreeAvailable()) {
    const Vec3 place = Area()->ShopStand()->GetTransform().Position();
    const Vec3 side = Normalized(_AI->Character()->GetTransform().Position() - place);
    _AI->MoveTo(place + side * kGuardDistance, false, false);
    return;
  }
  if (_AI->MoveTo(_patrolDest, true, false)) _patrolDest = Area()->GetRandomPoint();
}

}  // namespace Game
