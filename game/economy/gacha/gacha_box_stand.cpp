/*
 * Takes a box from its pedestal to the reveal of the item. When the player steps on it, the stand
 * posts its selection and opens the popup; the purchase comes back as an event, on which it hides
 * the pedestal and the gameplay UI, turns on the focus effect and plays a fresh copy of the box.
 * The burst spawns the item, the end of the animation grows and spins it, and the end event undoes
 * the changes. Since stands share these events, each event handler first checks that it is meant.
 */
#include "game/economy/gacha/gacha_box_stand.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/economy/gacha/gacha_box_popup.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/render/pp_global_volume.h"
#include "game/presentation/ui/ui_events.h"

namespace Game {

REGISTER_TYPE(Gacha_Box_Stand, "Game.Gacha_Box_Stand", MonoCached);

using Parlex::StaticBus;

void Gacha_Box_Stand::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_root", _root);
  fields("_renderer", _renderer);
  fields("_txtPrice", _txtPrice);
  fields("_useDOFOnGacha", _useDOFOnGacha);
  fields("_config", _config);
  fields("_previewShowDuration", _previewShowDuration);
  fields("_previewShowEase", _previewShowEase);
  fields("_previewRotateSpeed", _previewRotateSpeed);
  fields("_revealDepthBoost", _revealDepthBoost);
  fields("_revealScaleBoost", _revealScaleBoost);
}

void Gacha_Box_Stand::OnCreate() {
  OptCollisionRegister::OnCreate();
  StaticBus<Event_Gacha_Box_Open>::Subscribe(this, &Gacha_Box_Stand::OnBoxOpen);
  StaticBus<Event_Gacha_Box_Stand_Selected>::Subscribe(this, &Gacha_Box_Stand::OnSelected);
  StaticBus<Event_Gacha_Box_Open_End>::Subscribe(this, &Gacha_Box_Stand::OnBoxOpenEnd);
}

void Gacha_Box_Stand::OnStart() {
  GenerateWorldBox();
  if (_config && _txtPrice) _txtPrice->SetContent(_config->PriceText());
}

void Gacha_Box_Stand::GenerateWorldBox() {
  if (!_config || !_config->Prefab() || !_renderer) return;
  // Whatever was placed below the renderer beforehand goes, so two boxes don't stand in each
  // other.
  ExtensionsGameObject::DestroyChildrenImmediate(_renderer->Owner());
  Ref<SceneObject> box = CloneObject(_config->Prefab(), {.parent = _renderer.Get()});
  box->GetTransform().SetLocalPosition({0, 0, 0});
  box->GetTransform().SetLocalRotation({1, 0, 0, 0});
  box->GetTransform().SetLocalScale({1, 1, 1});
  // The copy on show is for looks; SpawnGachaBox enables the component on the copy that flies.
  if (Ref<Gacha_Box> animation = box->Get<Gacha_Box>()) animation->SetEnabled(false);
  ExtensionsGameObject::SetLayerRecursively(*box, GameConstants::LayerDefault());
}

// ---- Players who step on it

void Gacha_Box_Stand::OnTriggerEnterFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  GameStatic::Player()->OpenAtPlace([&] {
    StaticBus<Event_Gacha_Box_Stand_Selected>::Post({.stand = this, .character = character});
  });
}

void Gacha_Box_Stand::OnSelected(const Event_Gacha_Box_Stand_Selected* event) {
  if (event->stand == this) Factory_Gacha::OpenGachaBox(_config);
}

// ---- The opening

void Gacha_Box_Stand::SetFocus(bool isOn) {
  if (!_useDOFOnGacha || !PPGlobalVolume::HasInstance()) return;
  if (isOn)
    PPGlobalVolume::Instance()->BeginGachaFocus();
  else
    PPGlobalVolume::Instance()->EndGachaFocus();
}

void Gacha_Box_Stand::OnBoxOpen(const Event_Gacha_Box_Open* event) {
  if (event->config != _config) return;
  _isOpening = true;
  _item = event->item;
  _isDuplicate = event->isDuplicate;
  _root->SetActive(false);
  SetFocus(true);
  StaticBus<Event_Gameplay_UI_SetActive>::Post({.isActive = false, .includePlayerGUI = false});
  // Goes straight to the reveal when the box can't play. The information panel posts the end
  // event, and without it the stand would stay hidden and the popup locked.
  if (!SpawnGachaBox()) OnOpen();
}

