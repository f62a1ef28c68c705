/*
 * Simulates a person at the painting game and prints how money, rebirths and purchases develop.
 * Play sets the game up and then repeats one pass: answer what is in the way, paint or rest, run a
 * frame, add up the gain and, at intervals, shop. Paint keeps its goal and its phase between
 * calls, so each call only steers one frame further along the rows. Buy goes from rebirth to small
 * upgrades, and the order decides what gets the money first.
 */
#pragma once

#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/field/field_expand.h"
#include "game/paint/field/paint_field.h"
#include "game/paint/ink/ink_can.h"
#include "game/paint/paint_events.h"
#include "game/paint/paint_upgrade.h"
#include "game/paint/rebirth_popup.h"
#include "game/paint/worker/worker_manager.h"
#include "game/shell/loading/scene_loader_plus.h"
#include "game/testing/person.h"

namespace Game {

// Plays the painting game: row by row, with a look into the shops now and then.
class Painter : public Person {
 public:
  using Person::Person;

  void Play(double minutes) {
    game.GoHome();
    Data::IsTutorialCompleted().SetValue(true);
    game.Pick(Minigame_Type::PaintKeyboard);
    game.Reaches([&] { return game.IsIn("Paint") && !SceneLoaderPlus::IsBusy(); });
    Wait(1);
    PullTheLever();
    std::puts("minute rebirths workers     money money/min popups    ads");
    while (diary.Minute() < minutes) {
      if (Answer()) continue;
      const double before = Money();
      // The share is a part of each minute: at 0.75 the player paints for 45 seconds and stands
      // still for 15.
      if (std::fmod(diary.Minute(), 1) < style.share)
        Paint();
      else
        Road::Steer({}, false);
      Frame();
      // Covers painting and the frame only, as the money is read after Answer and before Buy. A
      // net loss counts as zero.
      _earned += std::max(0.0, Money() - before);
      if (diary.Minute() < _nextLook) continue;
      // Counted from now, so a long wait doesn't bring several looks in a row.
      _nextLook = diary.Minute() + kMinutesBetweenLooks;
      Buy();
    }
    diary.Print();
  }

 private:
  using Data = Data_PaintKeyboard;
  using Factory = Factory_PaintKeyboard;
  static constexpr double kMinutesBetweenLooks = 0.3, kPatience = 2.5;  // minutes
  static constexpr double kMinutesBetweenSkips = 10;

  static double Money() { return PKB_Upgrade::Money().Value(); }

  void PrintRow() override {
    // Printing also empties _earned, so each call starts a new count. The widths match the heading
    // in Play.
    std::printf("%6.0f %8d %7d %9s %9s %6d %6d\n", diary.Minute(), Data::RebirthLevel().Value(),
                PKB_Worker_Shop::Owned(), Short(Money()).c_str(),
                Short(std::exchange(_earned, 0) / kMinutesPerRow).c_str(), diary.Counted("popups"),
                diary.Counted("ads"));
  }

  // The lever goes on by itself, and the keycaps that it rolls pay on the keys.
  void PullTheLever() {
    Road::Runner()->Teleport(game.Find("Stations/Lever")->GetTransform().Position(), {1, 0, 0, 0});
    Wait(0.5);
    Click(*game.Find("Lever buttons/Buttons/Roll"));
    Road::Runner()->Teleport({0, 0.3f, -9}, {1, 0, 0, 0});
  }

  // Paints up and down the first field, and goes to the tank when the can is empty.
  void Paint() {
    // Remembered for the return from the tank, so the row goes on where it broke off and _goal
    // stays valid.
    const Vec3 place = Road::RunnersPlace();
    if (!Road::Runner()->Get<PKB_Ink_Can>()->HasInk()) {
      Road::Steer({}, false);
      Road::Runner()->Teleport(game.Find("Tank")->GetTransform().Position() + Vec3(0, 0, -1.8f),
                               {1, 0, 0, 0});
      Wait(4);  // with the way there and back
      Road::Runner()->Teleport(place, {1, 0, 0, 0});
      return;
    }
    const Bounds field = *PKB_Field::GetUnlockedFields().front()->KeyboardBounds();
    const Vec3 low = field.center - field.extents, high = field.center + field.extents;
    constexpr float kRoller = 2.5f;  // metres at the first size
    // At scale 2 a row is 5 metres wide, but never wider than the field, which keeps the first
    // row's middle inside it.
    const float row =
        std::min(kRoller * Factory::RollSizeScale(Data::RollSizeLevel().Value()), high.x - low.x);
    if (_goal == Vec3(0)) _goal = {low.x + row / 2, 0, high.z};
    Vec3 way = _goal - place;
    way.y = 0;
    if (glm::length(way) < 0.8f) {
      // Arrivals alternate between a step sideways and a run along z. From x -5.75 with rows of
      // 2.5, the first arrival at the far edge leads to -3.25, the next one to the near edge. When
      // another row would pass the field's side, x returns to the first row.
      const bool isAtEnd = _goal.x + row > high.x;
      if (std::exchange(_isRowDone, !_isRowDone))
        _goal.z = _goal.z > field.center.z ? low.z : high.z;
      else
        _goal.x = isAtEnd ? low.x + row / 2 : _goal.x + row;
      return;
    }
    Road::Steer(glm::normalize(way), false);
  }

