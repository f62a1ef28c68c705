/*
 * Sells new fields in two ways, by a button and by a tap on the land itself, and both end in
 * PKB_Field_Expand::TryBuy. When the player steps into a place of sale, it becomes the shared
 * selection in PKB_Static and hides its own sign. The button reads that selection on each update,
 * floats over the place and shows its price. Leaving the place, or switching it off, clears the
 * selection and brings the sign back.
 */
#include "game/paint/field/field_expand.h"

#include "base/ui/numbers/utils_number.h"
#include "base/ui/widgets/ui_pointer.h"
#include "engine/core/type_registry.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/text/locales.h"
#include "engine/ui/event_system.h"
#include "game/character/character.h"
#include "game/paint/field/paint_field.h"
#include "game/paint/paint_static.h"
#include "game/paint/paint_tutorial.h"
#include "game/paint/paint_upgrade.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/ui/ui_button.h"
#include "game/presentation/ui/world_sign.h"

namespace Game {

REGISTER_TYPE(PKB_Field_Expand, "Game.PKB_Field_Expand", MonoCached);
REGISTER_TYPE(PKB_Field_Expand_Button, "Game.PKB_Field_Expand_Button", UI_Button_Focus);

// ---- The place

void PKB_Field_Expand::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_txtTitle", _txtTitle);
  fields("_txtPrice", _txtPrice);
  fields("_focus", _focus);
  fields("_field", _field);
  UtilsNumber::AmountField(fields, "_priceStr", _priceStr);
  fields("_titleKey", _titleKey);
}

void PKB_Field_Expand::OnCreate() {
  OptCollisionRegister::OnCreate();
  // The title is looked up by key in the current language, so it has to be written again when the
  // language changes.
  Locales::SelectedChanged().Add(this, &PKB_Field_Expand::ShowTexts);
}
void PKB_Field_Expand::OnStart() {
  // A place without a target field has nothing to sell and takes itself out of the scene.
  if (_field)
    ShowTexts();
  else
    Owner().SetActive(false);
}
void PKB_Field_Expand::OnDisable() {
  OptCollisionRegister::OnDisable();
  // Buying switches the place off while the player still stands in it. Clearing the selection here
  // takes the button away without waiting for a trigger exit.
  Unselect();
}

void PKB_Field_Expand::ShowTexts() {
  if (_txtTitle) _txtTitle->SetContent(Factory_Localize::Get(_titleKey));
  if (_txtPrice) _txtPrice->SetContent("$" + _priceStr);
}

double PKB_Field_Expand::Price() const { return UtilsNumber::ParseCompactNumber(_priceStr); }
Ref<Transform> PKB_Field_Expand::Focus() const { return _focus ? _focus : Ref(&GetTransform()); }

bool PKB_Field_Expand::Covers(const Vec3& point) const {
  const Ref<::BoxCollider> box = Get<::BoxCollider>();
  if (!box) return false;
  // Measuring in local space makes the test follow the rotation and scale of the place. With a box
  // 4 wide, a point 1.9 from its centre is inside and one exactly 2 away is not.
  const Vec3 away = glm::abs(GetTransform().PointToLocal(point) - box->Center());
  return away.x < box->Size().x / 2 && away.z < box->Size().z / 2;
}

void PKB_Field_Expand::OnTriggerEnterFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  PKB_Static::Select(PKB_Static::SelectedExpand(), this);
  SetSignActive(false);  // the button says the price, too
}
void PKB_Field_Expand::OnTriggerExitFunc(Ref<Character> character) {
  if (character->IsPlayer()) Unselect();
}
void PKB_Field_Expand::Unselect() {
  PKB_Static::Unselect(PKB_Static::SelectedExpand(), this);
  SetSignActive(true);
}

void PKB_Field_Expand::SetSignActive(bool active) {
  if (!_txtPrice) return;
  // The sign must be found even while it is switched off, or it could not be switched on again.
  if (Ref<World_Sign> sign = _txtPrice->GetInParents<World_Sign>(true))
    sign->Owner().SetActive(active);
}