bool Gacha_Box_Stand::SpawnGachaBox() {
  if (!_config->Prefab()) {
    Log::Warning("Gacha_Box_Stand missing gacha config or prefab.", this);
    return false;
  }
  if (_spawnedBox) Destroy(Ref<SceneObject>(&_spawnedBox->Owner()));
  Ref<SceneObject> box = CloneObject(_config->Prefab());
  _spawnedBox = box->Get<Gacha_Box>();
  if (!_spawnedBox) {
    Log::Warning("Gacha box prefab does not contain Gacha_Box component.", this);
    Destroy(box);
    return false;
  }
  _spawnedBox->SetEnabled(true);
  // On failure Play calls neither function, so the caller can run OnOpen itself without it
  // happening twice.
  return _spawnedBox->Play(
      CameraManager::Main(), [this] { OnOpen(); }, [this] { OnOpenComplete(); });
}

void Gacha_Box_Stand::OnOpen() {
  SpawnPreviewItem(_item->Prefab());
  // The panel waits 1 s, which leaves time to see the burst and the item growing.
  StaticBus<Event_Gacha_Box_Information>::Post(
      {.config = _item, .isDuplicate = _isDuplicate, .duration = 0.5f, .delay = 1});
}

void Gacha_Box_Stand::SpawnPreviewItem(const Ref<SceneObject>& model) {
  if (!model || !_spawnedBox || !_spawnedBox->ActiveCamera()) return;
  // A parent at the item's middle, so that the item grows and turns about that.
  Ref<SceneObject> middle = SceneObject::Create("Reward", &_spawnedBox->RewardRoot());
  Ref<SceneObject> item = CloneObject(model, {.parent = &middle->GetTransform()});
  ExtensionsGameObject::SetLayerRecursively(*middle, GameConstants::LayerGacha());
  _spawnedPreviewItem = &middle->GetTransform();
  Transform& inside = item->GetTransform();
  inside.SetLocalRotation({1, 0, 0, 0});
  // The rotation is reset first because the bounds depend on it. The item then shifts by the gap
  // between its centre and the parent: if the centre lies 1 above the parent, the item goes 1
  // down.
  const Vec3 center = ExtensionsGameObject::GetRendererBounds(*item).center;
  inside.SetPosition(inside.Position() + _spawnedPreviewItem->Position() - center);
  // Measured after the centring and kept for OnOpenComplete, which animates towards it.
  _previewPose = FitGachaReward(*_spawnedPreviewItem, _spawnedBox->Owner(),
                                *_spawnedBox->ActiveCamera(), _revealDepthBoost);
}

// Scale and move run side by side for the same time; the spin waits for the move to end. An item
// without a prefab has no preview, so nothing is animated.
void Gacha_Box_Stand::OnOpenComplete() {
  if (!_spawnedPreviewItem) return;
  Tween::Scale(_spawnedPreviewItem, _previewPose.shownScale * _revealScaleBoost,
               _previewShowDuration)
      .SetEase(_previewShowEase)
      .SetUnscaled();
  Tween::LocalMove(_spawnedPreviewItem, _previewPose.shownPosition, _previewShowDuration)
      .SetEase(_previewShowEase)
      .SetUnscaled()
      .OnComplete([this] { RotatePreviewItem(); });
}

// Each angle is applied to the resting rotation instead of the last one, so rounding errors don't
// pile up over endless turns. One turn takes 360 / speed seconds, 2 at the default 180; the lower
// bound of 1 prevents a division by zero.
void Gacha_Box_Stand::RotatePreviewItem() {
  Quat rest = _spawnedPreviewItem->Rotation();
  Vec3 axis = _spawnedBox->ActiveCamera()->GetTransform().Up();
  auto turn = [item = _spawnedPreviewItem, rest, axis](float degrees) {
    item->SetRotation(AngleAxis(degrees, axis) * rest);
  };
  Tween::Value(_spawnedPreviewItem.Get(), 0.0f, 360, 360 / std::max(_previewRotateSpeed, 1.0f),
               turn)
      .SetEase(Ease::Linear)
      .SetLoops(-1)
      .SetUnscaled();
}

void Gacha_Box_Stand::OnBoxOpenEnd(const Event_Gacha_Box_Open_End*) {
  // Keeps the other stands from ending a focus they never began.
  if (!_isOpening) return;
  _isOpening = false;
  SetFocus(false);
  if (_spawnedBox) Destroy(Ref<SceneObject>(&_spawnedBox->Owner()));
  _root->SetActive(true);
  StaticBus<Event_Gameplay_UI_SetActive>::Post({.isActive = true, .includePlayerGUI = false});
}

}  // namespace Game
