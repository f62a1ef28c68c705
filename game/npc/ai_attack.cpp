/*
 * Counts the time since the last try and strikes once the cooldown is over and the character's
 * attack allows it. The timer keeps running while something else holds the strike back, so the
 * strike then comes without further delay.
 */
#include "game/npc/ai_attack.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/attack/character_attack.h"
#include "game/character/attack/character_other_detector.h"
#include "game/character/character.h"
#include "game/npc/ai.h"

namespace Game {

REGISTER_TYPE(AI_Attack, "Game.AI_Attack", MonoCached);

void AI_Attack::Describe(Fields& fields) {
  AI_Component::Describe(fields);
  fields("_cooldown", _cooldown);
  fields("_isEnabled", _isEnabled);
  fields("_attackOnlyWhenDetected", _attackOnlyWhenDetected);
}

void AI_Attack::OnCreate() {
  if (!_isEnabled) SetEnabled(false);
}

void AI_Attack::Tick() {
  if (!IsEnabled()) return;
  _elapsedTime += Clock::Delta();
  const Ref<Game::Character>& character = AI()->Character();
  const Ref<Character_Attack>& attack = character->Attack();
  if (_elapsedTime < _cooldown || !attack || !attack->IsAttackAllowed()) return;
  if (_attackOnlyWhenDetected &&
      (!_target || glm::distance(_target->Position(), character->GetTransform().Position()) >
                       attack->AtkRange()))
    return;
  // The cooldown starts again even when OtherDetector then holds the strike back, so the next try
  // comes a full cooldown later, 1.5 seconds by default.
  _elapsedTime = 0;
  const Ref<Character_OtherDetector>& others = character->OtherDetector();
  if (!others || !others->OverlooksPlayer()) attack->Attack();
}

}  // namespace Game
