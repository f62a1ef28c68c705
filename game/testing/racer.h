/*
 * Plays the speed course for a number of game minutes by alternating laps with decisions. RunLap
 * steers until the finish event sets _hasFinished, or until time is up; after a finish, Decide
 * handles the tutorial, travels, spends cups and gems, and starts training or an event according
 * to the style. Enter has to follow each arrival in a world, because the route, the lap's reward
 * and the death counter are set up there. Results go to the diary and, every few minutes, to a
 * printed row.
 */
#pragma once

#include "game/character/skin/factory_character.h"
#include "game/economy/gacha/gacha_box_asset.h"
#include "game/economy/shop/data_shop.h"
#include "game/economy/shop/factory_shop.h"
#include "game/key_field/factory_keyboard.h"
#include "game/key_field/zoomtile_key_asset.h"
#include "game/presentation/ui/quest_focus_msg.h"
#include "game/shell/factory_currency.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/box_event/box.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/hud/rebirth_popup.h"
#include "game/speed_course/return_stage/entrophy_x2.h"
#include "game/speed_course/return_stage/return_stage.h"
#include "game/speed_course/stations/treadmill.h"
#include "game/speed_course/teleports/teleport_popup.h"
#include "game/speed_course/timed_event/mini_boss.h"
#include "game/speed_course/timed_event/trophy_drops.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_spawner.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/course_run.h"
#include "game/testing/person.h"

namespace Game {

// Plays the speed course: laps, and between them what the style likes.
class Racer : public Person {
 public:
  Racer(Road& road, const Style& likes, uint64_t seed) : Person(road, likes), _run(seed) {}

  void Play(double minutes) {
    // Subscribed before the first lap, since the finish event is what ends a lap.
    Parlex::StaticBus<Event_ZTL_ReturnBackWithReward>::Subscribe(&_listener, &Listener::OnFinish);
    game.GoHome();
    game.GoToCourse();
    Enter();
    std::puts("minute world level rebirths     cups     gems cups/min goods deaths popups    ads");
    // A lap cut short by the time limit returns false, so no decision follows it.
    while (diary.Minute() < minutes)
      if (RunLap(minutes)) Decide();
    diary.Print();
  }

 private:
  static constexpr double kStuck = 12;  // seconds for less than two metres
  static constexpr double kMinutesOfTraining = 3, kMinutesBetweenTrainings = 15;
  static constexpr double kMinutesBetweenBoxes = 5, kMinutesBetweenSkips = 10;

  struct Listener : Object {
    explicit Listener(Racer& owner) : racer(owner) {}
    void OnFinish(const Event_ZTL_ReturnBackWithReward* event) {
      // Finishes of other characters don't count. The |= keeps a finish that is already noted
      // until RunLap clears it.
      racer._hasFinished |= event->character->IsPlayer();
    }
    Racer& racer;
  };

  void PrintRow() override {
    // The widths match the heading that Play prints. Reading _earned also resets it: 500 cups
    // since the last row print as 100 a minute. A lap's cups are added when it ends, so they fall
    // wholly into the row after that.
    std::printf("%6.0f %5d %5d %8d %8s %8s %8s %5d %6d %6d %6d\n", diary.Minute(), World(),
                Data_Zoomtile::Level().Value(), Data_Zoomtile::RebirthLevel().Value(),
                Short(Road::Cups()).c_str(), Short(Data_Currency::Gem().Value()).c_str(),
                Short(std::exchange(_earned, 0) / kMinutesPerRow).c_str(), GoodsInReach(),
                diary.Counted("deaths"), diary.Counted("popups"), diary.Counted("ads"));
  }

  // How many things the player could buy with the cups.
  static int GoodsInReach() {
    // Each price is held against the full purse, not against what other goods would leave. With
    // 100 cups, three things at 60 count as three.
    const auto isInReach = [](const auto& one, double price) {
      return !one->IsUnlocked() && !one->IsDailyLoginOnly() && price <= Road::Cups();
    };
    int count = 0;
    for (const auto& trail : Factory_Zoomtile::GetUnlockedTrails())
      count += isInReach(trail, trail->EntrophyPrice());
    for (const auto& key : Factory_Keyboard::Keys()) count += isInReach(key, key->Price());
    return count;
  }

