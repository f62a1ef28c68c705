/*
 * Plays a lever that draws random keycaps in a coroutine loop: PressOn starts Roll, which repeats
 * RollOnce until PressOff stops it. A round runs through Spin, the draw, saving, a coloured reveal
 * and Throw, and ends by raising OnItemRolled. The prize sits in _won from saving until Announce,
 * so a round cut short after the draw still raises its event. The trigger callbacks set which
 * lever is selected, and the button class polls that selection each update to show the right
 * button and pass clicks on.
 */
#include "game/paint/keycap/keycap_lever.h"

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scenes.h"
#include "game/character/character.h"
#include "game/key_field/factory_keyboard.h"
#include "game/key_field/keyboard.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_static.h"
#include "game/paint/paint_upgrade.h"

namespace Game {

REGISTER_TYPE(PKB_Item_RNG_Lever, "Game.PKB_Item_RNG_Lever", MonoCached);
REGISTER_TYPE(PKB_Item_RNG_Button, "Game.PKB_Item_RNG_Button", UI_Button_Focus);

using Item = Shared<PKB_Item_Asset>;

static RunStatic<Event<const Item&>> s_onItemRolled;
Event<const Item&>& PKB_Item_RNG_Lever::OnItemRolled() { return *s_onItemRolled; }

// Fills each lever's own _visuals cache with one inactive clone per item. EnsureDisplay has to
// come first, because VisualOf parents its clones to _display.
void PKB_Item_RNG_Lever::PrewarmAllItemVisualPools() {
  for (const Ref<PKB_Item_RNG_Lever>& lever : Scenes::FindAll<PKB_Item_RNG_Lever>()) {
    lever->EnsureDisplay();
    for (const Item& item : Factory_PaintKeyboard::Items()) lever->VisualOf(item);
  }
}

void PKB_Item_RNG_Lever::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_leverPivot", _leverPivot);
  fields("_leverRotationAxis", _leverRotationAxis);
  fields("_leverEnabledAngle", _leverEnabledAngle);
  fields("_leverRotateDuration", _leverRotateDuration);
  fields("_keyContainer", _keyContainer);
  fields("_spinBlackMaterialTemplate", _spinBlackMaterialTemplate);
  fields("_spinTickIntervalStart", _spinTickIntervalStart);
  fields("_spinTickIntervalEnd", _spinTickIntervalEnd);
  fields("_revealHoldDuration", _revealHoldDuration);
  fields("_throwTarget", _throwTarget);
  fields("_pivotThrowDuration", _pivotThrowDuration);
  fields("_throwReleaseProgress", _throwReleaseProgress);
  fields("_throwDuration", _throwDuration);
  fields("_throwJumpPower", _throwJumpPower);
  fields("_fadeStartProgress", _fadeStartProgress);
  fields("_throwTrailPrefab", _throwTrailPrefab);
}

void PKB_Item_RNG_Lever::OnCreate() {
  OptCollisionRegister::OnCreate();
  if (!_leverPivot) _leverPivot = &GetTransform();
  if (!_keyContainer) _keyContainer = &GetTransform();
  // Taken once, after the fallback above has settled which transform turns. TurnLever measures its
  // angles from this pose.
  _restRotation = _leverPivot->LocalRotation();
}

void PKB_Item_RNG_Lever::OnDisable() {
  OptCollisionRegister::OnDisable();
  // Ends the loop and puts the display back; it does nothing when no roll is running.
  PressOff();
  PKB_Static::Unselect(PKB_Static::SelectedRngLever(), this);
}

void PKB_Item_RNG_Lever::OnTriggerEnterFunc(Ref<Character> character) {
  if (character->IsPlayer()) PKB_Static::Select(PKB_Static::SelectedRngLever(), this);
}
void PKB_Item_RNG_Lever::OnTriggerExitFunc(Ref<Character> character) {
  if (character->IsPlayer()) PKB_Static::Unselect(PKB_Static::SelectedRngLever(), this);
}

