/*
 * Lets characters change their skin by touching a pad or a stand. Both end in PutOn, which posts
 * Event_Character_Skin_Equip for that character. A stand in a group first asks CanEquip and
 * afterwards reports through NotifyEquipped. The groups share s_committed, which holds one group
 * per character, and they also listen to the equip event to clear a character's entry.
 */
#include "game/character/skin/character_skin_switcher.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/item/item_events.h"
#include "game/character/player/game_static.h"
#include "game/character/skin/character_skin.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {

REGISTER_TYPE(Character_Skin_Switcher, "Game.Character_Skin_Switcher", MonoCached)
    .Callable("Generate", &Character_Skin_Switcher::Generate);
REGISTER_TYPE(Character_Skin_Switcher_Display, "Game.Character_Skin_Switcher_Display", MonoCached);
REGISTER_TYPE(Character_Skin_Switcher_Group, "Game.Character_Skin_Switcher_Group", Component);

// The group that a character took its last skin from, by character.
static RunStatic<std::unordered_map<uint32_t, uint32_t>> s_committed;

// Goes round Data_Character, so the skin need not be owned and the player's saved choice stays as
// it was.
static void PutOn(const Shared<Character_Skin_Asset>& skin, const Ref<Character>& character) {
  Parlex::StaticBus<Event_Character_Skin_Equip>::Post({.skin = skin, .character = character});
}

void Character_Skin_Switcher::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_renderer", _renderer);
  fields("_skinAsset", _skinAsset);
  fields("_scale", _scale);
}

void Character_Skin_Switcher::OnTriggerEnterFunc(Ref<Character> character) {
  PutOn(_skinAsset, character);
}

void Character_Skin_Switcher::Generate() {
  if (!_renderer) return Log::Warning("Character_Skin_Switcher: Renderer is missing.", this);
  // Old statues go first, so generating twice leaves one. With no prefab to show, the pad ends up
  // empty.
  for (const Ref<Transform>& child : _renderer->Children())
    DestroyNow(Ref<SceneObject>(&child->Owner()));
  if (!_skinAsset || !_skinAsset->ReferencePrefab())
    return Log::Warning(
        "Character_Skin_Switcher: Cannot resolve skin prefab from "
        "Character_Skin_Asset.ReferencePrefab.",
        this);
  Ref<SceneObject> statue = ExtensionsGameObject::Create(_skinAsset->ReferencePrefab(), _renderer);
  statue->GetTransform().SetLocalPosition({0, 0, 0});
  statue->GetTransform().SetLocalRotation({1, 0, 0, 0});
  statue->GetTransform().SetLocalScale(Vec3(_scale));
  // The statue is a copy of a whole figure, so the parts that would animate it and update its look
  // are switched off.
  if (Ref<Character_Skin> skin = statue->Get<Character_Skin>()) {
    skin->SetEnabled(false);
    if (skin->Animator()) skin->Animator()->SetEnabled(false);
  }
}

void Character_Skin_Switcher_Display::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_skinAsset", _skinAsset);
  fields("_thumbnail", _thumbnail);
  fields("_label", _label);
}

void Character_Skin_Switcher_Display::OnStart() {
  Apply();
  // The label holds text already looked up for one language, so it has to be filled again when the
  // language changes.
  Locales::SelectedChanged().Add(this, &Character_Skin_Switcher_Display::Apply);
}

void Character_Skin_Switcher_Display::Apply() {
  if (!_skinAsset)
    return Log::Warning("Character_Skin_Switcher_Display: Skin asset is missing.", this);
  if (_thumbnail) {
    _thumbnail->SetSprite(_skinAsset->Thumbnail());
    _thumbnail->SetKeepsAspect(true);
  }
  if (_label) _label->SetContent(Factory_Localize::Get(_skinAsset->SkinName()));
}

// Does not ask the group or report to it; only the trigger below does that.
void Character_Skin_Switcher_Display::Equip(const Ref<Character>& character) {
  PutOn(_skinAsset, character);
}

void Character_Skin_Switcher_Display::OnTriggerEnterFunc(Ref<Character> character) {
  if (Group && !Group->CanEquip(character)) return;
  Equip(character);
  // Has to follow Equip: the group's own listener erases the character's entry when it handles the
  // equip event, and would wipe out a mark made earlier.
  if (Group) Group->NotifyEquipped(character);
}

void Character_Skin_Switcher_Group::OnCreate() {
  // Authored stands take precedence; the search is only for an empty list. A stand that gets no
  // Group here can be used without limit.
  if (_displays.empty())
    _displays = Owner().GetAllInChildren<Character_Skin_Switcher_Display>(true);
  for (const Ref<Character_Skin_Switcher_Display>& display : _displays)
    if (display) display->Group = this;
  // Any other change of its skin makes the groups available to a character again.
  Parlex::StaticBus<Event_Character_Skin_Equip>::Subscribe(
      this, [](const Event_Character_Skin_Equip* event) {
        const Ref<Character> player = GameStatic::PlayersCharacter();
        // An event without a character is about the player.
        s_committed->erase((event->character ? event->character : player).Id());
      });
}

void Character_Skin_Switcher_Group::OnDestroy() {
  // The map is shared, so only the entries that point to this group go.
  std::erase_if(*s_committed, [this](const auto& entry) { return entry.second == Id(); });
}

bool Character_Skin_Switcher_Group::CanEquip(const Ref<Character>& character) const {
  auto last = s_committed->find(character.Id());
  // After character 7 takes a skin from group 3, the entry 7 -> 3 closes group 3 to it. A stand of
  // group 4 still accepts it and makes the entry 7 -> 4, which opens group 3 again.
  return last == s_committed->end() || last->second != Id();
}
void Character_Skin_Switcher_Group::NotifyEquipped(const Ref<Character>& character) {
  (*s_committed)[character.Id()] = Id();
}

}  // namespace Game