  static int World() { return ZTL_Static::Now().WorldID.Value(); }

  void Enter() {
    // Plans for the scene that is active now, so the loading must be over before this runs.
    _run.Plan();
    _lapPays = Scenes::FindFirst<ZTL_Return_Stage>()->RewardValue();
    CountDeaths("world " + std::to_string(World()));
  }
  void CountDeaths(const std::string& where) {
    // The handler hangs on the present runner, so a new scene needs a new call. The place is read
    // at the moment of death.
    Road::Runner()->EventDead().Add(Road::Runner().Get(), [this, where] {
      const Vec3 place = Road::RunnersPlace();
      diary.Count("deaths");
      // Groups places in steps of 20, rounded towards zero: z 47 is counted at 40, z -30 at -20.
      // Heights below -3 are counted apart as falls.
      diary.Count("deaths in " + where + " near z " +
                  std::to_string(static_cast<int>(place.z / 20) * 20) +
                  (place.y < -3 ? ", fell" : ""));
    });
  }

  // ---- A lap; true at the finish

  bool RunLap(double minutes) {
    const double cups = Road::Cups();
    // The box comes before the starting place is noted and the finish flag cleared, so its
    // teleport doesn't disturb the look for being stuck.
    if (style.seeksEvents && diary.Minute() >= _nextBox) OpenABox();
    Vec3 before = Road::RunnersPlace();
    double sinceLook = 0;
    _hasFinished = false;
    while (!_hasFinished && diary.Minute() < minutes) {
      if (Answer()) {
        // Time spent on popups and ads must not count as being stuck.
        sinceLook = 0;
        continue;
      }
      if (Road::Runner()->IsDead()) {
        Frame();
        continue;
      }
      _run.Step();
      // Cups that arrive in a frame without a finish are taken as a box's pay and measured in
      // laps: 300 cups where a lap pays 100 give 3. The finish frame is left out, as it brings the
      // lap's own reward.
      const double owned = Road::Cups();
      Frame();
      if (!_hasFinished && Road::Cups() > owned)
        diary.Most("laps that a box pays", (Road::Cups() - owned) / _lapPays);
      sinceLook += kFrame;
      if (sinceLook < kStuck) continue;
      sinceLook = 0;
      const Vec3 place = Road::RunnersPlace();
      // Compares with the place at the previous look, so what counts is the distance between the
      // two and not the way run: going in a circle is stuck as well.
      if (glm::distance(place, std::exchange(before, place)) < 2) ComeFree(place);
    }
    // A lap that ends with fewer cups than it began with adds nothing instead of lowering the
    // row's income.
    _earned += std::max(0.0, Road::Cups() - cups);
    return _hasFinished;
  }
  void ComeFree(const Vec3& place) {
    std::printf("stuck in world %d at %.1f %.1f %.1f\n", World(), place.x, place.y, place.z);
    diary.Count("stuck");
    // The lap goes on from the respawn; _hasFinished and the cups noted at its start stay as they
    // are.
    ZTL_Spawner::Respawn(Road::Runner());
  }

  // ---- Between two laps

  void Decide() {
    // The phase is read anew for each check, so both steps can happen in one call if the first
    // leads to phase 5.
    if (Data_Zoomtile::TutorialPhase().Value() == 2) ReturnToAStage();
    if (Data_Zoomtile::TutorialPhase().Value() == 5) Zoom();
    if (!Data_Zoomtile::IsTutorialCompleted().Value()) return;
    // Travels before shopping, so that the step tile, the spare cups and the pads below are those
    // of the newest world.
    GoToTheNewestWorld();
    if (auto tile = ZTL_Static::GetBestStepBonus())
      diary.New("step tile " + tile->BonusValuePerStepStr());
    // A style that doesn't buy stops here, which also leaves out ads between laps, training and
    // the gate's event.
    if (!style.buys) return;
    BeReborn();
    // Noted after the rebirth, so that only the four purchases below decide whether the walk to
    // the shops is due.
    const double cups = Road::Cups();
    // The trail gets the first claim on the cups; what follows limits itself to a share of the
    // rest.
    BuyTrail();
    BuyKeySounds();
    BuyBoosts();
    BuySkins();
    if (Road::Cups() < cups) Wait(6);  // the way to the shops
    OpenGemBoxes();
    if (style.watchesAds) {
      TakeSpeedBoost();
      DoubleTheCups();
    }
    if (diary.Minute() >= _nextTraining) Train();
    if (style.seeksEvents && ZTL_Static::Now().ActiveMinigameEvent.Value()) PlayTheEvent();
  }

