/*
 * Runs the body of one figure: finds its limbs and helpers, hangs wings and a jetpack on it, lets
 * it fall and decides how it looks. Setters for ice, colour, tint, focus and stealth store their
 * fields and call RefreshLook, which works out materials and shader values from all those fields
 * together. Ice is the one look that swaps materials; the replaced ones wait in _thawed until
 * ThawMaterials puts them back. Wings and effects depend on the skin that the character wears,
 * while equipping items goes by the figure's own _config.
 */
#include "game/character/skin/character_skin.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/character.h"
#include "game/character/item/item_activator.h"
#include "game/character/parts/character_ragdoll.h"
#include "game/character/parts/character_sfx.h"
#include "game/character/parts/character_visible_detector.h"
#include "game/character/player/game_static.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/wing/wing_asset.h"
#include "game/presentation/config/factory_material.h"
#include "game/presentation/fx/fx_particles.h"
#include "game/presentation/render/outline_controller.h"

namespace Game {

REGISTER_TYPE(Character_Skin, "Game.Character_Skin", MonoCached);

namespace {

constexpr char kMainLimb[] = "Hips", kBack[] = "Torso";
const int kBaseColor = ShaderProperty::Id("_BaseColor"), kBaseTex = ShaderProperty::Id("_BaseTex");
const int kEmission = ShaderProperty::Id("_EmissionColor"), kAlpha = ShaderProperty::Id("_Alpha"),
          kPainted = ShaderProperty::Id("_Painted");

}  // namespace

// Most references left empty here are looked up by the accessors below. _config, _fxManager,
// _goJetpack and _luckyBoxHolder are not, so code that uses them has to cope with null.
void Character_Skin::Describe(Fields& fields) {
  fields("_config", _config);
  fields("_animator", _animator);
  fields("_renderer", _renderer);
  fields("_visibleDetector", _visibleDetector);
  fields("_ragdollCameraFollower", _ragdollCameraFollower);
  fields("_mainBody", _mainBody);
  fields("_ragdoll", _ragdoll);
  fields("_fxManager", _fxManager);
  fields("_goJetpack", _goJetpack);
  fields("_itemActivator", _itemActivator);
  fields("_wingHolder", _wingHolder);
  fields("_luckyBoxHolder", _luckyBoxHolder);
  fields("_outlineController", _outlineController);
}

void Character_Skin::MakeParts() {
  for (const Ref<BodyRenderer>& body : Bodies()) body->MakeParts();
}

// ---- Its parts

template <class T>
static const Ref<T>& Found(Component& skin, Ref<T>& part) {
  // A part that is not found leaves the reference empty, so the next call searches again. Once an
  // accessor has been tested, the field itself can be used, as DoEquipItem does with
  // _itemActivator.
  if (!part) part = skin.GetInChildren<T>(true);
  return part;
}
Ref<::Animator> Character_Skin::Animator() { return Found(*this, _animator); }
Ref<BodyRenderer> Character_Skin::Renderer() { return Found(*this, _renderer); }
Ref<Character_Ragdoll> Character_Skin::Ragdoll() { return Found(*this, _ragdoll); }
Ref<Item_Activator> Character_Skin::ItemActivator() { return Found(*this, _itemActivator); }
Ref<Character_VisibleDetector> Character_Skin::VisibleDetector() {
  return Found(*this, _visibleDetector);
}

const std::vector<Ref<BodyRenderer>>& Character_Skin::Bodies() {
  // The list is kept once bodies are found, and _thawed relies on that: its entries match the
  // bodies by index.
  if (_bodies.empty()) _bodies = Owner().GetAllInChildren<BodyRenderer>(true);
  return _bodies;
}

Transform& Character_Skin::RagdollCameraFollower() {
  if (!_ragdollCameraFollower && Renderer())
    _ragdollCameraFollower = Renderer()->FindPart(kMainLimb);
  // Without the limb the figure's own transform stands in. That is not stored, so a later call
  // looks for the limb again.
  return _ragdollCameraFollower ? *_ragdollCameraFollower : GetTransform();
}

Ref<RigidBody> Character_Skin::MainBody() {
  if (!_mainBody) _mainBody = RagdollCameraFollower().Owner().Get<RigidBody>();
  return _mainBody;
}

// ---- What it carries

bool Character_Skin::IsSkinAllowEquipItem() const {
  return _config && _config->IsSkinAllowEquipItem();
}

void Character_Skin::DoEquipItem(const Shared<Item_Info>& info) {
  if (IsSkinAllowEquipItem() && ItemActivator()) _itemActivator->Equip(info);
}

// The skin that the wearer has on; the figure may have been made for another one.
static Shared<Character_Skin_Asset> WornBy(const Ref<Character>& character) {
  return character && character->Renderer() ? character->Renderer()->SkinAsset() : nullptr;
}

void Character_Skin::SpawnWing(const Shared<Wing_Asset>& wing) {
  using Type = Character_Skin_Type;
  Shared<Character_Skin_Asset> worn = WornBy(_character);
  // The worn skin decides, not _config. This comes before ReleaseWing, so a refused call leaves
  // the present wing as it is.
  if (!worn || worn->Type() == Type::Oddball || worn->Type() == Type::Tiny) return;
  ReleaseWing();
  // The old wing is gone by now, so passing null just takes it off.
  if (!wing || !wing->Prefab()) return;
  _wing = ExtensionsGameObject::Create(wing->Prefab(), Ref<Transform>(&Back()));
  Transform& place = _wing->GetTransform();
  place.SetLocalPosition({0, 0, 0});
  place.SetLocalRotation({1, 0, 0, 0});
  place.SetLocalScale({1, 1, 1});
}

void Character_Skin::ReleaseWing() {
  if (_wing) Destroy(_wing);
  _wing = nullptr;
}

void Character_Skin::SetJetpackActive(bool on) {
  if (!_goJetpack) return;
  // Hung on the back at each call, so it is in place before it is shown.
  _goJetpack->GetTransform().SetParent(&Back(), false);
  _goJetpack->SetActive(on);
}

Transform& Character_Skin::Back() {
  if (!_wingHolder && Renderer()) _wingHolder = Renderer()->FindPart(kBack);
  return _wingHolder ? *_wingHolder : GetTransform();
}

// ---- Falling

void Character_Skin::ActiveRagdoll(bool active, float duration) {
  // Only a change gets past this line: a second ActiveRagdoll(true, 3) during a fall does not hand
  // its 3 to the ragdoll.
  if (std::exchange(_isRagdollActive, active) == active) return;
  if (Ragdoll()) {
    // The figure may hang at the top of the scene by now, so its limbs need to know their
    // character.
    if (active && _character)
      for (const auto& part : _ragdoll->GetParts()) part.body->SetCharacter(_character->Motor());
    _ragdoll->SetRagdoll(active, duration);
  }
  if (!active && Animator()) _animator->Evaluate(0);
}

void Character_Skin::ActiveRagdollWithForce(const Vec3& force, const Vec3& position) {
  ActiveRagdoll(true);
  // Reached even when the figure has already fallen, so a further hit still pushes it.
  if (Ragdoll()) _ragdoll->AddForce(force, position);
  if (_character && _character->Sfx()) _character->Sfx()->PlayScream();
}

// ---- Looks

static bool ShowsEffects(const Ref<Character>& wearer) {
  const Shared<Character_Skin_Asset> worn = WornBy(wearer);
  return worn && worn->IsSkinAllowEquipItem();
}

void Character_Skin::SetEffectEnable(Effect_Type type, bool on) {
  // RefreshLook asks the same again for ice, because SetFreezeEffect can also be called directly.
  if (!ShowsEffects(_character)) return;
  if (type == Effect_Type::Freeze) SetFreezeEffect(on);
  if (_fxManager) _fxManager->SetEffectActive(type, on);
}

void Character_Skin::SetFreezeEffect(bool on) {
  _isFrozen = on;
  RefreshLook();
}

void Character_Skin::SetColorOverride(const Color& color) {
  // Alpha is forced to 1, which leaves transparency to _alpha and _nearAlpha.
  _color = color.WithAlpha(1);
  RefreshLook();
}
void Character_Skin::ClearColorOverride() {
  _color.reset();
  RefreshLook();
}
void Character_Skin::SetTintOverlay(const Color& tint, std::optional<Color> emission) {
  _tint = tint.WithAlpha(1);
  // Replaced even when none is given, so an earlier glow does not outlast its tint.
  _emission = emission;
  RefreshLook();
}
void Character_Skin::ClearTintOverlay() {
  _tint.reset();
  _emission.reset();
  RefreshLook();
}
void Character_Skin::SetFocus(bool on) {
  _isFocused = on;
  RefreshLook();
}

void Character_Skin::Stealth(bool show, float duration) {
  // The running fade ends first, or two tweens would both write _alpha. The new one starts from
  // the present value: a figure shown again when it had faded to 0.4 goes from 0.4 to 1.
  _stealth.Stop();
  float target = show ? 1.0f : 0.0f;
  if (duration <= 0) return SetStealthAlphaImmediate(target);
  _stealth = TweenHandle::Value(this, _alpha, target, duration,
                                [this](float alpha) {
                                  _alpha = alpha;
                                  RefreshLook();
                                },
                                {.ease = Ease::Linear});
}

void Character_Skin::SetStealthAlphaImmediate(float alpha) {
  _stealth.Stop();
  // BlendedAlpha raises 1 - alpha to the power 2.2. An alpha of 1.5 would make that base negative
  // and the result NaN, hence the clamp.
  _alpha = Clamp01(alpha);
  RefreshLook();
}

// Fades figures that stand in the way; they still count as seen.
void Character_Skin::OnLateUpdate() {
  if (_character == GameStatic::PlayersCharacter() || !Renderer()) return;
  const float alpha = CameraManager::ShareShown(Renderer()->WorldBounds());
  // Spares the bodies a new property block while the share shown stays the same.
  if (alpha == _nearAlpha) return;
  _nearAlpha = alpha;
  RefreshLook();
  Renderer()->SetHidesCarried(alpha < 0.3f);
}

// Materials set inside `change` count as the figure's own: _thawed is empty by then, so
// RefreshLook stores them before ice goes on again. Set during a freeze without this call, they
// would be overwritten at the thaw. Only ice is lifted; the shader values stay.
void Character_Skin::SuspendEffects(const std::function<void()>& change) {
  ThawMaterials();
  change();
  RefreshLook();
}

void Character_Skin::ThawMaterials() {
  for (size_t i = 0; i < _thawed.size(); ++i)
    if (Bodies()[i]) Bodies()[i]->SetSharedMaterials(_thawed[i]);
  // An empty list is how RefreshLook knows that no ice is on.
  _thawed.clear();
}

// Pictures are blended in linear light, where a figure over bright ground looks far fainter than
// its alpha.
static float BlendedAlpha(float alpha) { return 1 - std::pow(1 - alpha, 2.2f); }

// Ice replaces the figure's own materials, unless a colour is set. All other looks are values on
// top of whatever materials it has.
void Character_Skin::RefreshLook() {
  bool showsIce =
      _isFrozen && !_color && Factory_Material::MaterialFreeze() && ShowsEffects(_character);
  if (!showsIce) ThawMaterials();
  // Only when ice first goes on. Another refresh during the freeze would otherwise store the
  // freeze material as the figure's own.
  if (showsIce && _thawed.empty())
    for (const Ref<BodyRenderer>& body : Bodies()) {
      _thawed.push_back(body->SharedMaterials());
      // Every slot is filled: a body with three materials gets the freeze material three times.
      body->SetSharedMaterials({_thawed.back().size(), Factory_Material::MaterialFreeze()});
    }

  PropertyBlock values;
  // The base colour may be written again below, so an override colour beats a tint, and both beat
  // the red of focus.
  if (_isFocused) values.SetColor(kBaseColor, Color::Red);
  if (_color || _tint) {
    values.SetColor(kBaseColor, _color ? *_color : *_tint);
    values.SetTexture(kBaseTex, Texture::White());
    values.SetFloat(kPainted, 1);
  }
  if (!_color && _emission) values.SetColor(kEmission, *_emission);
  // Stealth goes through the curve, the camera fade does not: an _alpha of 0.5 gives about 0.78,
  // and a _nearAlpha of 0.5 on top brings that to 0.39. From 0.999 upwards no alpha is set.
  if (const float alpha = BlendedAlpha(_alpha) * _nearAlpha; alpha < 0.999f)
    values.SetFloat(kAlpha, alpha);
  for (const Ref<BodyRenderer>& body : Bodies())
    if (body) body->SetBlock(values);
}

void Character_Skin::SetHighlightEffectActive(bool on) {
  if (Found(*this, _outlineController)) _outlineController->SetActive(on);
}
void Character_Skin::SetHighlightWidth(float metres) {
  if (Found(*this, _outlineController)) _outlineController->SetOutlineWidth(metres);
}

}  // namespace Game
