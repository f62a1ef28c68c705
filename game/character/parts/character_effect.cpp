/*
 * Runs fire, ice and poison on a character, each as a task that counts down and then ends the
 * effect or kills. Effect holds the current one, and the skin, the display and the controller
 * follow it. AddEffect cancels what is running before it starts the next, and both death and
 * revival clear everything.
 */
#include "game/character/parts/character_effect.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character_extensions.h"
#include "game/character/parts/character_ui.h"
#include "game/character/parts/factory_effect.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"

namespace Game {

REGISTER_TYPE(Character_Effect, "Game.Character_Effect", MonoCached);

void Character_Effect::OnCreate() {
  if (!Character()) return;
  Character()->EventDead().Add(this, &Character_Effect::ClearAllEffects);
  Character()->EventRevive().Add(this, &Character_Effect::ClearAllEffects);
}

void Character_Effect::AddEffect(Effect_Type type) {
  if (type == Effect_Type::None || !Character() || Character()->IsDead() ||
      Character()->IsPermanentShieldEnabled())
    return;
  // Ice or poison on a burning character is dropped, while new fire passes and starts the
  // countdown again.
  if (IsEffectActive(Effect_Type::Burning) && type != Effect_Type::Burning) return;
  // This must come before the new task sets Effect: Thaw releases the controller only while Effect
  // is still Freeze, and HideDisplay would hide the new countdown.
  CancelPoison();
  CancelFreeze();
  CancelBurn();
  switch (type) {
    case Effect_Type::Burning: _burning = Burn(); break;
    case Effect_Type::Freeze: _freezing = Freeze(); break;
    case Effect_Type::Poison: _poisoning = Poison(); break;
    case Effect_Type::None: break;
  }
}

void Character_Effect::Begin(Effect_Type type) {
  Effect.SetValue(type);
  ShowOnSkin(type, true);
}

Task<> Character_Effect::CountDown(float seconds) {
  constexpr double kStep = 0.1;
  // The end is fixed in game time, so waits that run a little long don't add up.
  const double end = Clock::Time() + static_cast<double>(seconds);
  while (Clock::Time() < end) {
    const double left = end - Clock::Time();
    if (Character()->UI()) Character()->UI()->ShowEffect(Effect.Value(), static_cast<float>(left));
    // The last wait is shortened: with 0.04 s left it waits 0.04 s and not 0.1 s.
    co_await WaitSeconds(std::min(kStep, left));
  }
}

// ---- Fire

Task<> Character_Effect::Burn() {
  Begin(Effect_Type::Burning);
  co_await CountDown(Factory_Effect::BurnKillDelay());
  // A permanent shield only puts the death off. The character goes on burning with its countdown
  // at an end and is killed once the shield is gone.
  auto isInReach = [this] { return !Character()->IsPermanentShieldEnabled(); };
  co_await WaitUntil(isInReach);
  HideDisplay();
  Character()->Kill(Killer_Type::Enemy);
}

void Character_Effect::CancelBurn() {
  _burning.Stop();
  ShowOnSkin(Effect_Type::Burning, false);
  HideDisplay();
}

// ---- Ice

Task<> Character_Effect::Freeze() {
  Begin(Effect_Type::Freeze);
  Character()->Freeze(Factory_Effect::FreezeDuration());
  co_await CountDown(Factory_Effect::FreezeDuration());
  // Has to come before Effect is reset, or Thaw would leave the controller frozen.
  Thaw();
  Effect.SetValue(Effect_Type::None);
  // Without this pause the attacker would freeze the player again at once.
  constexpr float kRespite = 3;
  if (IsPlayer()) Character()->SetShield(kRespite);
}

// Ice holds in spite of landings, falls and shields.
void Character_Effect::OnUpdate() {
  if (!IsEffectActive(Effect_Type::Freeze) || Character()->IsDead()) return;
  const Ref<CharacterKC>& controller = Character()->Controller();
  // Another state may have replaced the ice, so it is set again. The test keeps it from restarting
  // in every frame.
  if (controller && controller->CurrentState() != CharacterKC::State::Freeze) controller->Freeze();
}

void Character_Effect::CancelFreeze() {
  _freezing.Stop();
  Thaw();
}

// Also called when there is no ice. Skin and display are then cleared all the same, but the
// controller is left alone.
void Character_Effect::Thaw() {
  ShowOnSkin(Effect_Type::Freeze, false);
  // The controller may still be held by a heavy landing, which ends by itself.
  if (IsEffectActive(Effect_Type::Freeze) && Character()->Controller())
    Character()->Controller()->Unfreeze();
  HideDisplay();
}

// ---- Poison

Task<> Character_Effect::Poison() {
  Begin(Effect_Type::Poison);
  co_await CountDown(Factory_Effect::PoisonDuration());
  Effect.SetValue(Effect_Type::None);
  ShowOnSkin(Effect_Type::Poison, false);
  HideDisplay();
}

void Character_Effect::CancelPoison() {
  // The task is stopped first, so that its countdown can't show up again after HideDisplay.
  _poisoning.Stop();
  // AddEffect calls this whatever is active, so another effect's value must not be wiped.
  if (IsEffectActive(Effect_Type::Poison)) Effect.SetValue(Effect_Type::None);
  ShowOnSkin(Effect_Type::Poison, false);
  HideDisplay();
}

// ---- All of them

void Character_Effect::ClearAllEffects() {
  CancelBurn();
  CancelFreeze();
  CancelPoison();
  // CancelBurn and CancelFreeze leave Effect as it is, so it is reset here. It comes last because
  // Thaw still needs the old value.
  Effect.SetValue(Effect_Type::None);
}

void Character_Effect::ShowOnSkin(Effect_Type type, bool on) {
  // Without a loaded skin nothing is shown, but the effect itself runs on.
  if (Character_Extensions::IsSkinAvailable(Character()))
    Character()->Renderer()->Skin()->SetEffectEnable(type, on);
}

void Character_Effect::HideDisplay() {
  if (Ref<Game::Character> self = Character(); self && self->UI()) self->UI()->HideEffect();
}

}  // namespace Game