  void GoToTheNewestWorld() {
    const Shared<ZTL_World_Asset> newest =
        Factory_Zoomtile::GetWorld(Factory_Zoomtile::GetHighestUnlockedWorldID());
    if (newest->WorldID() == World()) return;
    Road::Steer({}, false);
    newest->Switch();
    // The scene's name alone is not enough: the loading screen must be gone too before Enter looks
    // for things in the scene.
    game.Reaches([&] { return game.IsIn(newest->SceneName()) && !LoadingScreen::IsBusy(); });
    diary.New("world " + std::to_string(newest->WorldID()));
    Enter();
  }

  void BeReborn() {
    if (ZTL_Rebirth_Popup::IsMaxRebirth()) return;
    // PressIn doesn't tell whether the press worked, so the level before and after shows it.
    const int rebirths = Data_Zoomtile::RebirthLevel().Value();
    if (Data_Zoomtile::Level().Value() >= ZTL_Rebirth_Popup::LevelToBeAllowedRebirth())
      PressIn("course/rebirth.template.json", "Board/Rebirth");
    else if (style.watchesAds && diary.Minute() >= _nextSkip)
      PressIn("course/rebirth.template.json", "Board/Skip");
    if (Data_Zoomtile::RebirthLevel().Value() == rebirths) return;
    // Any rebirth, earned or skipped to, puts off the next skip by ten minutes. A press without
    // effect doesn't, so it is tried again after the next lap.
    _nextSkip = diary.Minute() + kMinutesBetweenSkips;
    diary.New("rebirth " + std::to_string(rebirths + 1));
  }

  // Does what the tutorial asks: goes through the gate, presses where the hand points, and closes
  // the messages.
  void ReturnToAStage() {
    Road::Steer({}, false);
    Wait(12);  // the way to the gate
    const Transform& gate = game.Find("Stage gate")->GetTransform();
    // Starts six units short of the gate and walks in along x until the teleport popup exists.
    // Steer is repeated for each frame because the keys depend on where the camera looks.
    Road::Runner()->Teleport(gate.Position() - Vec3(6, 0, 0), {1, 0, 0, 0});
    while (!ZTL_Teleport_Popup::HasInstance()) {
      Road::Steer({1, 0, 0}, false);
      Frame();
    }
    Road::Steer({}, false);
    Wait(1.5);
    Click(Scenes::FindFirst<ZTL_Teleport_Popup_Item>()->EntrophyButtonRect()->Owner());
    // Phase 4 ends this part. Until then a click near the corner answers each focused message,
    // with a second in between for the game to go on.
    while (Data_Zoomtile::TutorialPhase().Value() < 4) {
      if (Quest_Focus_Msg::IsFocusing()) InputScript::Click({100, 100});
      Wait(1);
    }
  }

  // Zooms with two fingers.
  void Zoom() {
    Road::Steer({}, false);
    Wait(1);
    InputScript::TouchDown(1, {400, 300});
    InputScript::TouchDown(2, {900, 300});
    // Brings the fingers from 500 apart to 300, in steps of 20. The frame in each step lets the
    // game see a movement instead of one jump.
    for (int step = 0; step <= 10; ++step) {
      Frame();
      InputScript::TouchMove(1, {400 + step * 10, 300});
      InputScript::TouchMove(2, {900 - step * 10, 300});
    }
    InputScript::TouchUp(1);
    InputScript::TouchUp(2);
    Wait(1);
  }

