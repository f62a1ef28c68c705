#pragma once

#include "engine/core/task.h"
#include "engine/text/text.h"
#include "game/paint/paint_events.h"
#include "game/paint/upgrade/upgrade_entry.h"

class ScrollView;

namespace Game {

// Marks a place that the tutorial leads to. The first of each number counts.
class PKB_Tutorial_Phase : public Component {
 public:
  enum class Location { Keyboard = 1, PaintShop, WorkerShop, ExpandLand, Upgrade, InkRefill };
  static Ref<Transform> Get(Location location);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  Location _phase = Location::Keyboard;
  Ref<Transform> _entry;  // its own place when none is authored
};
ENUM_NAMES_IN_CLASS(PKB_Tutorial_Phase::Location, Keyboard, PaintShop, WorkerShop, ExpandLand,
                    Upgrade, InkRefill)

// Leads through the first visit to the painting game: an arrow to the next place, a line of text,
// and a hand that points at the button to press. Until it is done money comes in faster. A player
// without enough money is led to the keys, one without ink to the tank.
class PKB_Tutorial : public Component {
 public:
  enum class Step {
    PaintFirst = 1,
    RefillInk,
    BuyPaint,
    PaintMore,
    BuyWorker,
    PaintMost,
    BuyLand,
    BuyUpgrade,
    End
  };

  static float MoneyBoostMultiplier();
  static bool AreExpandLandsSuppressed();  // no new land before its turn

  // ---- Called by the shops; each has an effect only in its own step
  static void NotifyPaintShopItemShown(const Ref<UI_Button>& button, const Ref<ScrollView>& list);
  static void NotifyPaintBought();
  static void NotifyWorkerShopOpened(const Ref<UI_Button>& button);
  static void NotifyUpgradeItemShown(PKB_Upgrade_Item_Type type, const Ref<UI_Button>& button);
  static void NotifyUpgradeBought(PKB_Upgrade_Item_Type type);
  static void NotifyExpandBought();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  static Ref<PKB_Tutorial> RunningAt(Step step);  // none in any other step
  static Step Current();
  double MoneyGoal() const;  // what the step asks for or its purchase costs; 0: neither
  bool IsAboutMoney() const;
  PKB_Tutorial_Phase::Location Destination() const;

  Task<> Begin();
  bool IsDone() const;
  void EnterStep();
  void NextStep();
  void Complete();
  void OnMoneyChanged(const double&);
  void OnWorkerBuy(const Event_PKB_Worker_Buy*) { Bought(Step::BuyWorker); }
  static void Bought(Step step);
  void WatchInk();
  void ShowText();
  void ShowArrow();
  Task<> PointAt(Ref<UI_Button> button, Ref<ScrollView> list = {});
  void OnPointerEnded();

  float _moneyBoostMultiplier = 3;
  double _step1Money = 300, _step3Money = 500, _step5Money = 1000;
  float _reachThreshold = 2.25f;  // metres
  Vec3 _arrowStartOffset{0, 0.75f, 0}, _arrowEndOffset{0, 0.75f, 0};

  PKB_Tutorial_Phase::Location _shown = PKB_Tutorial_Phase::Location::Keyboard;
  bool _needsInk = false;  // from an empty can to a full one
  bool _hasShownInk = false;
};

// The line that says what to do.
class PKB_Tutorial_Text : public Component {
 public:
  static bool IsReady();
  static void Show(const std::string& text);
  static void Hide();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  Ref<SceneObject> _root;  // shown with it; its own object when none is authored
  Ref<::Text> _text;
};

}  // namespace Game
