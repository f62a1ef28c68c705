#pragma once

#include "game/paint/paint_events.h"
#include "game/paint/upgrade/upgrade_entry.h"

namespace Game {

// Where workers are hired. It keeps as many as were bought, and some more for every rebirth.
class PKB_Worker_Manager : public PKB_Upgrade_Zone {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;

 private:
  using Workers = std::vector<Ref<SceneObject>>;

  void OnWorkerBuy(const Event_PKB_Worker_Buy*);
  void OnRebirth(const Event_PKB_Rebirth* event);
  void Spawn(Workers& workers, bool grows);
  void PlaceAtStart(Transform& worker, bool grows) const;

  Ref<Transform> _spawnPoint;                // its own place when none is authored
  float _spawnScaleDuration = 0.3f;          // seconds in which a new one grows to its size
  Workers _purchasedWorkers, _bonusWorkers;  // those lost by a rebirth are switched off and kept
};

// Sells workers.
class PKB_Worker_Shop : public Component {
 public:
  static int Owned();
  static int Limit();  // grows with each rebirth
  static bool IsFull() { return Owned() >= Limit(); }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;

 private:
  static bool TellWhenFull();
  static void Hire();
  void OnMoneyChanged(const double&) { UpdateButton(); }
  void OnWorkerBuy(const Event_PKB_Worker_Buy*) { ShowPrice(); }
  void OnBuy();
  void OnBuyByReward();
  void ShowPrice();
  void UpdateButton();

  Ref<UI_Button> _btnBuy;
  Ref<::Text> _txtPrice;
  Ref<UI_Button> _btnBuyByReward;  // may be none
};

class PKB_Worker_Count_Text : public Component {
 public:
  void Describe(Fields& fields) override { fields("_text", _text); }
  void OnCreate() override;
  void OnEnable() override { Refresh(); }

 private:
  void OnWorkerBuy(const Event_PKB_Worker_Buy*) { Refresh(); }
  void OnRebirth(const Event_PKB_Rebirth*) { Refresh(); }
  void Refresh();

  Ref<::Text> _text;
};

}  // namespace Game