  // ---- What cups and gems buy

  bool Pays(double price) {
    // Notes a purchase only once the cups are paid. Handing over the goods is left to the caller.
    if (Road::Cups() < price || !Factory_Currency::TryPayCups(price)) return false;
    diary.Bought();
    return true;
  }

  void BuyTrail() {
    const Shared<ZTL_Trail_Asset> worn = Factory_Zoomtile::GetEquippedTrail();
    // Starting from the worn trail means that only a higher multiplier can replace it. With
    // nothing worn and nothing affordable both stay null, which the comparison below also catches.
    Shared<ZTL_Trail_Asset> best = worn;
    for (const auto& trail : Factory_Zoomtile::GetUnlockedTrails())
      if (!trail->IsDailyLoginOnly() && trail->EntrophyPrice() <= Road::Cups() &&
          (!best || trail->Multiplier() > best->Multiplier()))
        best = trail;
    if (best == worn || !Pays(best->EntrophyPrice())) return;
    best->Unlock();
    diary.New("trail " + best->TrailName());
  }

  // The cups to spend freely: a tenth, or whatever the best step tile doesn't need.
  static double Spare() {
    const double needed = ZTL_Static::World()->StepBonusAssets().back()->EntrophyRequired();
    // If the tile needs 950, then 1000 cups leave 100 to spend, the tenth, while 5000 leave 4050.
    // The world must have at least one step tile, and the last is taken as the best.
    return std::max(Road::Cups() / 10, Road::Cups() - needed);
  }
  void BuyKeySounds() {
    // Spare is worked out anew for each key, so every purchase narrows what the next may cost.
    for (const auto& key : Factory_Keyboard::Keys())
      if (!key->IsUnlocked() && !key->IsDailyLoginOnly() && key->Price() < Spare() &&
          Pays(key->Price())) {
        key->Unlock();
        diary.New("key sound " + key->KeyName());
      }
  }

  void BuyBoosts() {
    Data_Shop::EnsureBoostRestocked(false);
    // Goes through a copy, so that a purchase which changes the stored slots can't upset the loop.
    for (const Shop_Boost_Slot_Data& slot : std::vector(Data_Shop::BoostSlots())) {
      const auto boost = Factory_Shop::GetBoost(slot.BoostID());
      // The purchase stands last in the condition, so it is tried only for a known boost in stock
      // that costs at most a quarter of the cups.
      if (!boost || boost->UnlockPrice() > Road::Cups() / 4 ||
          Data_Shop::GetRemainingStock(*boost) <= 0 ||
          !Data_Shop::TryPurchaseBoost(slot.SlotIndex()))
        continue;
      Pays(boost->UnlockPrice());
      diary.New("boost " + slot.BoostID());
    }
    Data_Shop::EquipBestBoost();
  }

  void BuySkins() {
    // The quarter is taken from the cups at that moment: with 1000, a skin must cost less than
    // 250, and after paying the limit is lower for the next.
    for (const auto& skin : Factory_Character::SkinNormal())
      if (skin->UnlockType() == Currency_Type::Cup && !skin->IsUnlocked() &&
          skin->UnlockPrice() < Road::Cups() / 4 && Pays(skin->UnlockPrice())) {
        skin->UnlockAndEquip();
        diary.New("skin " + skin->SkinName());
      }
  }

