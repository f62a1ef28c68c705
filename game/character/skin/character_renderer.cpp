/*
 * Keeps one figure on a character and changes it with the skin. The Load methods and the equip
 * event all go through LoadSkin, which settles the skin to show and then either gives the present
 * figure new looks or builds another from the prefab. New and adopted figures pass through Bind,
 * which ties them to the character and raises EventSkinLoaded. Listeners hear
 * EventSkinBeforeReleased while the old figure still exists. A color override is stored here and
 * so outlives the figure.
 */
#include "game/character/skin/character_renderer.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/item/item_events.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"

namespace Game {

REGISTER_TYPE(Character_Renderer, "Game.Character_Renderer", MonoCached);

void Character_Renderer::OnCreate() {
  Parlex::StaticBus<Event_Character_Skin_Equip>::Subscribe(this, &Character_Renderer::OnSkinEquip);
}

void Character_Renderer::OnDestroy() {
  // A fallen figure may hang elsewhere in the scene and would not go away with its character.
  if (_skin) Destroy(Ref<SceneObject>(&_skin->Owner()));
}

void Character_Renderer::OnSkinEquip(const Event_Character_Skin_Equip* event) {
  // An event that names no character is meant for the player; otherwise only the named character
  // changes.
  if (event->character ? event->character == Character() : IsPlayer()) LoadSkin(event->skin);
}

// During the course's timed event the player's special skins are hidden.
Shared<Character_Skin_Asset> Character_Renderer::GetRuntimeSkin(
    const Shared<Character_Skin_Asset>& config) {
  bool isSpecial =
      config->Type() == Character_Skin_Type::VIP || config->Type() == Character_Skin_Type::Robot;
  // Without a default skin the special one stays, because LoadSkin uses the result without testing
  // it for null.
  bool isReplaced =
      isSpecial && IsPlayer() && HidesSpecialSkins() && Factory_Character::SkinDefault();
  return isReplaced ? Factory_Character::SkinDefault() : config;
}

void Character_Renderer::LoadSkin(Shared<Character_Skin_Asset> config) {
  if (!config) return;
  config = GetRuntimeSkin(config);
  // Compares the old skin with the new, so it must come before _skinAsset is replaced. Normal to
  // Normal keeps the figure; Robot to Normal builds a new one.
  bool isSwap = _skin && _skinAsset && _skinAsset->Type() == Character_Skin_Type::Normal &&
                config->Type() == Character_Skin_Type::Normal;
  _skinAsset = config;
  // A swap does not pass through Bind, so the event is raised here. If the swap fails, a new
  // figure is built instead.
  if (isSwap && TryApplyCachedSkin())
    EventSkinLoaded.Raise(_skin);
  else
    InstantiateSkin();
}

void Character_Renderer::LoadEquipped() { LoadSkin(Factory_Character::GetEquipped()); }
void Character_Renderer::LoadParkourRandom() {
  LoadSkin(Factory_Character::GetRandomSkin(Character_Skin_Type::Normal));
}
void Character_Renderer::LoadTiny() { LoadSkin(Factory_Character::SkinTiny()); }

// Figures of one kind differ only in their looks, so the old one is kept and gets new looks.
bool Character_Renderer::TryApplyCachedSkin() {
  const Shared<Mesh>& mesh = _skinAsset->CachedMesh();
  // Nothing has been changed yet at this point, so LoadSkin can still fall back on a new figure.
  if (!mesh || !_skin->Renderer()) return false;
  _skin->SuspendEffects([&] {
    _skin->Renderer()->SetMesh(mesh);
    _skin->Renderer()->SetSharedMaterials(_skinAsset->CachedMaterials());
  });
  return true;
}

void Character_Renderer::InstantiateSkin() {
  // Returns before the old figure is released, so the character does not end up without one.
  if (!_skinAsset->ReferencePrefab()) return;
  // A fallen figure is apart from its character, which therefore gets up first.
  if (Character() && Character()->State() == Character_State::Ragdoll)
    Character()->EscapseFromRagdoll();
  if (_skin) {
    EventSkinBeforeReleased.Raise(_skin);
    Destroy(Ref<SceneObject>(&_skin->Owner()));
  }
  Ref<SceneObject> figure = ExtensionsGameObject::Create(_skinAsset->ReferencePrefab(), Root());
  figure->GetTransform().SetLocalPosition({0, 0, 0});
  figure->GetTransform().SetLocalRotation({1, 0, 0, 0});
  Ref<Character_Skin> skin = figure->Get<Character_Skin>();
  if (!skin) skin = figure->Add<Character_Skin>();
  skin->SetSkinAsset(_skinAsset);
  Bind(skin);
}

void Character_Renderer::BindExistingSkin() {
  Ref<Character_Skin> skin = Root()->Owner().GetInChildren<Character_Skin>(true);
  // A figure that is already bound stays; adopting another would leave the first without an owner.
  if (_skin || !skin) return;
  _skinAsset = skin->SkinAsset();
  Bind(skin);
}

void Character_Renderer::Bind(const Ref<Character_Skin>& skin) {
  _skin = skin;
  _skin->SetCharacter(Character());
  _skin->MakeParts();
  // A new figure has not been given the override yet, so it is applied again here.
  if (_colorOverride) _skin->SetColorOverride(*_colorOverride);
  if (_skin->Animator()) _skin->Animator()->SetEnabled(true);
  EventSkinLoaded.Raise(_skin);
}

void Character_Renderer::TryAttachSkin() {
  Ref<Transform> root = Root();
  // A figure that already hangs on the root has not left its character and keeps its placement.
  if (!_skin || _skin->GetTransform().Parent() == root.Get()) return;
  Transform& figure = _skin->GetTransform();
  figure.SetParent(root.Get(), false);
  figure.SetLocalPosition({0, 0, 0});
  figure.SetLocalRotation({1, 0, 0, 0});
  const Ref<SceneObject> model = _skinAsset ? _skinAsset->ReferencePrefab() : nullptr;
  // The scale comes from the prefab, as a model may not be made at size 1: one with 1.2 gets 1.2
  // back.
  figure.SetLocalScale(model ? model->GetTransform().LocalScale() : Vec3(1));
}

void Character_Renderer::SetColorOverride(const Color& color) {
  // Only the hue counts: a color with alpha 0.5 is stored with alpha 1.
  _colorOverride = color.WithAlpha(1);
  if (_skin) _skin->SetColorOverride(*_colorOverride);
}
void Character_Renderer::ClearColorOverride() {
  _colorOverride.reset();
  if (_skin) _skin->ClearColorOverride();
}

}  // namespace Game
