/*
 * Runs a bot's errand to a coloured wall in two phases that share one timer, with Character_Morph
 * supplying the target, the colour change and the state to return to.
 */
#include "game/towers/camo_tower/ai_state_morph.h"

#include "engine/core/clock.h"
#include "game/character/character.h"
#include "game/npc/ai.h"
#include "game/towers/camo_tower/character_morph.h"

namespace Game {

void AI_State_Morph::Init() {
  if (_ai->Character()) _characterMorph = _ai->Character()->GetCached<Character_Morph>();
}

void AI_State_Morph::OnStart() {
  _delayTimer = 0;
  _hasMorphed = false;
}

void AI_State_Morph::OnUpdate() {
  if (!_characterMorph) return;
  _delayTimer += Clock::Delta();
  if (_hasMorphed) {
    if (_delayTimer >= MORPH_DELAY) _ai->SetState(_characterMorph->AIStateBeforeMorph());
  } else if (_ai->MoveTo(_characterMorph->TargetMorphPosition, false, false)) {
    _characterMorph->ApplyMorph();
    _hasMorphed = true;
    _delayTimer = 0;
  } else if (_delayTimer >= kGiveUpAfter) {
    // The bot still lacks its colour, so without this rest the next fixed tick could send it
    // straight back here.
    _characterMorph->RestFromMorph();
    _ai->SetState(_characterMorph->AIStateBeforeMorph());
  }
}

}  // namespace Game
