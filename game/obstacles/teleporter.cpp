/*
 * Moves a character that touches a teleporter to its exit, with a fade before and after. Teleport
 * is a coroutine: it turns away those who may not go, holds the character with a Passage, waits
 * for the fade, moves it and fades it in again. The Passage gives back what it took when the
 * coroutine ends, on whichever path. A set shared by all teleporters bars a second teleport at the
 * same time, and a waiting list in the target keeps arrivals from being sent straight back.
 */
#include "game/obstacles/teleporter.h"

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/character/character_extensions.h"
#include "game/character/item/item_activator.h"
#include "game/character/parts/character_animator.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"

namespace Game {

REGISTER_TYPE(Teleporter, "Game.Teleporter", MonoCached);

namespace {

RunStatic<std::unordered_set<uint32_t>> s_teleportingCharacters;  // of all teleporters

// Holds a character still, empties its hands and keeps blows off it during a teleport, and undoes
// all that at the end, however the teleport ends.
class Passage {
 public:
  explicit Passage(const Ref<Character>& character)
      : _id(character.Id()),
        _character(character),
        _wasHitImmune(std::exchange(character->IsHitImmune, true)),
        _items(Character_Extensions::ItemActivator(character)) {
    if (character->Controller()) character->Controller()->StandStill();  // it may be jumping
    SwitchOff(character->Controller());
    if (character->Animator()) SwitchOff(character->Animator()->Animator());
    if (_items) {
      _models = _items->CaptureVisualSnapshot();
      _items->SetAllVisualActive(false);
    }
    if (character->Renderer()) _skin = character->Renderer()->Skin();
    if (_skin) _alpha = _skin->StealthAlpha();
  }
  // Runs at the end of the coroutine, also after an early return. The id was copied at the start,
  // so the character's entry can be erased even when the character itself is gone.
  ~Passage() {
    if (_character) _character->IsHitImmune = _wasHitImmune;
    if (_items) _items->RestoreVisualSnapshot(_models);
    // A partly hidden character gets its exact alpha back here. A visible one is left to the
    // fade-in.
    if (_skin && !WasVisible()) _skin->SetStealthAlphaImmediate(_alpha);
    for (const Ref<Component>& part : _switchedOff)
      if (part) part->SetEnabled(true);
    s_teleportingCharacters->erase(_id);
  }
  Passage(const Passage&) = delete;

  // Without a skin the alpha stays 1 and counts as visible. A stealthy character at 0.5 doesn't,
  // so it gets no fade-in that would reveal it.
  bool WasVisible() const { return _alpha >= 0.99f; }
  void Fade(bool isShown, float duration) const {
    if (_skin) _skin->Stealth(isShown, duration);
  }

 private:
  void SwitchOff(const Ref<Component>& part) {
    // Parts that were already off aren't noted, or the end of the teleport would switch them on.
    if (!part || !part->IsEnabled()) return;
    part->SetEnabled(false);
    _switchedOff.push_back(part);
  }

  uint32_t _id;
  Ref<Character> _character;
  bool _wasHitImmune;
  Ref<Item_Activator> _items;
  Item_Activator::VisualSnapshot _models;
  Ref<Character_Skin> _skin;
  float _alpha = 1;
  std::vector<Ref<Component>> _switchedOff;
};

}  // namespace

void Teleporter::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_otherTeleporter", _otherTeleporter);
  fields("_destination", _destination);
  fields("_fadeOutDuration", _fadeOutDuration);
  fields("_fadeInDuration", _fadeInDuration);
}

void Teleporter::OnCreate() {
  OptCollisionRegister::OnCreate();
  _teleporterCollider = Get<Collider>();
}

Ref<Transform> Teleporter::Exit() const {
  return _otherTeleporter ? Ref<Transform>(&_otherTeleporter->GetTransform()) : _destination;
}

bool Teleporter::IsInside(const Ref<Character>& character) const {
  if (!character || !_teleporterCollider) return false;
  Vec3 place = character->GetTransform().Position();
  // The closest point of a collider to a place inside it is that place itself, so the distance is
  // about 0 inside and grows outside.
  return glm::distance(_teleporterCollider->ClosestPoint(place), place) <= 0.01f;
}

void Teleporter::OnUpdate() {
  // Characters that are gone count as outside, so they drop off the list too.
  std::erase_if(_waitingForExitCharacters,
                [this](const Ref<Character>& character) { return !IsInside(character); });
}

Task<> Teleporter::Teleport(Ref<Character> character) {
  // The insertion comes last because it leaves a mark: a character refused by an earlier check
  // must not stay in the set. From here on the Passage has to exist, as its end removes the entry.
  if (!character || character->State() != Character_State::Alive || !Exit() ||
      std::ranges::count(_waitingForExitCharacters, character) > 0 ||
      !s_teleportingCharacters->insert(character.Id()).second)
    co_return;
  Passage passage(character);
  passage.Fade(false, _fadeOutDuration);
  if (_fadeOutDuration > 0) co_await WaitSeconds(_fadeOutDuration);
  // Asked again, since the exit or the character may have vanished during the wait.
  Ref<Transform> exit = Exit();
  if (!character || !exit) co_return;
  character->Teleport(exit->Position(), exit->Rotation());
  character->ForgetTowerFloor();  // going down by a teleporter is no fall
  if (character->IsPlayer()) Parlex::StaticBus<Event_Camera_Reset>::Post();
  // The character now stands in the other teleporter, whose own touch would send it back. It stays
  // listed there until that teleporter's update finds it outside.
  if (_otherTeleporter) _otherTeleporter->_waitingForExitCharacters.push_back(character);
  eventCharacterTeleport.Raise(character);
  if (!passage.WasVisible()) co_return;
  passage.Fade(true, _fadeInDuration);
  // The Passage lives through this wait, so the character stays held and immune until it is fully
  // shown.
  if (_fadeInDuration > 0) co_await WaitSeconds(_fadeInDuration);
}

}  // namespace Game
