/*
 * Provides the coloured platforms and walls that Character_Morph finds through their colliders.
 * Both kinds register with the script lookup while enabled, so a physics query can get from a
 * collider to its component. Platforms only change their looks here, when the player's colour
 * arrives on the bus; whether they carry somebody is decided for each character by
 * Character_Morph.
 */
#include "game/towers/camo_tower/morph_platform.h"

#include "base/core/events/static_bus.h"
#include "base/core/optimize/script_lookup.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(MorphPlatform, "Game.MorphPlatform", Component);
REGISTER_TYPE(MorphTriggerZone, "Game.MorphTriggerZone", Component);
REGISTER_TYPE(MorphWaypoint, "Game.MorphWaypoint", Component);

using Parlex::OptScriptLookup;

static const int kBaseColor = ShaderProperty::Id("_BaseColor");

// Reads the shared material and doesn't change it; without one the colour is white.
static Color ColorOf(const MeshRenderer& renderer) {
  Shared<Material> material = renderer.SharedMaterial();
  return material ? material->GetColor(kBaseColor) : Color::White;
}

// ---- Platforms

void MorphPlatform::Describe(Fields& fields) {
  fields("_collider", _collider);
  fields("_walkablePlatformVisual", _walkablePlatformVisual);
  fields("_wireFramePlatformVisual", _wireFramePlatformVisual);
  fields("_morphColor", _morphColor);
}

void MorphPlatform::OnCreate() {
  if (!_collider) _collider = Get<::Collider>();
  // Starts as a frame, because no event comes until the player's colour first changes.
  if (_walkablePlatformVisual) _walkablePlatformVisual->Owner().SetActive(false);
  Parlex::StaticBus<Event_Character_Morph_SwitchColor>::Subscribe(this,
                                                                  &MorphPlatform::OnPlayersColor);
}

void MorphPlatform::OnStart() {
  if (!_walkablePlatformVisual || !_wireFramePlatformVisual) return;
  // Starts from the block in use, so its other values survive. The frame takes the colour of the
  // solid visual, which shows the player what is needed here.
  PropertyBlock look = _wireFramePlatformVisual->Block();
  look.SetColor(kBaseColor, ColorOf(*_walkablePlatformVisual));
  _wireFramePlatformVisual->SetBlock(look);
}

// The collider has to be known by now, which OnCreate sees to when none is authored.
void MorphPlatform::OnEnable() { OptScriptLookup::Register(Ref<Component>(this), _collider); }
void MorphPlatform::OnDisable() { OptScriptLookup::Unregister(Ref<Component>(this), _collider); }

void MorphPlatform::OnPlayersColor(const Event_Character_Morph_SwitchColor* event) {
  Show(event->color == _morphColor);
}

void MorphPlatform::Show(bool isWalkable) {
  if (_walkablePlatformVisual) _walkablePlatformVisual->Owner().SetActive(isWalkable);
  // Exactly one of the two visuals is active after an event, if both are authored.
  if (_wireFramePlatformVisual) _wireFramePlatformVisual->Owner().SetActive(!isWalkable);
}

// ---- Walls

void MorphTriggerZone::Describe(Fields& fields) {
  fields("_collider", _collider);
  fields("_morphColor", _morphColor);
}

void MorphTriggerZone::OnCreate() {
  if (!_collider) _collider = Get<::Collider>();
  _meshRenderer = Get<MeshRenderer>();
}

Color MorphTriggerZone::MeshColor() const {
  return _meshRenderer ? ColorOf(*_meshRenderer) : ::Color::White;
}

void MorphTriggerZone::OnEnable() { OptScriptLookup::Register(Ref<Component>(this), _collider); }
void MorphTriggerZone::OnDisable() { OptScriptLookup::Unregister(Ref<Component>(this), _collider); }

}  // namespace Game
