// Plays the game like a person, for hours in minutes, and tells what a player feels: how long it
// takes to reach something new, what was earned, and what kills.
//   bench_play STYLE [HOURS] [SEED]
#include "game/economy/gacha/gacha_box_asset.h"
#include "game/economy/shop/data_shop.h"
#include "game/economy/shop/factory_shop.h"
#include "game/key_field/factory_keyboard.h"
#include "game/key_field/zoomtile_key_asset.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/field/field_expand.h"
#include "game/paint/field/paint_field.h"
#include "game/paint/ink/ink_can.h"
#include "game/paint/paint_events.h"
#include "game/paint/paint_upgrade.h"
#include "game/paint/rebirth_popup.h"
#include "game/paint/worker/worker_manager.h"
#include "game/presentation/ui/quest_focus_msg.h"
#include "game/shell/ads/more_cup.h"
#include "game/shell/loading/scene_loader_plus.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/hud/rebirth_popup.h"
#include "game/speed_course/stations/treadmill.h"
#include "game/speed_course/teleports/teleport_popup.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_spawner.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/course_run.h"
#include "game/testing/person.h"

namespace Game {
namespace {

struct Style {
  const char* name;
  bool paints, buys, watchesAds, opensBoxes;
  double share;  // of the time that is played, the rest is looked on
};
constexpr Style kStyles[] = {{"only_runs", false, false, false, false, 1},
                             {"no_ads", false, true, false, false, 1},
                             {"explores", false, true, false, true, 1},
                             {"every_ad", false, true, true, false, 1},
                             {"paints", true, true, false, false, 1},
                             {"paints_every_ad", true, true, true, false, 1},
                             {"paints_little", true, true, false, false, 0.3}};

// ---- The speed course

class Racer : public Person {
 public:
  Racer(Road& road, const Style& style, uint64_t seed)
      : Person(road, style.watchesAds), _style(style), _run(seed) {}

  void Play(double minutes) {
    Parlex::StaticBus<Event_ZTL_ReturnBackWithReward>::Subscribe(&_listener, &Listener::OnFinish);
    game.GoHome();
    game.GoToCourse();
    Enter();
    std::puts("minute world level rebirths     cups     gems cups/min deaths popups    ads");
    while (diary.Minute() < minutes)
      if (RunLap(minutes)) Decide();
    diary.Print();
  }

 private:
  static constexpr double kStuck = 12;  // seconds for less than two metres
  static constexpr double kMinutesOfTraining = 3, kMinutesBetweenTrainings = 15;

  struct Listener : Object {
    explicit Listener(Racer& owner) : racer(owner) {}
    void OnFinish(const Event_ZTL_ReturnBackWithReward* event) {
      racer._hasFinished |= event->character->IsPlayer();
    }
    Racer& racer;
  };

  void PrintRow() override {
    std::printf("%6.0f %5d %5d %8d %8s %8s %8s %6d %6d %6d\n", diary.Minute(), World(),
                Data_Zoomtile::Level().Value(), Data_Zoomtile::RebirthLevel().Value(),
                Short(Road::Cups()).c_str(), Short(Data_Currency::Gem().Value()).c_str(),
                Short(std::exchange(_earned, 0) / kMinutesPerRow).c_str(), diary.Counted("deaths"),
                diary.Counted("popups"), diary.Counted("ads"));
  }

  static int World() { return ZTL_Static::WorldID().Value(); }

  void Enter() {
    _run.Plan();
    Road::Runner()->EventDead().Add(Road::Runner().Get(), [this] {
      const Vec3 place = Road::RunnersPlace();
      diary.Count("deaths");
      diary.Count("deaths in world " + std::to_string(World()) + " near z " +
                  std::to_string(static_cast<int>(place.z / 20) * 20) +
                  (place.y < -3 ? ", fell" : ""));
    });
  }

