/*
 * Fills the shop's trail tab, draws a row for each trail and lets a model run with the selected
 * one. The popup clones a row per unlocked trail and gives it its trail; selecting a row leads to
 * the row's ShowPreview, which passes the trail on to the one shared preview. Whether a trail is
 * owned or put on is asked of the trail asset, and an equip event or a change of language makes
 * the rows refresh. Init has to come before a row is used, as most of its methods read the trail
 * without a check.
 */
#include "game/economy/shop/trail_shop.h"

#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/render/trail_renderer.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "game/character/parts/hash_dictionary.h"
#include "game/character/skin/factory_character.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/game_constants.h"
#include "game/speed_course/factory_zoomtile.h"

namespace Game {

REGISTER_TYPE(Shop_Trail_Popup, "Game.Shop_Trail_Popup", Component);
REGISTER_TYPE(Shop_Trail_Item, "Game.Shop_Trail_Item", Component);
REGISTER_TYPE(Shop_Trail_Preview, "Game.Shop_Trail_Preview", Component);

// ---- The panel

void Shop_Trail_Popup::Describe(Fields& fields) {
  Shop_List::Describe(fields);
  fields("_itemPrefab", _itemPrefab);
}

// Init comes before AddRow, so that the list gets a row that can already answer for its price and
// its state; those answers read _config unchecked.
void Shop_Trail_Popup::MakeRows() {
  for (const Shared<ZTL_Trail_Asset>& trail : Factory_Zoomtile::GetUnlockedTrails()) {
    Ref<Shop_Trail_Item> row = Clone(_itemPrefab, {.parent = RowParent()});
    row->Init(trail, this);
    AddRow(row);
  }
}

// A null row still goes to the base, but the preview then keeps running with the trail it had.
void Shop_Trail_Popup::Select(const Ref<Shop_List_Row>& row, bool scroll) {
  Shop_List::Select(row, scroll);
  if (row) row->ShowPreview();
}

// ---- A trail

void Shop_Trail_Item::Describe(Fields& fields) {
  fields("_frame", _frame);
  fields("_txtName", _txtName);
  fields("_txtBoost", _txtBoost);
  fields("_icon", _icon);
  fields("_btnPreview", _btnPreview);
  fields("_btnUnlockEntrophy", _btnUnlock);
  fields("_txtEntrophy", _txtPrice);
  fields("_pricePlate", _pricePlate);
  fields("_btnDailyLoginGet", _btnDailyLoginGet);
  fields("_txtDailyLoginGet", _txtDailyLoginGet);
  fields("_btnEquip", _btnEquip);
  fields("_btnEquipped", _btnEquipped);
  fields("_selectionOutline", _selectionOutline);
}

void Shop_Trail_Item::OnCreate() {
  Shop_List_Row::OnCreate();
  _btnEquipped->clicked.Add(this, &Shop_Trail_Item::OnEquippedClick);
  // Every row hears of every equip, so putting on one trail also refreshes the button of the row
  // whose trail was on before.
  Parlex::StaticBus<Event_Character_Trail_Equip>::Subscribe(this, &Shop_Trail_Item::OnTrailEquip);
  Locales::SelectedChanged().Add(this, &Shop_Trail_Item::UpdateGUI);
}

// A row enabled before Init has no trail yet; UpdateGUI then returns at once, and Init draws the
// row later.
void Shop_Trail_Item::OnEnable() { UpdateGUI(); }

void Shop_Trail_Item::Init(const Shared<ZTL_Trail_Asset>& trail,
                           const Ref<Shop_Trail_Popup>& owner) {
  _config = trail;
  SetList(owner);
  UpdateGUI();
  SetOutline(false);
}

void Shop_Trail_Item::UpdateGUI() {
  if (!_config) return;
  // A trail without a frame of its own leaves the sprite that is there.
  if (_config->SpriteFrame()) _frame->SetSprite(_config->SpriteFrame());
  _txtName->SetContent(Factory_Localize::Get(_config->TrailName()));
  _txtBoost->SetContent(GameConstants::MsgTrailSpeedBoost(_config->Multiplier()));
  _icon->SetSprite(_config->Icon());
  UpdateButton();
}

// Characters put trails on as well; only the player's choice counts here.
void Shop_Trail_Item::OnTrailEquip(const Event_Character_Trail_Equip* event) {
  if (event->character) return;
  _lastChoice = Clock::UnscaledTime();
  UpdateButton();
}

// Ignores the second half of a double tap on the price: it would take off what was just bought.
void Shop_Trail_Item::OnEquippedClick() {
  constexpr double kDoubleTap = 0.4;  // seconds
  // With the last choice at 10.0 s, a click at 10.3 s does nothing and one at 10.5 s takes the
  // trail off. Unscaled time keeps this wait the same when the game is slowed.
  if (Clock::UnscaledTime() - _lastChoice > kDoubleTap) _config->Unequip();
}

void Shop_Trail_Item::ShowPreview() {
  if (Ref<Shop_Trail_Preview> preview = Shop_Trail_Preview::Instance()) preview->Show(_config);
}

// ---- The runner

static RunStatic<Ref<Shop_Trail_Preview>> s_preview;

Ref<Shop_Trail_Preview> Shop_Trail_Preview::Instance() { return *s_preview; }

void Shop_Trail_Preview::Describe(Fields& fields) {
  fields("_worldImage", _worldImage);
  fields("_startPosition", _startPosition);
  fields("_moveSpeed", _moveSpeed);
}

void Shop_Trail_Preview::OnCreate() { *s_preview = this; }

// The skin comes first: SpawnSkin removes the old runner with its trail, and AttachTrail needs the
// new object as a parent.
void Shop_Trail_Preview::Show(const Shared<ZTL_Trail_Asset>& trail) {
  SpawnSkin();
  AttachTrail(trail);
}

void Shop_Trail_Preview::SpawnSkin() {
  // Done before the checks below, so that a missing skin leaves _skinGO null, which AttachTrail
  // and OnUpdate test, and not the runner of the last trail.
  Hide();
  Shared<Character_Skin_Asset> skin = Factory_Character::GetRandomSkin(Character_Skin_Type::Normal);
  if (!skin || !skin->ReferencePrefab()) return;
  _skinGO = CloneObject(skin->ReferencePrefab());
  _skinGO->GetTransform().SetPositionAndRotation(_startPosition, {1, 0, 0, 0});
  // Without this the next OnUpdate would put the new runner where the last one had got to.
  _localZ = 0;
  Ref<::Animator> animator = _skinGO->GetInChildren<::Animator>(true);
  if (animator) {
    animator->SetFloat(HashDictionary::VelocityZ, 0.5f);
    animator->SetFloat(HashDictionary::SpeedMultiplier, 10);
  }
  if (!_worldImage) return;
  _worldImage->Add(_skinGO);
  _worldImage->Follow(_skinGO);
}

void Shop_Trail_Preview::AttachTrail(const Shared<ZTL_Trail_Asset>& trail) {
  constexpr Vec3 kBehindHeels{0, 0.27f, -0.3f};  // closer than on the course, as seen from the side
  if (!trail || !trail->Prefab() || !_skinGO) return;
  _trailGO = CloneObject(trail->Prefab(), {.parent = &_skinGO->GetTransform()});
  _trailGO->GetTransform().SetLocalPosition(kBehindHeels);
  _trailGO->GetTransform().SetLocalRotation({1, 0, 0, 0});
  // Trails get thin close to the viewer, but here the viewer is to see them.
  for (const Ref<TrailRenderer>& ribbon : _trailGO->GetAllInChildren<TrailRenderer>(true))
    ribbon->SetNear({0, 0});
}

// Places the runner by its total distance from the start: at a speed of 5, a frame of 0.02 s adds
// 0.1 along z.
void Shop_Trail_Preview::OnUpdate() {
  if (!_skinGO) return;
  _localZ += _moveSpeed * Clock::Delta();
  _skinGO->GetTransform().SetPosition(_startPosition + Vec3{0, 0, _localZ});
}

void Shop_Trail_Preview::Hide() {
  // The picture lets go of the object before it is destroyed. Clearing both references afterwards
  // makes a second Hide harmless.
  if (_skinGO && _worldImage) _worldImage->Remove(_skinGO);
  if (_skinGO) Destroy(_skinGO);  // the trail goes with it
  _skinGO = _trailGO = nullptr;
}

}  // namespace Game
