#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/text/text.h"
#include "game/character/character_events.h"
#include "game/character/i_character_collidable.h"
#include "game/economy/economy_events.h"
#include "game/economy/gacha/gacha_box.h"
#include "game/economy/gacha/gacha_box_asset.h"
#include "game/economy/gacha/gacha_reward_pose.h"

namespace Game {

// A pedestal with a box on it. A player who steps on it can buy the box; the stand then lets it
// burst before the camera and shows the item that was inside.
class Gacha_Box_Stand : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  const Shared<Gacha_Box_Asset>& Config() const { return _config; }
  const Ref<Gacha_Box>& SpawnedBox() const { return _spawnedBox; }
  const Ref<Transform>& SpawnedPreviewItem() const { return _spawnedPreviewItem; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;

 private:
  void GenerateWorldBox();
  void OnSelected(const Event_Gacha_Box_Stand_Selected* event);
  void OnBoxOpen(const Event_Gacha_Box_Open* event);
  void OnBoxOpenEnd(const Event_Gacha_Box_Open_End* event);
  bool SpawnGachaBox();
  void OnOpen();          // the box bursts
  void OnOpenComplete();  // its pieces are gone
  void SpawnPreviewItem(const Ref<SceneObject>& model);
  void RotatePreviewItem();
  void SetFocus(bool isOn);

  Ref<SceneObject> _root;    // everything visible
  Ref<Transform> _renderer;  // the box stands below it
  Ref<::Text> _txtPrice;
  bool _useDOFOnGacha = true;
  Shared<Gacha_Box_Asset> _config;
  float _previewShowDuration = 0.35f;
  Ease _previewShowEase = Ease::OutBack;
  float _previewRotateSpeed = 180;  // degrees a second
  float _revealDepthBoost = 0.75f, _revealScaleBoost = 1.25f;

  bool _isOpening = false;
  Shared<Item_Asset> _item;  // in the box that opens
  bool _isDuplicate = false;
  Ref<Gacha_Box> _spawnedBox;
  Ref<Transform> _spawnedPreviewItem;
  Gacha_Reward_Pose _previewPose;
};

}  // namespace Game