// ---- The lever

void PKB_Item_RNG_Lever::PressOn() {
  // A second press would otherwise start another loop and overwrite the handle of the first.
  if (_isRolling) return;
  _isRolling = true;
  TurnLever(_leverEnabledAngle);
  _rolls = Roll();
}

// The coroutine is stopped before the display is reset, so that it can't resume and show something
// again. Stopping during Spin yields no prize, since the draw comes after it; stopping in the
// pause between rounds finds _won already empty.
void PKB_Item_RNG_Lever::PressOff() {
  if (!_isRolling) return;
  _isRolling = false;
  _rolls.Stop();
  TurnLever(0);
  ResetDisplay();
  Announce();  // even a player who stops during the flight owns it
}

void PKB_Item_RNG_Lever::TurnLever(float degrees) {
  _leverTween.Stop();
  // The target is built from the rest pose, not from the current one, so a lever reversed halfway
  // still ends exactly at 0 or at the full angle.
  const Quat turned = _restRotation * AngleAxis(degrees, _leverRotationAxis);
  _leverTween = Tween::LocalRotateTo(_leverPivot, turned, _leverRotateDuration);
}

// ---- Rolling

Task<> PKB_Item_RNG_Lever::Roll() {
  while (true) {
    co_await RollOnce();
    co_await WaitSeconds(PKB_Upgrade::CurrentRollTimeSeconds());
  }
}

Task<> PKB_Item_RNG_Lever::RollOnce() {
  EnsureDisplay();
  co_await Spin();
  // Luck is read only now, so an upgrade bought during the spin already counts. Without a winner
  // the round ends quietly and Roll goes on after its pause.
  const Item won = PKB_Item_RNG::RollItem(PKB_Upgrade::CurrentRollLuck());
  if (!won) {
    ResetDisplay();
    co_return;
  }
  // The prize is unlocked, counted and saved before the reveal, so interrupting the animation
  // can't lose it. From here on _won marks that the event is still owed.
  won->Unlock();
  Data_PaintKeyboard::AddItemCount(won->Key(), 1);
  Data_PaintKeyboard::Save();
  _won = won;
  Ref<SceneObject> visual = Show(won, false);
  PaintKey(Color::White);
  co_await WaitSeconds(_revealHoldDuration);
  // An item without a model, or a lever without a target, skips the flight but is still announced.
  if (visual && _throwTarget) co_await Throw(visual);
  ResetDisplay();
  Announce();
}

void PKB_Item_RNG_Lever::Announce() {
  // _won is emptied before the event is raised. A listener that calls PressOff from inside it
  // therefore can't cause a second announcement.
  if (Item won = std::exchange(_won, nullptr)) OnItemRolled().Raise(won);
}

Task<> PKB_Item_RNG_Lever::Spin() {
  PaintKey(Color::Black);
  const std::vector<Item>& items = Factory_PaintKeyboard::Items();
  const float duration = PKB_Upgrade::CurrentRollTimeSeconds();
  for (float elapsed = 0; elapsed < duration;) {
    // These picks are only for show and have no bearing on the draw that follows. With an empty
    // list the key still pulses.
    if (!items.empty()) Show(ExtensionsList::GetRandom(items), true);
    PulseKey();
    const float progress = elapsed / duration;
    // Squaring the progress keeps the flicker fast for longer. With the default intervals and a 2
    // s spin, the wait is 0.04 s at the start and 0.04 + 0.31 * 0.25 = 0.1175 s at the halfway
    // point.
    const float interval = Lerp(_spinTickIntervalStart, _spinTickIntervalEnd, progress * progress);
    co_await WaitSeconds(interval);
    // Progress counts at least 0.01 s per tick, so the loop ends even when both intervals are set
    // to 0.
    elapsed += std::max(interval, 0.01f);
  }
}