  // How likely a gem is to bring something new.
  static double NewsPerGem(const Shared<Gacha_Box_Asset>& box) {
    // Adds up the chances of the items not owned for good. Two such items at 30 and 10 percent in
    // a box for 20 gems give 2 percent a gem; a box with nothing new gives 0.
    double percent = 0;
    for (const Shared<Item_Asset>& item : box->Items())
      if (!item->IsPermanentUnlocked()) percent += box->GetPercent(item);
    return percent / box->Price();
  }
  // Opens the box that gives more new things per gem, once there are enough gems.
  void OpenGemBoxes() {
    const auto lucky = Resources::Load<Gacha_Box_Asset>("gacha/lucky_box"),
               royal = Resources::Load<Gacha_Box_Asset>("gacha/royal_box");
    const auto& box = NewsPerGem(lucky) >= NewsPerGem(royal) ? lucky : royal;
    Parlex::DataValue<double>& gems = Data_Currency::Gem();
    // On a tie the lucky box is chosen, also when both have nothing new; the zero then keeps the
    // gems.
    if (NewsPerGem(box) == 0 || gems.Value() < box->Price()) return;
    gems.SetValue(gems.Value() - box->Price());
    diary.Count("gem boxes");
    const Shared<Item_Asset> won = box->RollItem();
    // The gems are spent by now, even if the roll gives nothing or something already owned.
    if (!won || won->IsPermanentUnlocked()) return;
    won->Unlock();
    diary.New("weapon " + won->Name());
  }

  // ---- What ads give

  void TakeSpeedBoost() {
    // A boost that still runs is not taken again.
    if (ZTL_Static::AdsSpeedBoostEndTime().Value() > Clock::Time()) return;
    for (const Ref<UI_Button>& button : Scenes::FindAll<UI_Button>())
      if (button->Owner().Name() == "Boost") Click(button->Owner());
    AnswerAll();
  }

  void DoubleTheCups() {
    const Ref<ZTL_Entrophy_X2> pad = Scenes::FindFirst<ZTL_Entrophy_X2>();
    // Without a pad in this world there is nothing to double.
    if (!pad) return;
    Wait(4);
    StandOn(pad->GetTransform());
    // Raises the button's event directly, without a click on the screen. Standing on the pad comes
    // first, and AnswerAll then deals with the ad or popup that follows.
    game.Get<Button>("Cup button/Button")->clicked.Raise();
    Wait(0.5);
    AnswerAll();
    diary.New("doubled cups");
  }

  // ---- Training

  void StandOn(const Transform& place) {
    Road::Steer({}, false);
    Road::Runner()->Teleport(place.Position() + Vec3(0, 0.4f, 0), {1, 0, 0, 0});
    // Gives the game time to notice the runner there before a caller presses the button that
    // belongs to the place.
    Wait(0.5);
  }

  // Trains on the best treadmill that the player can pay for. One that came with a world event may
  // vanish meanwhile: then the next best follows.
  void Train() {
    const double end = diary.Minute() + kMinutesOfTraining;
    // The pause counts from the end of the training: one that begins at minute 15 lasts until 18,
    // and the next is due at 33.
    _nextTraining = end + kMinutesBetweenTrainings;
    while (diary.Minute() < end) {
      if (Answer()) continue;
      // Checked again in every round, so a treadmill that vanishes or lets the player go is
      // replaced by the best one left.
      if (ZTL_Character::Players()->CurrentState() != ZTL_Character_State::AutoTraining)
        StepOnTreadmill();
      Frame();
    }
    // Puts the runner back on the course, ready for the next lap.
    ZTL_Spawner::Respawn(Road::Runner());
  }
  void StepOnTreadmill() {
    Ref<ZTL_Treadmill> best;
    // Ranks by speed among those with a free slot that are unlocked or within the cups. VIP ones
    // are left to styles that watch ads.
    for (const Ref<ZTL_Treadmill>& treadmill : Scenes::FindAll<ZTL_Treadmill>())
      if ((style.watchesAds || !treadmill->IsVIP()) && treadmill->IsAnySlotAvailable() &&
          (treadmill->IsUnlocked() || treadmill->CupPrice() <= Road::Cups()) &&
          (!best || treadmill->SpeedMultiplierValue() > best->SpeedMultiplierValue()))
        best = treadmill;
    if (!best->IsUnlocked()) diary.Bought();
    StandOn(best->GetTransform());
    game.Get<Button>("Treadmill button/Button")->clicked.Raise();
    Wait(0.5);
    AnswerAll();
    diary.New("treadmill " + std::to_string(best->SpeedMultiplierValue()) + "x");
  }

  // ---- Events