void PKB_Field_Expand::TryBuy() {
  if (!Owner().ActiveInHierarchy() || !_field) return;
  const bool isNew = !_field->IsUnlocked();
  // Payment comes before anything changes, so a failed one leaves the place on sale. A field that
  // is already open costs nothing: its place just disappears. Once switched off, the place ignores
  // further calls, so a second tap cannot pay twice.
  if (isNew && !PKB_Upgrade::TrySpend(Price())) return;
  Owner().SetActive(false);
  if (!isNew) return;
  _field->Unlock();
  PKB_Tutorial::NotifyExpandBought();
}

// ---- The button

void PKB_Field_Expand_Button::Describe(Fields& fields) {
  UI_Button_Focus::Describe(fields);
  fields("_txtPrice", _txtPrice);
  fields("_allowDirectWorldTapToBuy", _allowDirectWorldTapToBuy);
  fields("_worldTapLayerMask", _worldTapLayerMask);
  fields("_worldTapMaxDistance", _worldTapMaxDistance);
}

static Ref<PKB_Field_Expand> SelectedExpand() {
  auto* selection = PKB_Static::SelectedExpand();
  return selection ? selection->Value() : nullptr;
}

void PKB_Field_Expand_Button::OnUpdate() {
  Ref<PKB_Field_Expand> expand = SelectedExpand();
  SetFocus(expand ? expand->Focus() : nullptr);
  if (expand) ShowPrice(expand->Price());
  // Taps count only while the player stands at a place of sale. Walking off in the middle of a tap
  // forgets it.
  if (expand && _allowDirectWorldTapToBuy)
    FollowTap();
  else
    _tapped = nullptr;
}

void PKB_Field_Expand_Button::Button_OnClick() {
  if (Ref<PKB_Field_Expand> expand = SelectedExpand()) expand->TryBuy();
}

// A price that is too high only turns the button grey: a click then says what is missing.
void PKB_Field_Expand_Button::ShowPrice(double price) const {
  if (_txtPrice) _txtPrice->SetContent(Factory_Localize_Number::Format(price, 2));
  if (auto look = Button()->Get<UI_Button>())
    look->SetGrayscale(price > PKB_Upgrade::Money().Value());
}

// True where a tap reaches the world: only the area that turns the camera may lie over it.
static bool IsWorldAt(const Vec2& point) {
  auto hits = EventSystem::HitsAt(point);
  return hits.empty() || hits.front()->Get<Parlex::UIPointerDrag>();
}

Ref<PKB_Field_Expand> PKB_Field_Expand_Button::LandAt(const Vec2& screenPoint) const {
  Ref<Camera> camera = Camera::Main();
  if (!camera || !IsWorldAt(screenPoint)) return nullptr;
  const Ray ray = camera->ScreenToRay(screenPoint);
  // Triggers are included because the place is itself a trigger, which the player walks into.
  std::optional<RayHit> hit = Physics::Raycast(ray.origin, ray.direction, _worldTapMaxDistance,
                                               _worldTapLayerMask, Triggers::Include);
  return hit ? hit->collider->GetInParents<PKB_Field_Expand>() : nullptr;
}

// Any finger may tap: the other thumb holds the stick. One that turns the camera may begin on the
// land, too.
void PKB_Field_Expand_Button::FollowTap() {
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase == TouchPhase::Began) {
      if (Ref<PKB_Field_Expand> land = LandAt(touch.position)) {
        // A later finger that begins on a place of sale replaces the earlier one, so one tap is
        // followed at a time.
        _tapped = land;
        _tapFinger = touch.finger;
        _tapStart = touch.position;
      }
      continue;
    }
    if (!_tapped || touch.finger != _tapFinger) continue;
    // Once the finger has moved too far the tap is lost, even if it comes back before lifting.
    // This keeps a turn of the camera from buying land.
    if (glm::distance(touch.position, _tapStart) > EventSystem::DragThreshold()) _tapped = nullptr;
    if (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled) continue;
    Ref<PKB_Field_Expand> land = std::exchange(_tapped, nullptr);
    // Buys only if the finger lifts over the same land it began on. A canceled touch ends the tap
    // without buying.
    if (land && touch.phase == TouchPhase::Ended && LandAt(touch.position) == land) land->TryBuy();
  }
}

}  // namespace Game