// Throws a keycap in an arc; it fades at the end.
Task<> PKB_Item_RNG_Lever::Throw(Ref<SceneObject> visual) {
  static const int kBaseColor = ShaderProperty::Id("_BaseColor");
  // Collected before the trail is cloned under the keycap, so the fade below leaves the trail's
  // renderers alone.
  const std::vector<Ref<Renderer>> renderers = visual->GetAllInChildren<Renderer>();
  Transform& place = visual->GetTransform();
  if (_throwTrailPrefab) _trail = Clone(_throwTrailPrefab, {.parent = &place});
  // By default 0.5 * 0.8 = 0.4 s pass with the keycap still on its key.
  co_await WaitSeconds(_pivotThrowDuration * _throwReleaseProgress);

  // The flight is set in world space, so the keycap leaves the display first. Show parents it
  // again the next time this item comes up.
  place.SetParent(nullptr);
  const Vec3 start = place.Position(), target = _throwTarget->Position();
  for (float flight = 0; flight < _throwDuration; flight += Clock::Delta()) {
    const float progress = flight / _throwDuration, left = 1 - progress;
    // Fast at first, then slowing: at half the time the keycap has covered 1 - 0.25 = 0.75 of the
    // way. The arc peaks at half the way, which is reached after about 0.29 of the time.
    const float way = 1 - left * left;
    place.SetPosition(glm::mix(start, target, way) +
                      kUp * (_throwJumpPower * std::sin(way * glm::pi<float>())));
    PropertyBlock look;
    // With a fade start of 0.8 the keycap stays opaque until then, and at progress 0.9 its alpha
    // is 0.5.
    look.SetColor(kBaseColor,
                  Color::White.WithAlpha(1 - InverseLerp(_fadeStartProgress, 1, progress)));
    for (const Ref<Renderer>& renderer : renderers)
      if (renderer) renderer->SetBlock(look);
    co_await WaitNextFrame();
  }
}

// ---- The key that shows the keycaps

void PKB_Item_RNG_Lever::EnsureDisplay() {
  // _display is set before the prefab is checked, so a missing prefab is reported once per
  // display. _key then stays empty, which PaintKey allows for.
  if (_display) return;
  _display = SceneObject::Create("RollDisplayRoot", _keyContainer.Get());
  if (!Factory_Keyboard::KeyPrefab())
    return Log::Warning("[PKB_Item_RNG_Lever] Factory_Keyboard.KeyPrefab chưa được gán.", this);
  _key = Clone(Factory_Keyboard::KeyPrefab(), {.parent = &_display->GetTransform()});
  if (_key->AlphabetRenderer()) _key->AlphabetRenderer()->SetEnabled(false);
  if (!_key->BaseRenderer()) return;
  _keyMaterials = _key->BaseRenderer()->SharedMaterials();
  if (Factory_Keyboard::KeyHighQualityMesh())
    _key->BaseRenderer()->SetMesh(Factory_Keyboard::KeyHighQualityMesh());
}

// Black puts the template in every material slot, and other colours bring back the set saved by
// EnsureDisplay. The fill works on a copy, so that saved set survives.
void PKB_Item_RNG_Lever::PaintKey(const Color& color) {
  if (!_key) return;
  if (_key->BaseRenderer() && _spinBlackMaterialTemplate) {
    auto materials = _keyMaterials;
    if (color == Color::Black) std::ranges::fill(materials, _spinBlackMaterialTemplate);
    _key->BaseRenderer()->SetSharedMaterials(materials);
  }
  _key->Bake("", color);
}

void PKB_Item_RNG_Lever::PulseKey() {
  constexpr float KEY_PULSE_SCALE = 0.8f, KEY_PULSE_DURATION = 0.08f;
  // Early ticks come every 0.04 s by default, sooner than a 0.08 s pulse ends, so the running one
  // is cut off and restarted.
  _pulse.Stop();
  _display->GetTransform().SetLocalScale(Vec3(KEY_PULSE_SCALE));
  _pulse = Tween::Scale(_display->GetTransform(), 1, KEY_PULSE_DURATION).SetEase(Ease::OutBack);
}

