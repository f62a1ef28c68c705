#pragma once

#include "engine/ui/world_image.h"
#include "game/character/result/result_popup.h"

namespace Game {

class Character_Skin_Asset;
class Item_Info;

// Asks whether to go back to the highest checkpoint.
class Result_Revive_Checkpoint
    : public OnlyResultPopup<Result_Revive_Checkpoint, TimedRevivePopup> {
 public:
  void Describe(Fields& fields) override;

 protected:
  void Localize() override;
  void OnUnanswered() override;
};

// The same question with a picture of the armed killer, and without a time limit.
class Result_Revive_Killed : public OnlyResultPopup<Result_Revive_Killed, RevivePopup> {
 public:
  void Init(const Shared<Character_Skin_Asset>& skin, const Shared<Item_Info>& killerWeapon);
  void Describe(Fields& fields) override;

 protected:
  void Localize() override;
  void OnUnanswered() override;

 private:
  Ref<WorldImage> _worldImage;
};

// Where the killer poses.
class Result_Killer : public Parlex::MonoSingleton<Result_Killer, Parlex::MonoCached> {
 public:
  static Ref<Transform> Build(const Shared<Character_Skin_Asset>& skin,
                              const Shared<Item_Info>& weapon);
  static void Hide();

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  Ref<SceneObject> _root;
  Ref<Transform> _container;
};

}  // namespace Game
