#pragma once

#include "base/core/data/data_value.h"
#include "base/core/state/state_machine.h"
#include "engine/physics/contact.h"
#include "game/character/character_component.h"
#include "game/character/character_events.h"
#include "game/character/item/item_events.h"
#include "game/speed_course/stations/treadmill_sound.h"
#include "game/speed_course/trails/worn_trail.h"

namespace Game {

class Character_Skin;
class ZTL_Step_Stand;
class ZTL_Treadmill;

enum class ZTL_Character_Type { Npc = 0, Player = 1, Boss = 2 };
ENUM_NAMES(ZTL_Character_Type, Npc, Player, Boss)
enum class ZTL_Character_State { Moving = 0, AutoTraining = 1 };

// A racer. Running over the keys or training on a treadmill earns speed points; they raise its
// level, and the level makes it faster. The player's numbers are the saved ones.
class ZTL_Character : public Character_Component, public IContactReceiver {
 public:
  // What the player's equipped boosts add: 0.25 for a quarter more. Set by Data_Shop.
  static inline double (*WornBoosts)() = [] { return 0.0; };

  template <class T>
  using Value = Parlex::DataValue<T>;

  static Ref<ZTL_Character> Players();  // the player's racer, or none
  // Adds to the player's saved numbers, wherever the player is.
  static void GrantSpeed(double amount);

  ZTL_Character_Type Type() const { return _type; }
  void SetType(ZTL_Character_Type type) { _type = type; }
  void SetHarmless(bool on) { _isHarmless = on; }  // a boss whose touch does not kill for now
  ZTL_Character_State CurrentState() const;
  Value<int>& Level() const { return *_level; }
  double PointToNextLevel() const;
  bool IsPreventLevelUp() const { return _isPreventLevelUp; }
  void SetPreventLevelUp(bool on) { _isPreventLevelUp = on; }

  // ---- What multiplies its gains
  const Shared<ZTL_Step_Bonus_Asset>& StepBonus() const { return _stepBonus; }
  void SetStepBonus(const Shared<ZTL_Step_Bonus_Asset>& bonus);
  float TrailMultiplier() const { return _trailAsset ? _trailAsset->Multiplier() : 1; }
  int RebirthMultiplier() const;
  int AdsMultiplierValue() const;
  bool IsAdsMultiplierEnabled() const { return _isAdsMultiplierEnabled; }
  void SetAdsMultiplierEnabled(bool on);

  // ---- Treadmills
  void EnterTreadmill(const Ref<ZTL_Treadmill>& treadmill);
  void ExitTreadmill(const Ref<ZTL_Treadmill>& treadmill);
  const Ref<ZTL_Treadmill>& Treadmill() const { return _treadmill; }
  bool IsInTreadmill(const Ref<ZTL_Treadmill>& treadmill) const { return _treadmill == treadmill; }

  void SetNoWeapon();
  void SetWeaponEnabled();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDestroy() override;
  void OnCollisionEnter(const Contact& contact) override;

 private:
  void StartPlayer();
  void StartOther();
  bool Earns();
  void Gain();
  void ShowPendingGain(float delta);
  void RecalculateMultiplier();
  void ApplyActualSpeed();
  void TrySpawnLevelUpFx();
  void LoadTrail(const Shared<ZTL_Trail_Asset>& trail);
  void LoadRandomTrail();
  void SwitchState(ZTL_Character_State state);
  void LeaveTreadmillIfWanted();
  void IgnoreHeldKeys();

  void OnLevelChanged(const int&);
  void OnLevelPointChanged(const double&);
  void OnRebirthChanged(const int&) { RecalculateMultiplier(); }
  void OnWorldChanged(const int&) { ApplyActualSpeed(); }
  void OnCupsChanged(const double&);
  void OnStandEquipped(const Ref<ZTL_Step_Stand>&);
  void OnTrailEquip(const Event_Character_Trail_Equip* event);
  void OnCheckpoint(const Event_Checkpoint_Enter* event);
  void OnDead();
  void OnRevive();
  void OnMovedAway() { _trail.Clear(); }

  ZTL_Character_Type _type = ZTL_Character_Type::Npc;
  bool _isHarmless = false;
  Ref<Trail_Provider> _trailSlotProvider;

  // Everybody but the player uses these; the player's pointers lead to the saved values.
  Value<int> _ownLevel{1}, _ownRebirthLevel{0};
  Value<double> _ownLevelPoint{0}, _ownSpeedLogic{0};
  Value<int>*_level = &_ownLevel, *_rebirthLevel = &_ownRebirthLevel;
  Value<double>*_levelPoint = &_ownLevelPoint, *_speedLogic = &_ownSpeedLogic;
  bool _isPreventLevelUp = false;

  double _speedLogicMultiplier = 1;
  Shared<ZTL_Step_Bonus_Asset> _stepBonus;
  bool _isAdsMultiplierEnabled = false;
  float _moveTimer = 0;
  double _pendingSpeedText = 0;  // gains not shown yet
  float _textSpawnTimer = 0;

  Shared<ZTL_Trail_Asset> _trailAsset;
  WornTrail _trail;

  std::unique_ptr<Parlex::StateMachine<ZTL_Character_State>> _stateMachine;
  Ref<ZTL_Treadmill> _treadmill;
  float _treadmillPointMultiplier = 1;
  TreadmillSound _treadmillSound;

  double _lastLevelUpFxTime = -999;
  float _lastAppliedAnimatorSpeed = -1;
  TweenHandle _respawn;
};

}  // namespace Game