  // ---- What money buys

  void Buy() {
    if (Money() >= PKB_Rebirth_Popup::Requirement()) {
      PressIn("paint/rebirth.template.json", "Board/Rebirth");
      // The rest of the shopping waits for the next look. The level is read after the press.
      return Own("rebirth " + std::to_string(Data::RebirthLevel().Value()));
    }
    if (style.watchesAds && diary.Minute() >= _nextSkip) {
      PressIn("paint/rebirth.template.json", "Board/Skip");
      // Set whether or not the press had an effect, so tries stay at least ten minutes apart.
      _nextSkip = diary.Minute() + kMinutesBetweenSkips;
      diary.New("rebirth " + std::to_string(Data::RebirthLevel().Value()));
    }
    if (style.watchesAds && !PKB_Upgrade::IsMoneyX2Active()) {
      diary.Count("ads");
      Wait(6);
      PKB_Upgrade::ActivateMoneyX2();
      PKB_Upgrade::TryUpgradeRollLuckByAd({});
      Wait(0.1);
      SeeAd();
    }
    for (const auto& ink : Factory::Inks()) {
      if (ink->IsUnlocked() || !IsWorth(ink->UnlockPrice())) continue;
      ink->Unlock();
      // With several inks in one look, the last one in the list stays equipped.
      ink->Equip();
      Own("ink " + ink->DisplayName());
    }
    for (const Ref<PKB_Field_Expand>& land : Scenes::FindAll<PKB_Field_Expand>())
      if (land->TargetField() && !land->TargetField()->IsUnlocked() && IsWorth(land->Price())) {
        const std::string name = land->TargetField()->UUID();
        land->TryBuy();
        Own("land " + name);
      }
    // TrySpend comes last because it takes the money; room and worth are settled before. With 2
    // owned, the price is WorkerPrice(2) and the count becomes 3, before the event goes out.
    while (!PKB_Worker_Shop::IsFull() && IsWorth(Factory::WorkerPrice(PKB_Worker_Shop::Owned())) &&
           PKB_Upgrade::TrySpend(Factory::WorkerPrice(PKB_Worker_Shop::Owned()))) {
      Data::WorkerPurchaseCount().SetValue(PKB_Worker_Shop::Owned() + 1);
      Parlex::StaticBus<Event_PKB_Worker_Buy>::Post({});
      Own("worker " + std::to_string(PKB_Worker_Shop::Owned()));
    }
    Upgrade(Data::WorkerSpeedLevel(), Factory::WorkerSpeedUpgradePrice,
            PKB_Upgrade::TryUpgradeWorkerSpeed);
    Upgrade(Data::WalkSpeedLevel(), Factory::WalkSpeedUpgradePrice,
            PKB_Upgrade::TryUpgradeWalkSpeed);
    Upgrade(Data::CanLevel(), Factory::PaintTankUpgradePrice, PKB_Upgrade::TryUpgradePaintTank);
    Upgrade(Data::RollSizeLevel(), Factory::RollSizeUpgradePrice,
            PKB_Upgrade::TryUpgradeRollerSize);
    Upgrade(Data::RollSpeedLevel(), Factory::RollSpeedUpgradePrice,
            PKB_Upgrade::TryUpgradeRollSpeed);
  }
  void Own(const std::string& what) {
    diary.Bought();
    diary.New(what);
  }
  // Close to the next rebirth, money is saved for that.
  static bool IsWorth(double price) {
    // If a rebirth needs 1000, something for 450 may be bought, but not for 500, even with 900 at
    // hand.
    return price <= Money() && price < PKB_Rebirth_Popup::Requirement() / 2;
  }
  // Upgrades are bought when they are small change, or when nothing was bought for long.
  void Upgrade(Parlex::DataValue<int>& level, double (*price)(int), bool (*buy)()) {
    // With 1000 in hand the limit is 100, or the full 1000 once patience has run out. Level and
    // money are read anew each round, and a refused purchase ends the loop.
    while (price(level.Value()) <= Money() / (diary.MinutesOfSaving() < kPatience ? 10 : 1) &&
           buy())
      diary.Bought();
  }

  // Zero means that no goal is chosen yet.
  Vec3 _goal{0, 0, 0};
  // True while the player moves sideways to the next row.
  bool _isRowDone = false;
  double _earned = 0;  // money since the last row
  double _nextLook = kMinutesBetweenLooks;
  double _nextSkip = kMinutesBetweenSkips;
};

}  // namespace Game