// Has to work from any point of a round, because PressOff can interrupt anywhere. The keycap is
// only hidden, as _visuals keeps it for reuse, while the trail is made anew for each throw and
// destroyed here.
void PKB_Item_RNG_Lever::ResetDisplay() {
  if (!_display) return;
  PaintKey(Color::White);
  if (_shown) _shown->SetActive(false);
  _shown = nullptr;
  Destroy(_trail);
  _pulse.Stop();
  _display->GetTransform().SetLocalScale({1, 1, 1});
}

Ref<SceneObject> PKB_Item_RNG_Lever::VisualOf(const Item& item) {
  if (!item || !item->Model()) return {};
  // A reference into the map, so the clone assigned below is stored under the item's key.
  Ref<SceneObject>& visual = _visuals[item->Key()];
  if (!visual) {
    visual = Clone(item->Model(), {.parent = &_display->GetTransform()});
    visual->SetName("RollItem_" + item->Key());
    visual->SetActive(false);
  }
  return visual;
}

Ref<SceneObject> PKB_Item_RNG_Lever::Show(const Item& item, bool black) {
  static const int kBaseColor = ShaderProperty::Id("_BaseColor");
  Ref<SceneObject> visual = VisualOf(item);
  if (_shown && _shown != visual) _shown->SetActive(false);
  _shown = visual;
  if (!visual) return {};

  Transform& place = visual->GetTransform();
  // Parent and pose are set on each call, because an earlier throw may have left this clone
  // detached at the target.
  place.SetParent(&_display->GetTransform(), false);
  place.SetLocalPosition({0, Keyboard::GetKeyTopLocalHeight() + item->Offset(), 0});
  place.SetLocalRotation(EulerDegrees(item->Rotation()));
  place.SetLocalScale(Vec3(item->Scale()));
  // Applied even when it holds no colour, so that a winner isn't given the black of the flicker or
  // the alpha of an earlier throw.
  PropertyBlock look;
  if (black) look.SetColor(kBaseColor, Color::Black);
  for (const Ref<Renderer>& renderer : visual->GetAllInChildren<Renderer>(true))
    renderer->SetBlock(look);
  visual->SetActive(true);
  return visual;
}

// ---- Its buttons

void PKB_Item_RNG_Button::Describe(Fields& fields) {
  UI_Button_Focus::Describe(fields);
  fields("_btnAutoRoll", _btnAutoRoll);
  fields("_btnStopRoll", _btnStopRoll);
}

void PKB_Item_RNG_Button::OnCreate() {
  UI_Button_Focus::OnCreate();
  if (_btnAutoRoll) _btnAutoRoll->clicked.Add(this, &PKB_Item_RNG_Button::OnAutoRoll);
  if (_btnStopRoll) _btnStopRoll->clicked.Add(this, &PKB_Item_RNG_Button::OnStopRoll);
}

static Ref<PKB_Item_RNG_Lever> SelectedLever() {
  auto* selection = PKB_Static::SelectedRngLever();
  return selection ? selection->Value() : nullptr;
}

// While a lever is selected, exactly one of the two buttons is active, following IsRolling.
void PKB_Item_RNG_Button::OnUpdate() {
  Ref<PKB_Item_RNG_Lever> lever = SelectedLever();
  SetFocus(lever ? &lever->GetTransform() : nullptr);
  if (!lever) return;
  if (_btnAutoRoll) _btnAutoRoll->Owner().SetActive(!lever->IsRolling());
  if (_btnStopRoll) _btnStopRoll->Owner().SetActive(lever->IsRolling());
}

void PKB_Item_RNG_Button::OnAutoRoll() {
  if (Ref<PKB_Item_RNG_Lever> lever = SelectedLever()) lever->PressOn();
}
void PKB_Item_RNG_Button::OnStopRoll() {
  if (Ref<PKB_Item_RNG_Lever> lever = SelectedLever()) lever->PressOff();
}

}  // namespace Game
