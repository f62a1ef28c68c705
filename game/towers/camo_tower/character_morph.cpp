/*
 * Gives a character a colour and decides from it which platforms carry it. The fixed tick drives
 * everything: it first updates the collisions with platforms nearby, then looks for a wall in
 * front of the player, or revives a bot or sends it to a wall. Both ways leave the wall found in
 * _triggerZone, from which ApplyMorph takes the colour, called by the button for the player and by
 * AI_State_Morph for a bot. A revival clears the colour again. Changes of the player's colour go
 * out on the static bus, where platforms and other listeners pick them up.
 */
#include "game/towers/camo_tower/character_morph.h"

#include <array>

#include "base/core/events/static_bus.h"
#include "base/core/optimize/script_lookup.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/physics/physics.h"
#include "game/character/character.h"
#include "game/character/motor/character_kc.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/npc/ai.h"
#include "game/npc/ai_follow_waypoint.h"
#include "game/npc/ai_waypoint.h"
#include "game/towers/camo_tower/ai_state_morph.h"
#include "game/towers/tower_events.h"

namespace Game {

REGISTER_TYPE(Character_Morph, "Game.Character_Morph", MonoCached);
REGISTER_TYPE(MorphButtonObject, "Game.MorphButtonObject", UI_Button_Focus);

using Parlex::OptScriptLookup;
using Parlex::StaticBus;

void Character_Morph::Describe(Fields& fields) {
  fields("_morphButton", _morphButton);
  fields("_morphParticle", _morphParticle);
  fields("_morphSfx", _morphSfx);
  fields("_morphPlatformCheckRadius", _morphPlatformCheckRadius);
  fields("_platformLayer", _platformLayer);
  fields("_morphWallCheckDistance", _morphWallCheckDistance);
  fields("_morphWallCheckOffsetY", _morphWallCheckOffsetY);
  fields("_morphWallCheckRadius", _morphWallCheckRadius);
  fields("_morphWallLayer", _morphWallLayer);
}

void Character_Morph::OnCreate() {
  _AI = GetInParents<AI>(true);
  if (_AI) _AI->SetCheckpointAroundPlayerRange(1);  // after a fall it goes on beside the player
  if (_morphButton) _morphButton->InjectCharacterMorphReference(this);
  Character()->EventRevive().Add(this, &Character_Morph::ResetMorph);
  Character()->EventFixedTick.Add(this, &Character_Morph::OnFixedTick);
  StaticBus<Event_Character_Skin_Equip>::Subscribe(this, &Character_Morph::OnSkinEquip);
}

void Character_Morph::OnFixedTick() {
  Ref<CharacterKC> controller = Character()->Controller();
  // Bots of the battle type take no part in the colours, so not even their collisions with
  // platforms are changed.
  if (!controller || (_AI && _AI->Type() == AI_Type::Battle)) return;
  CheckPlatforms();
  // On a flying carpet platforms still count, but walls, falls and the search for a colour don't.
  if (controller->IsFlyCarpetEnabled()) return;
  if (IsPlayer())
    LookForWall();
  else if (HasFallen())
    _AI->Revive();
  else if (NeedsColor())
    GoForColor();
}

// Whether its next waypoint is higher than it can jump.
bool Character_Morph::HasFallen() {
  // With 1.5, a waypoint at height 4 is out of reach from 2.4 but not from 2.5. Only a grounded
  // character counts, as one in the air may still land higher up.
  constexpr float kJump = 1.5f;
  if (!_AI || !_AI->FollowWaypoint()) return false;
  const Ref<AI_Waypoint>& waypoint = _AI->FollowWaypoint()->Waypoint();
  return waypoint && Character()->IsGrounded() &&
         waypoint->GetTransform().Position().y - GetTransform().Position().y > kJump;
}

// Decides for platforms close by; those further away stay as they were.
void Character_Morph::CheckPlatforms() {
  std::array<Ref<Collider>, 32> buffer;
  Ref<CharacterKC> controller = Character()->Controller();
  // The buffer limits a tick to 32 colliders of the platform layer.
  std::span<Ref<Collider>> near =
      Physics::OverlapSphere(GetTransform().Position() + Vec3(0, 0.1f, 0),
                             _morphPlatformCheckRadius, buffer, _platformLayer);
  for (const Ref<Collider>& collider : near) {
    Ref<MorphPlatform> platform = OptScriptLookup::TryFindFirst<MorphPlatform>(collider);
    if (!platform) continue;
    // A collider ignored under an earlier colour has to be given back here, or the platform would
    // never carry the character. Without a colour, platforms set to None are the ones that match.
    if (platform->Color() == _color)
      controller->RemoveIgnoreCollider(platform->Collider());
    else
      controller->AddIgnoreCollider(platform->Collider());
  }
}

void Character_Morph::LookForWall() {
  if (!_morphButton) return;
  std::optional<RayHit> hit =
      Physics::Raycast(GetTransform().Position() + kUp * _morphWallCheckOffsetY,
                       GetTransform().Forward(), _morphWallCheckDistance, _morphWallLayer);
  // Found anew in each tick and cleared when the ray misses, so a click on the button can't take
  // the colour of a wall the player has turned away from.
  _triggerZone = hit ? OptScriptLookup::TryFindFirst<MorphTriggerZone>(hit->collider) : nullptr;
  if (_triggerZone && _triggerZone->Color() == _color) _triggerZone = nullptr;
  if (_triggerZone)
    _morphButton->Show();
  else
    _morphButton->Hide();
}

// Whether its next waypoint needs another colour.
bool Character_Morph::NeedsColor() {
  if (!_AI || !_AI->FollowWaypoint() || _AI->State() == AI_State::Morph) return false;
  // Set by RestFromMorph after a failed attempt; until then the bot goes on without the colour.
  if (Clock::Time() < _nextMorphTime) return false;
  const Ref<AI_Waypoint>& waypoint = _AI->FollowWaypoint()->Waypoint();
  return waypoint && waypoint->Type() == AI_Waypoint_Type::Morph &&
         waypoint->RequireColor() != MorphColor::None && waypoint->RequireColor() != _color;
}

void Character_Morph::RestFromMorph() {
  constexpr double kRest = 10;  // seconds
  // A bot that gives up at 20 seconds looks for a wall again from 30 on.
  _nextMorphTime = Clock::Time() + kRest;
}

void Character_Morph::GoForColor() {
  constexpr float kBeforeWall = 0.5f, kSameLevel = 1;
  std::array<Ref<Collider>, 32> buffer;
  const Vec3 here = GetTransform().Position();
  // Relies on NeedsColor having just returned true, as it uses the waypoint without a check. The
  // first wall that fits is taken, not the nearest.
  for (const Ref<Collider>& collider :
       Physics::OverlapSphere(here, _morphWallCheckRadius, buffer, _morphWallLayer)) {
    Ref<MorphTriggerZone> zone = OptScriptLookup::TryFindFirst<MorphTriggerZone>(collider);
    if (!zone || zone->Color() != _AI->FollowWaypoint()->Waypoint()->RequireColor()) continue;
    // For a bot at z 0 and a wall face at z 2 on the same level, away is -1 along z and the target
    // lies at 1.5, half a unit before the wall.
    const Vec3 wall = collider->ClosestPoint(here), away = Normalized(here - wall);
    // Skips walls of other storeys, which the sphere reaches as well but the bot can't walk to.
    if (std::abs(wall.y - here.y) > kSameLevel) continue;
    _triggerZone = zone;
    TargetMorphPosition = wall + kBeforeWall * Vec3(away.x, 0, away.z);
    // Has to be read before SetState below, or the bot would later return to the morph state
    // itself.
    _aiStateBeforeMorph = _AI->State();
    _AI->StateMachine()->AddState(AI_State::Morph, std::make_shared<AI_State_Morph>(_AI));
    return _AI->SetState(AI_State::Morph);
  }
}

void Character_Morph::ApplyMorph() {
  // A second click before the button hides ends here, so sound and effect don't play twice.
  if (!_triggerZone || _triggerZone->Color() == _color) return;
  // Kept apart from the zone, since Tint needs it again when the player changes skins far from the
  // wall.
  _triggerZoneColor = _triggerZone->MeshColor();
  _color = _triggerZone->Color();
  Tint();
  Parlex::Audio::AudioManager::Play(_morphSfx, GetTransform().Position());
  if (_morphParticle) _morphParticle->Play();
  TellPlatforms();
}

void Character_Morph::ResetMorph() {
  // Revivals without a colour end here and post no event.
  if (_color == MorphColor::None) return;
  _color = MorphColor::None;
  _triggerZone = nullptr;
  if (Ref<Character_Renderer> renderer = Character()->Renderer()) renderer->ClearColorOverride();
  TellPlatforms();
}

void Character_Morph::Tint() {
  Ref<Character_Renderer> renderer = Character()->Renderer();
  if (renderer && renderer->Skin()) renderer->SetColorOverride(_triggerZoneColor);
}

void Character_Morph::OnSkinEquip(const Event_Character_Skin_Equip*) {
  // A new skin comes without the tint, so it is applied again.
  if (IsPlayer() && _color != MorphColor::None) Tint();
}

void Character_Morph::TellPlatforms() {
  if (IsPlayer()) StaticBus<Event_Character_Morph_SwitchColor>::Post({.color = _color});
}

// ---- The player's button

void MorphButtonObject::InjectCharacterMorphReference(const Ref<Character_Morph>& characterMorph) {
  _characterMorph = characterMorph;
  // Bots morph through their state, so the button is switched off for them.
  if (!characterMorph->IsPlayer()) SetEnabled(false);
}

void MorphButtonObject::Show() {
  // While the player lies on the ground, the button gets no target to float over.
  bool lies = _characterMorph->Character()->State() == Character_State::Ragdoll;
  SetFocus(lies ? nullptr : Ref<Transform>(&_characterMorph->GetTransform()));
}

void MorphButtonObject::Button_OnClick() {
  if (_characterMorph) _characterMorph->ApplyMorph();
}

}  // namespace Game