  // Opens a box: somebody jumps out and hunts the player, who runs on.
  void OpenABox() {
    std::vector<Ref<ZTL_BoxEvent_BoxObj>> boxes = Scenes::FindAll<ZTL_BoxEvent_BoxObj>();
    std::erase_if(boxes, [](const auto& box) { return box->IsOpen(); });
    if (boxes.empty()) return;
    // Set only when there was a closed box; otherwise the next lap looks again.
    _nextBox = diary.Minute() + kMinutesBetweenBoxes;
    // The closed box with the smallest z is taken. The runner is then placed 2.4 beside it along
    // x.
    const auto first = std::ranges::min_element(
        boxes, {}, [](const auto& box) { return box->GetTransform().Position().z; });
    Wait(3);
    Road::Steer({}, false);
    Road::Runner()->Teleport((*first)->GetTransform().Position() + Vec3(2.4f, 0.1f, 0),
                             {1, 0, 0, 0});
    Wait(0.6);
    game.Get<Button>("Boxes/Box button/Button")->clicked.Raise();
    diary.Count("boxes of the course");
  }

  // Goes through the gate, then collects cup after cup until the King has lost.
  void PlayTheEvent() {
    // Copied at once, because the name is needed after the event, when the active one may be gone.
    const std::string name = ZTL_Static::Now().ActiveMinigameEvent.Value()->ModeName;
    Road::Steer({}, false);
    Wait(5);
    const Transform& gate = game.Find("Event gate")->GetTransform();
    // Starts three units behind the gate in its own space, facing through it, so the gate may
    // stand at any angle.
    Road::Runner()->Teleport(gate.PointToWorld({0, 0.1f, -3}), gate.Rotation());
    // The gate belongs to the world's scene, so its direction is used only while that scene is
    // active. The loop also ends if the event runs out before the runner is through.
    while (game.IsIn(ZTL_Static::World()->SceneName()) &&
           ZTL_Static::Now().ActiveMinigameEvent.Value())
      Push(gate.Forward());
    if (!game.Reaches([&] { return game.IsIn("KeyKing") && !LoadingScreen::IsBusy(); })) return;
    CountDeaths(name);
    const double cups = Road::Cups();
    while (game.IsIn("KeyKing")) {
      if (Answer()) continue;
      Push(WayToTheNearest<ZTL_MinigameEvent_TrophyOrb>());
      // The F key is tapped only within two units of the boss, measured on the ground.
      if (glm::length(WayToTheNearest<ZTL_MinigameEvent_MiniBoss>()) < 2)
        InputScript::Tap(KeyCode::F);
    }
    Road::Steer({}, false);
    // Waits until the world is back, since World and Enter below read from it.
    game.Reaches([&] { return !game.IsIn("KeyKing") && !LoadingScreen::IsBusy(); });
    _earned += Road::Cups() - cups;
    diary.New("win of " + name);
    // Uses the lap's pay from before the event, so it must come ahead of Enter, which sets it
    // anew.
    diary.Most("laps that " + name + " pays in world " + std::to_string(World()),
               (Road::Cups() - cups) / _lapPays);
    Enter();
  }
  void Push(const Vec3& way) {
    Road::Steer(Normalized(way), false);
    Frame();
  }
  template <class T>
  static Vec3 WayToTheNearest() {
    // Stands for "none found": Push then walks along x, and the boss counts as out of reach.
    // Heights are left out, so something straight above has distance 0.
    Vec3 nearest{1000, 0, 0};
    for (const Ref<T>& one : Scenes::FindAll<T>()) {
      const Vec3 way = (one->GetTransform().Position() - Road::RunnersPlace()) * Vec3(1, 0, 1);
      if (glm::length(way) < glm::length(nearest)) nearest = way;
    }
    return nearest;
  }

  CourseRun _run;
  Listener _listener{*this};
  bool _hasFinished = false;
  // Set by Enter; the divisor when gains are expressed in laps.
  double _lapPays = 1;  // cups
  double _earned = 0;   // cups since the last row
  double _nextTraining = kMinutesBetweenTrainings, _nextBox = kMinutesBetweenBoxes;  // minutes
  double _nextSkip = kMinutesBetweenSkips;
};

}  // namespace Game