  // True at the finish.
  bool RunLap(double minutes) {
    const double cups = Road::Cups();
    Vec3 before = Road::RunnersPlace();
    double sinceLook = 0;
    _hasFinished = false;
    while (!_hasFinished && diary.Minute() < minutes) {
      if (Answer()) {
        sinceLook = 0;
        continue;
      }
      if (Road::Runner()->IsDead()) {
        Frame();
        continue;
      }
      _run.Step();
      Frame();
      sinceLook += kFrame;
      if (sinceLook < kStuck) continue;
      sinceLook = 0;
      const Vec3 place = Road::RunnersPlace();
      if (glm::distance(place, std::exchange(before, place)) < 2) ComeFree(place);
    }
    _earned += std::max(0.0, Road::Cups() - cups);
    return _hasFinished;
  }
  void ComeFree(const Vec3& place) {
    std::printf("stuck in world %d at %.1f %.1f %.1f\n", World(), place.x, place.y, place.z);
    diary.Count("stuck");
    ZTL_Spawner::Respawn(Road::Runner());
  }

  // ---- Between two laps

  void Decide() {
    if (Data_Zoomtile::TutorialPhase().Value() == 2) ReturnToAStage();
    if (Data_Zoomtile::TutorialPhase().Value() == 5) Zoom();
    if (!Data_Zoomtile::IsTutorialCompleted().Value()) return;
    const Shared<ZTL_World_Asset> newest =
        Factory_Zoomtile::GetWorld(Factory_Zoomtile::GetHighestUnlockedWorldID());
    if (newest->WorldID() != World()) {
      Road::Steer({}, false);
      newest->Switch();
      game.Reaches([&] { return game.IsIn(newest->SceneName()) && !LoadingScreen::IsBusy(); });
      diary.New("world " + std::to_string(newest->WorldID()));
      Enter();
    }
    if (auto tile = ZTL_Static::GetBestStepBonus())
      diary.New("step tile " + tile->BonusValuePerStepStr());
    if (!_style.buys) return;
    if (!ZTL_Rebirth_Popup::IsMaxRebirth() &&
        Data_Zoomtile::Level().Value() >= ZTL_Rebirth_Popup::LevelToBeAllowedRebirth()) {
      PressIn("course/rebirth.template.json", "Board/Rebirth");
      diary.New("rebirth " + std::to_string(Data_Zoomtile::RebirthLevel().Value()));
    }
    const double cups = Road::Cups();
    BuyTrail();
    BuyKeySounds();
    BuyBoosts();
    if (Road::Cups() < cups) Wait(6);  // the way to the shops
    if (_style.opensBoxes) OpenBoxes();
    if (watchesAds) TakeSpeedBoost();
    if (diary.Minute() >= _nextTraining) Train();
  }

  // As the tutorial asks: through the gate, by its hand, and past what it says.
  void ReturnToAStage() {
    Road::Steer({}, false);
    Wait(12);  // the way to the gate
    const Transform& gate = game.Find("Stage gate")->GetTransform();
    Road::Runner()->SetPositionAndRotation(gate.Position() - Vec3(6, 0, 0), {1, 0, 0, 0});
    while (!ZTL_Teleport_Popup::HasInstance()) {
      Road::Steer({1, 0, 0}, false);
      Frame();
    }
    Road::Steer({}, false);
    Wait(1.5);
    Click(Scenes::FindFirst<ZTL_Teleport_Popup_Item>()->EntrophyButtonRect()->Owner());
    while (Data_Zoomtile::TutorialPhase().Value() < 4) {
      if (Quest_Focus_Msg::IsFocusing()) InputScript::Click({100, 100});
      Wait(1);
    }
  }

