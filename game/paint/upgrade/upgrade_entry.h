#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "base/ui/popup/popup.h"
#include "engine/text/text.h"
#include "game/character/i_character_collidable.h"
#include "game/presentation/localize/localize_text.h"
#include "game/presentation/ui/ui_button.h"

namespace Game {

// A line in a popup that sells one kind of upgrade: its name, what the next level changes, the
// price and a button.
class PKB_Upgrade_Entry : public Component {
 public:
  virtual void Refresh() = 0;

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override { Refresh(); }

 protected:
  virtual void UpdateInteractable() = 0;
  virtual void OnClickUpgrade() = 0;

  const Ref<UI_Button>& Button() const { return _btnUpgrade; }
  // The keys give the texts their wording in the player's language.
  void Show(const std::string& nameKey, const std::string& levelKey, const std::string& level,
            const std::string& price);

 private:
  void OnMoneyChanged(const double&) { UpdateInteractable(); }

  Ref<Localize_Text> _txtName;
  Ref<::Text> _txtLevel, _txtPrice;
  Ref<UI_Button> _btnUpgrade;
};

enum class PKB_Upgrade_Item_Type { WalkSpeed = 0, PaintTank = 1, WorkerSpeed = 2, RollerSize = 3 };
ENUM_NAMES(PKB_Upgrade_Item_Type, WalkSpeed, PaintTank, WorkerSpeed, RollerSize)

// One of the upgrades for painting.
class PKB_Upgrade_Item : public PKB_Upgrade_Entry {
 public:
  void Refresh() override;
  double GetCurrentPrice() const { return NextLevel().price; }

  void Describe(Fields& fields) override;
  void OnEnable() override;

 protected:
  void UpdateInteractable() override;
  void OnClickUpgrade() override;

 private:
  struct Offer {
    std::string nameKey, levelKey;
    std::string now, next;
    double price;
    bool (*buy)();
  };
  Offer NextLevel() const;

  PKB_Upgrade_Item_Type _type = PKB_Upgrade_Item_Type::WalkSpeed;
  std::string _walkSpeedNameKey = "WALK_SPEED", _walkSpeedLevelKey = "UPGRADE_LEVEL_SPEED";
  std::string _paintTankNameKey = "PAINT_TANK", _paintTankLevelKey = "UPGRADE_LEVEL_TANK";
  std::string _workerSpeedNameKey = "WORKER_SPEED", _workerSpeedLevelKey = "UPGRADE_LEVEL_WORKER";
  std::string _rollerSizeNameKey = "ROLLER_SIZE", _rollerSizeLevelKey = "UPGRADE_LEVEL_ROLLER_SIZE";
};

// Opens a popup for the player who walks in, one at a time.
class PKB_Upgrade_Zone : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnTriggerEnterFunc(Ref<Character> character) override;

 private:
  Ref<SceneObject> _popupPrefab;
  Ref<Parlex::Popup> _popup;  // none once it has closed
};

}  // namespace Game
