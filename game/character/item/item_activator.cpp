/*
 * Picks the models that belong to the held item out of those a figure carries, and shows, hides or
 * parents them. Init runs once and maps each type to a model. Equip goes through SetItemActive to
 * ShowKind, where carpet, cape and shoes are treated apart and other types go on to Show. The
 * snapshot methods work on the scene objects directly, so models can be hidden and brought back
 * without changing what is equipped.
 */
#include "game/character/item/item_activator.h"

#include "engine/core/type_registry.h"
#include "engine/render/renderer.h"
#include "game/character/character.h"
#include "game/character/item/factory_item.h"
#include "game/character/skin/character_renderer.h"

namespace Game {

REGISTER_TYPE(Item_Activator, "Game.Item_Activator", Component);

// Parts of the figure.
constexpr char kHand[] = "HandR", kTorso[] = "Torso";
constexpr const char* kFeet[] = {"FootL", "FootR"};  // in the order of each pair of shoes

void Item_Activator::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_handR", _handR);
  fields("_items", _items);
  fields("_shoes", _shoes);
  fields("_carpetOn", _carpetOn);
  fields("_cape", _cape);
  fields("_carpetController", _carpetController);
}

// Also called from the lookups, since an item may be equipped before OnCreate has run. Authored
// references are kept; only empty ones are filled from the body and the children.
void Item_Activator::Init() {
  if (std::exchange(_isInitialized, true)) return;
  Ref<BodyRenderer> body = GetInParents<BodyRenderer>(true);
  if (!_handR && body) _handR = body->FindPart(kHand);
  if (!_root) _root = _handR;
  if (_items.empty()) _items = Owner().GetAllInChildren<Item>(true);
  // The first model of a type stays in the map; later ones, including _cape below, do not replace
  // it.
  for (const Ref<Item>& model : _items)
    if (model && model->Config()) _byType.try_emplace(model->Type(), model);
  if (_cape) _byType.try_emplace(Item_Type::Cape, _cape);

  auto putOn = [&body](const Ref<Item>& worn, const char* name) {
    Ref<Transform> part = body && worn ? body->FindPart(name) : nullptr;
    if (part) worn->GetTransform().SetParent(part.Get(), false);
  };
  // Shoes alternate between the feet: entries 0 and 1 are the first pair, and entry 2 goes to the
  // left foot again.
  for (size_t i = 0; i < _shoes.size(); ++i) putOn(_shoes[i], kFeet[i % std::size(kFeet)]);
  putOn(_cape, kTorso);
}

// A character that was found is kept; while there is none, each call searches again.
Ref<Game::Character> Item_Activator::Character() {
  if (!_character) _character = GetInParents<Game::Character>(true);
  return _character;
}

Ref<Item> Item_Activator::Equipped() { return ModelOf(_equippedInfo); }

// No info is looked up as type None, and a type without a model gives null.
Ref<Item> Item_Activator::ModelOf(const Shared<Item_Info>& info) {
  Init();
  auto found = _byType.find(info ? info->Type() : Item_Type::None);
  return found == _byType.end() ? nullptr : found->second;
}

// The old item goes off before the new one comes on, so a model that both of them use ends up
// visible.
void Item_Activator::Equip(const Shared<Item_Info>& info) {
  SetItemActive(_equippedInfo, false);
  _equippedInfo = info;
  SetItemActive(_equippedInfo, true);
}

void Item_Activator::SetItemActive(const Shared<Item_Info>& info, bool active) {
  if (!info) return;
  Init();
  ShowKind(info->Type(), active);
  if (Shared<Item_Info> sub = info->SubInfo()) ShowKind(sub->Type(), active);
}

void Item_Activator::ShowKind(Item_Type type, bool active) {
  if (type == Item_Type::Carpet) {
    if (_carpetOn) _carpetOn->SetActive(active);
  } else if (type == Item_Type::Cape) {
    // NPCs under a cape are not seen at all.
    active = active && Character() && Character()->IsPlayer();
    if (_cape) _cape->SetActive(active);
    // The map may hold another cape model from _items, so that one is switched too. If it is the
    // same as _cape, the second call has no effect.
    auto other = _byType.find(type);
    if (other != _byType.end() && other->second) other->second->SetActive(active);
  } else if (std::ranges::find(_shoes, type, &Item::Type) != _shoes.end()) {
    // The map knows one model per type, but shoes come in pairs, so the whole list is searched.
    for (const Ref<Item>& shoe : _shoes)
      if (shoe->Type() == type) shoe->Owner().SetActive(active);
  } else if (auto found = _byType.find(type); found != _byType.end()) {
    Show(found->second, active);
  }
}