  // With two fingers.
  void Zoom() {
    Road::Steer({}, false);
    Wait(1);
    InputScript::TouchDown(1, {400, 300});
    InputScript::TouchDown(2, {900, 300});
    for (int step = 0; step <= 10; ++step) {
      Frame();
      InputScript::TouchMove(1, {400 + step * 10, 300});
      InputScript::TouchMove(2, {900 - step * 10, 300});
    }
    InputScript::TouchUp(1);
    InputScript::TouchUp(2);
    Wait(1);
  }

  static bool Pays(double price) {
    return Road::Cups() >= price && Factory_Currency::TryPayCups(price);
  }

  void BuyTrail() {
    const Shared<ZTL_Trail_Asset> worn = Factory_Zoomtile::GetEquippedTrail();
    Shared<ZTL_Trail_Asset> best = worn;
    for (const auto& trail : Factory_Zoomtile::GetUnlockedTrails())
      if (!trail->IsDailyLoginOnly() && trail->EntrophyPrice() <= Road::Cups() &&
          (!best || trail->Multiplier() > best->Multiplier()))
        best = trail;
    if (best == worn || !Pays(best->EntrophyPrice())) return;
    best->Unlock();
    diary.New("trail " + best->TrailName());
  }

  void BuyKeySounds() {
    for (const auto& key : Factory_Keyboard::Keys())
      if (!key->IsUnlocked() && !key->IsDailyLoginOnly() && key->Price() < Road::Cups() / 10 &&
          Pays(key->Price())) {
        key->Unlock();
        diary.New("key sound " + key->KeyName());
      }
  }

  void BuyBoosts() {
    Data_Shop::EnsureBoostRestocked(false);
    for (const Shop_Boost_Slot_Data& slot : std::vector(Data_Shop::BoostSlots())) {
      const auto boost = Factory_Shop::GetBoost(slot.BoostID());
      if (!boost || boost->UnlockPrice() > Road::Cups() / 4 ||
          Data_Shop::GetRemainingStock(*boost) <= 0 ||
          !Data_Shop::TryPurchaseBoost(slot.SlotIndex()))
        continue;
      Pays(boost->UnlockPrice());
      diary.New("boost " + slot.BoostID());
    }
    Data_Shop::EquipBestBoost();
  }

  void OpenBoxes() {
    for (const char* name : {"gacha/royal_box", "gacha/lucky_box"}) {
      const auto box = Resources::Load<Gacha_Box_Asset>(name);
      Parlex::DataValue<double>& gems = Data_Currency::Gem();
      if (gems.Value() < box->Price()) continue;
      gems.SetValue(gems.Value() - box->Price());
      const Shared<Item_Asset> won = box->RollItem();
      if (!won || won->IsPermanentUnlocked()) continue;
      won->Unlock();
      diary.New("weapon " + won->Name());
    }
  }

  void TakeSpeedBoost() {
    if (ZTL_Static::AdsSpeedBoostEndUnix().Value() > Clock::UtcSeconds()) return;
    for (const Ref<UI_Button>& button : Scenes::FindAll<UI_Button>())
      if (button->Owner().Name() == "Boost") Click(button->Owner());
    while (Answer())
      ;
  }

  // On the best treadmill that can be paid, also when that was one of a timed event and has gone.
  void Train() {
    const double end = diary.Minute() + kMinutesOfTraining;
    _nextTraining = end + kMinutesBetweenTrainings;
    while (diary.Minute() < end) {
      if (Answer()) continue;
      if (ZTL_Character::Players()->CurrentState() != ZTL_Character_State::AutoTraining)
        StepOnTreadmill();
      Frame();
    }
    ZTL_Spawner::Respawn(Road::Runner());
  }
  void StepOnTreadmill() {
    Ref<ZTL_Treadmill> best;
    for (const Ref<ZTL_Treadmill>& treadmill : Scenes::FindAll<ZTL_Treadmill>())
      if (treadmill->UnlockType() != ZTL_Treadmill_Unlock_Type::Reward &&
          treadmill->IsAnySlotAvailable() &&
          (treadmill->IsUnlocked() || treadmill->CupPrice() <= Road::Cups()) &&
          (!best || treadmill->SpeedMultiplierValue() > best->SpeedMultiplierValue()))
        best = treadmill;
    Road::Steer({}, false);
    Road::Runner()->SetPositionAndRotation(best->GetTransform().Position() + Vec3(0, 0.4f, 0),
                                           {1, 0, 0, 0});
    Wait(0.5);
    game.Get<Button>("Treadmill button/Button")->clicked.Raise();
    diary.New("treadmill " + std::to_string(best->SpeedMultiplierValue()) + "x");
  }

  const Style& _style;
  CourseRun _run;
  Listener _listener{*this};
  bool _hasFinished = false;
  double _earned = 0;  // cups since the last row
  double _nextTraining = kMinutesBetweenTrainings;
};

// ---- The painting game

class Painter : public Person {
 public:
  Painter(Road& road, const Style& style) : Person(road, style.watchesAds), _style(style) {}

  void Play(double minutes) {
    game.GoHome();
    Data::IsTutorialCompleted().SetValue(true);
    InputScript::Click({195, 230});
    game.Reaches([&] { return game.IsIn("Paint") && !SceneLoaderPlus::IsBusy(); });
    Wait(1);
    std::puts("minute rebirths workers     money money/min popups    ads");
    while (diary.Minute() < minutes) {
      if (Answer()) continue;
      if (std::fmod(diary.Minute(), 1) < _style.share)
        Paint();
      else
        Road::Steer({}, false);
      const double before = Money();
      Frame();
      _earned += std::max(0.0, Money() - before);
      if (diary.Minute() < _nextLook) continue;
      _nextLook = diary.Minute() + kMinutesBetweenLooks;
      Buy();
    }
    diary.Print();
  }

 private:
  using Data = Data_PaintKeyboard;
  using Factory = Factory_PaintKeyboard;
  static constexpr double kMinutesBetweenLooks = 0.3;
  static constexpr float kRow = 2.5f;  // metres, as wide as the roller

  static double Money() { return PKB_Upgrade::Money().Value(); }

  void PrintRow() override {
    std::printf("%6.0f %8d %7d %9s %9s %6d %6d\n", diary.Minute(), Data::RebirthLevel().Value(),
                PKB_Worker_Shop::Owned(), Short(Money()).c_str(),
                Short(std::exchange(_earned, 0) / kMinutesPerRow).c_str(), diary.Counted("popups"),
                diary.Counted("ads"));
  }

  // Up and down the first field, and to the tank when the can is empty.
  void Paint() {
    const Vec3 place = Road::RunnersPlace();
    if (!Road::Runner()->Get<PKB_Ink_Can>()->HasInk()) {
      Road::Steer({}, false);
      Road::Runner()->SetPositionAndRotation(
          game.Find("Tank")->GetTransform().Position() + Vec3(0, 0, -1.8f), {1, 0, 0, 0});
      Wait(4);  // with the way there and back
      Road::Runner()->SetPositionAndRotation(place, {1, 0, 0, 0});
      return;
    }
    const Bounds field = *PKB_Field::GetUnlockedFields().front()->KeyboardBounds();
    const Vec3 low = field.center - field.extents, high = field.center + field.extents;
    if (_goal == Vec3(0)) _goal = {low.x + kRow / 2, 0, high.z};
    Vec3 way = _goal - place;
    way.y = 0;
    if (glm::length(way) < 0.8f) {
      const bool isAtEnd = _goal.x + kRow > high.x;
      if (std::exchange(_isRowDone, !_isRowDone))
        _goal.z = _goal.z > field.center.z ? low.z : high.z;
      else
        _goal.x = isAtEnd ? low.x + kRow / 2 : _goal.x + kRow;
      return;
    }
    Road::Steer(glm::normalize(way), false);
  }