void Item_Activator::Show(const Ref<Item>& model, bool active) {
  if (!model) return;
  // The gauntlet is worn on the hand; other models, and the gauntlet when there is no hand, go to
  // the root.
  bool isWorn = model->Type() == Item_Type::GemGauntlet && _handR;
  const Ref<Transform>& holder = isWorn ? _handR : _root;
  Transform& place = model->GetTransform();
  model->SetActive(active);
  // Only a model that is being shown and hangs elsewhere is moved. One already in its holder keeps
  // its local pose.
  if (!active || !holder || place.Parent() == holder.Get()) return;
  place.SetParent(holder.Get(), false);
  place.SetLocalPosition({0, 0, 0});
  place.SetLocalRotation({1, 0, 0, 0});
}

void Item_Activator::BeginTrail() {
  if (Ref<Item> weapon = ModelOf(Item_Info_Weapon::Of(_equippedInfo))) weapon->BeginTrail();
}
void Item_Activator::EndTrail() {
  if (Ref<Item> weapon = ModelOf(Item_Info_Weapon::Of(_equippedInfo))) weapon->EndTrail();
}

void Item_Activator::SetCarpetActive(bool on) {
  if (!_carpetController) return;
  Shared<Item_Info> info = _equippedInfo;
  // A figure without a character counts as the player. The player's equipped buff then takes
  // precedence over the held item in deciding about the carpet.
  bool isPlayer = !Character() || Character()->IsPlayer();
  if (Shared<Item_Asset> buff = isPlayer ? Factory_Item::GetEquippedBuff() : nullptr)
    info = buff->BaseInfo();
  // Not being the player implies that there is a character, so it can be used here without another
  // check. A controller with the fly carpet enabled is enough for an NPC, whatever it holds.
  bool flies =
      !isPlayer && Character()->Controller() && Character()->Controller()->IsFlyCarpetEnabled();
  bool isCarpet = flies || (info && info->Type() == Item_Type::Carpet);
  // Switching off releases the carpet whatever is equipped by now. Switching on again while it
  // follows this character does nothing, so the approach does not restart.
  if (!on)
    _carpetController->ReleaseAndLaunch();
  else if (isCarpet && Character() && !_carpetController->IsFollowing(Character()))
    _carpetController->SpawnAndFollow(Character(),
                                      _carpetOn ? Ref(&_carpetOn->Owner()) : Ref<SceneObject>());
}

Item_Activator::VisualSnapshot Item_Activator::CaptureVisualSnapshot() {
  Init();
  VisualSnapshot snapshot{.held = _equippedInfo};
  // Shoes and the cape can also be among _items, so each object is entered once, with the state it
  // has now.
  auto add = [&snapshot](const Ref<Item>& model) {
    if (!model) return;
    Ref<SceneObject> object = &model->Owner();
    if (std::ranges::find(snapshot.models, object, &std::pair<Ref<SceneObject>, bool>::first) ==
        snapshot.models.end())
      snapshot.models.emplace_back(object, object->ActiveSelf());
  };
  std::ranges::for_each(_items, add);
  std::ranges::for_each(_shoes, add);
  add(_carpetOn);
  add(_cape);
  return snapshot;
}

void Item_Activator::RestoreVisualSnapshot(const VisualSnapshot& snapshot) {
  // If another item has been equipped since, its models are already set and the old ones must stay
  // hidden.
  if (snapshot.held != _equippedInfo) return;
  // Only turns on what was visible; models shown since the capture are not hidden.
  for (const auto& [model, wasActive] : snapshot.models)
    if (model && wasActive) model->SetActive(true);
}

void Item_Activator::SetAllVisualActive(bool active) {
  // Sets the objects directly and not through Item::SetActive, so trails are neither started nor
  // stopped.
  for (const auto& [model, wasActive] : CaptureVisualSnapshot().models) model->SetActive(active);
}

}  // namespace Game