  void Buy() {
    if (Money() >= PKB_Rebirth_Popup::Requirement()) {
      PressIn("paint/rebirth.template.json", "Board/Rebirth");
      return diary.New("rebirth " + std::to_string(Data::RebirthLevel().Value()));
    }
    if (watchesAds && !PKB_Upgrade::IsMoneyX2Active()) {
      diary.Count("ads");
      Wait(6);
      PKB_Upgrade::ActivateMoneyX2();
    }
    for (const auto& ink : Factory::Inks()) {
      if (ink->IsUnlocked() || !IsWorth(ink->UnlockPrice())) continue;
      ink->Unlock();
      ink->Equip();
      diary.New("ink " + ink->DisplayName());
    }
    for (const Ref<PKB_Field_Expand>& land : Scenes::FindAll<PKB_Field_Expand>())
      if (land->TargetField() && !land->TargetField()->IsUnlocked() && IsWorth(land->Price())) {
        const std::string name = land->TargetField()->UUID();
        land->TryBuy();
        diary.New("land " + name);
      }
    while (!PKB_Worker_Shop::IsFull() && IsWorth(Factory::WorkerPrice(PKB_Worker_Shop::Owned())) &&
           PKB_Upgrade::TrySpend(Factory::WorkerPrice(PKB_Worker_Shop::Owned()))) {
      Data::WorkerPurchaseCount().SetValue(PKB_Worker_Shop::Owned() + 1);
      Parlex::StaticBus<Event_PKB_Worker_Buy>::Post({});
      diary.New("worker " + std::to_string(PKB_Worker_Shop::Owned()));
    }
    while (IsCheap(Factory::WorkerSpeedUpgradePrice(Data::WorkerSpeedLevel().Value())) &&
           PKB_Upgrade::TryUpgradeWorkerSpeed())
      diary.Count("upgrades");
    while (IsCheap(Factory::WalkSpeedUpgradePrice(Data::WalkSpeedLevel().Value())) &&
           PKB_Upgrade::TryUpgradeWalkSpeed())
      diary.Count("upgrades");
    while (IsCheap(Factory::PaintTankUpgradePrice(Data::CanLevel().Value())) &&
           PKB_Upgrade::TryUpgradePaintTank())
      diary.Count("upgrades");
    while (IsCheap(Factory::RollSizeUpgradePrice(Data::RollSizeLevel().Value())) &&
           PKB_Upgrade::TryUpgradeRollerSize())
      diary.Count("upgrades");
  }
  // Upgrades are small change, and who can nearly be reborn saves for it.
  static bool IsWorth(double price) {
    return price <= Money() && price < PKB_Rebirth_Popup::Requirement() / 2;
  }
  static bool IsCheap(double price) { return price <= Money() / 10; }

  const Style& _style;
  Vec3 _goal{0, 0, 0};
  bool _isRowDone = false;
  double _earned = 0;  // money since the last row
  double _nextLook = kMinutesBetweenLooks;
};

int Main(int count, char** words) {
  const std::string wanted = count > 1 ? words[1] : "explores";
  const double minutes = 60 * (count > 2 ? std::atof(words[2]) : 0.5);
  const uint64_t seed = count > 3 ? std::strtoull(words[3], nullptr, 10) : 1;
  const Style* style = std::ranges::find(kStyles, wanted, &Style::name);
  if (style == std::end(kStyles) || minutes <= 0) {
    std::fputs("bench_play STYLE [HOURS] [SEED], where STYLE is one of", stderr);
    for (const Style& known : kStyles) std::fprintf(stderr, " %s", known.name);
    std::fputs("\n", stderr);
    return 2;
  }
  Road game({}, false, seed);
  if (style->paints)
    Painter(game, *style).Play(minutes);
  else
    Racer(game, *style, seed).Play(minutes);
  return 0;
}

}  // namespace
}  // namespace Game

int main(int count, char** words) { return Game::Main(count, words); }
