/*
 * Plays the way from the hub to the speed course and back as a player would, with real scenes,
 * saves and loading screens. Each test starts its own Road and goes home first, or loads its
 * scenes directly. The tests then look at what is stored, shown, logged or audible, often after a
 * restart, which shows what really reached the disk. Several of them provoke a failure and check
 * that the game can still be played afterwards.
 */
#include <filesystem>

#include "base/core/audio/audio_manager.h"
#include "base/core/data/data_settings.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/commit.h"
#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/input/haptics.h"
#include "game/character/item/factory_item.h"
#include "game/character/parts/character_item.h"
#include "game/hub/factory_minigame.h"
#include "game/key_field/factory_keyboard.h"
#include "game/key_field/keyboard.h"
#include "game/presentation/ui/ui_events.h"
#include "game/shell/loading/scene_loader_plus.h"
#include "game/shell/save/data_minigame.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/return_stage/return_stage.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/road.h"

namespace Game {
namespace {

using Parlex::Audio::AudioManager;
using Parlex::Settings::DataSettings;

// What the speed course keeps for the player.
std::map<std::string, double> Progress() {
  const Shared<ZTL_Trail_Asset> trail = Factory_Zoomtile::GetTrail("mint_ribbon");
  const Shared<ZTL_Key_Asset> sound = Factory_Keyboard::Keys().back();
  // Flags become 0 or 1 here, so that one map can hold everything and two states can be compared
  // as a whole.
  return {{"level", Data_Zoomtile::Level().Value()},
          {"points", Data_Zoomtile::LevelPoint().Value()},
          {"speed", Data_Zoomtile::SpeedLogic().Value()},
          {"rebirths", Data_Zoomtile::RebirthLevel().Value()},
          {"rebirths that count for the next", Data_Zoomtile::RebirthPoorCount().Value()},
          {"trail", trail->IsUnlocked()},
          {"worn trail", trail->IsEquipped()},
          {"key sound", sound->IsUnlocked()},
          {"chosen key sound", sound->IsEquipped()},
          {"treadmill", Data_Zoomtile::GetTreadmillUnlocked(ZTL_Treadmill_Type::Candy).Value()},
          {"stage", Data_Zoomtile::GetTeleport(2).Value()},
          {"second world", Factory_Zoomtile::IsWorldUnlocked(2)},
          {"last world", Data_Zoomtile::LastWorldID().Value()},
          {"step of the tutorial", Data_Zoomtile::TutorialPhase().Value()},
          {"end of the tutorial", Data_Zoomtile::IsTutorialCompleted().Value()},
          {"way to the gate", Data_Zoomtile::IsWorldGateGuideCompleted().Value()}};
}

// One long visit: run, get paid at the finish, go home, change everything else that is kept,
// restart and compare. The later parts need the cups and progress of the earlier ones.
TEST(FirstRoadTest, RunsEarnsGoesHomeAndKeepsEverything) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  EXPECT_EQ(Road::Cups(), 2);
  // Kept to prove later that every entry has moved away from its first value.
  const std::map<std::string, double> atFirst = Progress();
  road.Keep("home");
  ASSERT_TRUE(road.GoToCourse());
  EXPECT_EQ(road.CountLines("event enter_minigame"), 1);
  EXPECT_EQ(road.CountLines("event firstenter_minigame"), 1);
  road.Seconds(1);
  road.Keep("start");

  float start = Road::RunnersPlace().z;
  InputScript::Press(KeyCode::W);
  road.Seconds(5);
  road.Keep("running");
  // 24 in 5 seconds is a mean speed of about 4.8 a second, with room for the start from rest.
  EXPECT_NEAR(Road::RunnersPlace().z - start, 24, 3);
  // The expected total is worked out before the leap, while the cups don't yet hold the reward.
  const double cups = Road::Cups() + Scenes::FindFirst<ZTL_Return_Stage>()->RewardValue();

  // To the finish in one leap. The runner has more than one collider, but is paid once.
  Road::Runner()->Teleport({0, 0.3f, 346}, {1, 0, 0, 0});
  Commit::Finish();  // the next one by itself is ten seconds away
  // The player starts with 2 cups, so any payment ends the wait.
  ASSERT_TRUE(road.Until([] { return Road::Cups() > 2; }, 5));
  EXPECT_TRUE(
      road.IsSaved("Game.Data_Currency", "\"Zoomtile\": " + std::to_string(static_cast<int>(cups))))
      << "cups are saved at once";
  // Time for a second collider to be paid too, which the exact comparison of the cups would show.
  road.Frames(10);
  road.Keep("paid");
  InputScript::Release(KeyCode::W);
  EXPECT_EQ(Road::Cups(), cups);
  EXPECT_EQ(Road::Runner()->Get<ZTL_Character>()->StepBonus(), ZTL_Static::GetBestStepBonus());
  // The finish lies at about 346, so a small z means that the runner was brought back to the
  // start.
  EXPECT_LT(Road::RunnersPlace().z, 12);
  EXPECT_EQ(Road::Runner()->Controller()->CurrentState(), CharacterKC::State::Default);

  // Home by the settings.
  road.Tap("Game/Views/Course HUD/Root/Settings", 0.5);
  road.Keep("settings");
  ASSERT_EQ(Parlex::PopupManager::Count(), 1);
  road.Tap("Popups/Root/Settings/Board/Home", 0);
  ASSERT_TRUE(road.Until([&] { return road.IsIn("Home"); }));
  EXPECT_EQ(road.CountLines("event exit_minigame minigame_title=Zoomtile"), 1);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);

  // What else an evening brings.
  EXPECT_GT(Data_Zoomtile::Level().Value(), 3);
  // Level, points, speed and the tutorial's step aren't set directly: the run, or what these calls
  // bring with them, has to have changed them.
  Factory_Item::Get("Light Cape")->UnlockAndEquip();
  Data_Zoomtile::RebirthLevel().SetValue(3);
  Data_Zoomtile::RebirthPoorCount().SetValue(2);
  Factory_Zoomtile::GetTrail("mint_ribbon")->Unlock();
  Factory_Keyboard::Keys().back()->Equip();
  Data_Zoomtile::GetTreadmillUnlocked(ZTL_Treadmill_Type::Candy).SetValue(true);
  Data_Zoomtile::GetTeleport(2).SetValue(4);
  Data_Zoomtile::GetWorldUnlocked(2).SetValue(true);
  Data_Zoomtile::LastWorldID().SetValue(2);
  Data_Zoomtile::IsTutorialCompleted().SetValue(true);
  Data_Zoomtile::IsWorldGateGuideCompleted().SetValue(true);
  const std::map<std::string, double> progress = Progress();
  // An entry that still had its first value would look the same after the restart even if it had
  // never been saved.
  for (const auto& [name, value] : progress) EXPECT_NE(value, atFirst.at(name)) << name;
  Data_Minigame::SetActivedSortOrder({"Zoomtile"});  // by a version with only this game
  road.Restart();
  ASSERT_TRUE(road.GoHome());
  // The stored order names one game, but the hub must still offer all of them.
  EXPECT_EQ(Scenes::FindAll<Minigame_Selection_Item>().size(),
            Factory_Minigame::Minigames().size());
  EXPECT_EQ(Road::Cups(), cups);
  EXPECT_EQ(Progress(), progress);

  road.Pick(Minigame_Type::Zoomtile);
  // The last world was set to 2 above, so the same choice in the hub now leads to World2.
  ASSERT_TRUE(road.Reaches([&] { return road.IsIn("World2") && !LoadingScreen::IsBusy(); }));
  EXPECT_GT(Road::Runner()->Get<ZTL_Character>()->TrailMultiplier(), 1);
  EXPECT_EQ(Road::Runner()->Item()->Held()->Name(), "Light Cape");
  // The second visit counts as an entry but not as a first one, so the mark of the first visit has
  // outlived the restart.
  EXPECT_EQ(road.CountLines("event enter_minigame"), 2);
  EXPECT_EQ(road.CountLines("event firstenter_minigame"), 1);
}

// Follows the timers of GameManager::WarnIfNothingIsSaved through a real write failure: a warning
// of 4 seconds, repeated every 60, and repeated early when it was cut short.
TEST(FirstRoadTest, APlayerIsWarnedEachMinuteWhileTheGameCannotBeSaved) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  const auto isWarned = [] { return Road::Message().find("can't be saved") != std::string::npos; };
  const std::string obstacle = road.DataFolder() + "/commit.json";
  road.ExpectError("nothing is saved");
  Commit::Finish();                             // or the writer could just be using this name
  std::filesystem::create_directory(obstacle);  // a file can't replace it
  // Gives the writer something to write, as the failure shows only when a commit is tried.
  DataSettings::MusicVolume().SetValue(0.6f);
  Commit::Finish();
  road.Frames(2);
  EXPECT_TRUE(isWarned());

  // Whatever cuts the warning short, it comes again.
  Parlex::UINotificationText::Push("Another message");
  EXPECT_FALSE(isWarned());
  // The other message must end first. The warning then has reading time left, so it returns
  // without waiting for the minute to pass.
  EXPECT_TRUE(road.Until(isWarned, 3));
  // One of the 4 seconds is read here. The change of scene cuts off the rest, so the warning is
  // due again on the course.
  road.Seconds(1);
  ASSERT_TRUE(road.GoToCourse());
  EXPECT_TRUE(road.Until(isWarned, 1));

  // The pause counts from the latest warning. These 10 seconds and the next 45 make 55, still
  // under 60; the warning then falls into the 10 seconds after that.
  road.Seconds(10);
  EXPECT_FALSE(road.Until(isWarned, 45));
  EXPECT_TRUE(road.Until(isWarned, 10));
  std::filesystem::remove(obstacle);
  Commit::Finish();
  // Lets a warning that is still on screen run out. The 65 seconds that follow are longer than the
  // pause, so a warning that was still due would be seen.
  road.Seconds(10);
  EXPECT_FALSE(road.Until(isWarned, 65));
  road.Restart();
  // The volume was changed while nothing could be written, and must have been saved once the
  // obstacle was gone.
  EXPECT_EQ(DataSettings::MusicVolume().Value(), 0.6f);
}

// A popup root left over from the scene before would belong to another scene than the active one.
TEST(FirstRoadTest, PopupsEndWithTheirScene) {
  Road road;
  for (const char* scene : {"Home", "World1", "scenes/dev_course.scene.json"}) {
    auto load = Scenes::Load(scene);
    ASSERT_TRUE(road.Reaches([&] { return load->IsDone(); }));
    road.Frames(3);
    Ref<Transform> root = Parlex::PopupManager::Root();
    ASSERT_TRUE(root) << scene;
    EXPECT_EQ(root->Owner().GetScene(), Scenes::Active().Get()) << scene;
  }
}

// Watches a load frame by frame, from the tap in the hub to the first frame in which the course is
// uncovered. What takes time, such as baking the keyboards and combining meshes, has to be done by
// then.
TEST(FirstRoadTest, TheLoadingScreenIsSilentFillsUpAndShowsAFinishedCourse) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  DataSettings::MusicVolume().SetValue(0.7f);
  road.Pick(Minigame_Type::Zoomtile);
  road.Frames(1);
  road.Pick(Minigame_Type::Zoomtile);  // a second tap has no effect
  road.Frames(2);
  EXPECT_EQ(road.CountLines("event enter_minigame"), 1);
  ASSERT_TRUE(LoadingScreen::IsBusy());
  // While one load runs, both loaders refuse another and say so by returning false.
  EXPECT_FALSE(LoadingScreen::Load("CamoTower"));
  EXPECT_FALSE(SceneLoaderPlus::Load("CamoTower"));
  road.Tap("Interface/Menu/Settings", 0.1);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0) << "the hub is covered";
  InputScript::Press(KeyCode::W);  // must not move the player behind the loading screen

  float shown = 0;
  while (LoadingScreen::IsBusy()) {
    road.Frame();
    Ref<LoadingScreen> screen = LoadingScreen::Instance();
    // Asked again because the frame just played may have ended the load, and the sound comes back
    // with it.
    if (LoadingScreen::IsBusy()) {
      EXPECT_EQ(AudioManager::MasterGain(), 0);
      // The bar may not run backwards, but it may be at 0.
      EXPECT_TRUE(screen->ShownProgress() >= shown || screen->ShownProgress() == 0);
      shown = std::max(shown, screen->ShownProgress());
    }
  }
  // Only frames in which the load was still running were counted, so the bar was full before the
  // screen went away.
  EXPECT_FLOAT_EQ(shown, 1);
  // The key has been held since the loading began, yet the runner stands exactly at the start.
  EXPECT_EQ(Road::RunnersPlace().z, road.Find("Start")->GetTransform().Position().z);
  EXPECT_EQ(AudioManager::MasterGain(), 1);
  const std::vector<Ref<Keyboard>> fields = Scenes::FindAll<Keyboard>();
  EXPECT_FALSE(fields.empty());
  for (const Ref<Keyboard>& field : fields) EXPECT_TRUE(field->IsRuntimeBaked());
  EXPECT_TRUE(road.Find("[Combined] painted.material"));  // the clouds
  EXPECT_TRUE(road.Get<MeshRenderer>("Finish/Deck")->IsEnabled());

  road.Tap("Game/Views/Course HUD/Root/Settings", 0.5);
  EXPECT_EQ(Parlex::PopupManager::Count(), 1);
  InputScript::Tap(KeyCode::Escape);
  road.Seconds(0.5);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);
}

// Loading silences the game through the master gain. The player's own volumes must not be touched
// by that, or quitting at this moment would store the silence.
TEST(FirstRoadTest, QuittingWhileLoadingKeepsTheSettings) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  DataSettings::MusicVolume().SetValue(0.7f);
  DataSettings::SoundVolume().SetValue(0.4f);
  DataSettings::Vibration().SetValue(false);
  road.Pick(Minigame_Type::Zoomtile);
  road.Frames(30);
  ASSERT_TRUE(LoadingScreen::IsBusy());
  // The first pass looks in the middle of the load, the second after the restart that broke it
  // off.
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(AudioManager::VolumnMusic().Value(), 0.7f);
    EXPECT_EQ(AudioManager::VolumeSound().Value(), 0.4f);
    EXPECT_FALSE(Haptics::IsOn());
    road.Restart();
  }
  EXPECT_EQ(DataSettings::MusicVolume().Value(), 0.7f);
}

// Tries a missing scene by each way of loading, then work that throws, and expects the hub to stay
// in use after each.
TEST(FirstRoadTest, AFailedLoadLeavesTheHubUsable) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  road.ExpectError("Nowhere");
  // This function is shared by the whole process, so it is put back before anything else asks for
  // the last world.
  const auto lastWorld = Minigame_Selection_Asset::LastWorld;
  Minigame_Selection_Asset::LastWorld = [] { return std::string("Nowhere"); };
  road.Pick(Minigame_Type::Zoomtile);
  road.Frames(2);
  EXPECT_TRUE(LoadingScreen::IsBusy());
  ASSERT_TRUE(road.Reaches([] { return !LoadingScreen::IsBusy(); }));
  EXPECT_TRUE(road.IsIn("Home"));
  Minigame_Selection_Asset::LastWorld = lastWorld;
  // True means only that the load has begun; that the scene is missing comes out later.
  EXPECT_TRUE(SceneLoaderPlus::Load("Nowhere"));
  ASSERT_TRUE(road.Reaches([] { return !SceneLoaderPlus::IsBusy(); }));
  const Task<> load = LoadingScreen::LoadAsync("Nowhere");
  ASSERT_TRUE(road.Reaches([&] { return !load.IsRunning(); }));
  // Whoever awaits the load learns of the failure from the task.
  EXPECT_TRUE(load.HasFailed());

  road.ExpectError("out of keys");
  auto fail = [] { throw std::runtime_error("out of keys"); };
  // The scene exists this time, so the failure comes from the work handed over with the load.
  EXPECT_TRUE(LoadingScreen::Load("World1", {}, fail));
  ASSERT_TRUE(road.Reaches([] { return !LoadingScreen::IsBusy(); }));
  EXPECT_TRUE(road.GoToCourse());
}

// Registers three pieces of work: one that is empty, one that waits for ever, and one that records
// that its turn has come.
TEST(FirstRoadTest, ALoadGoesOnWithoutWorkWhoseOwnerHasEnded) {
  struct Owner : Object {
    Task<> Work() {
      // Never true, so only the end of the owner can free the load from this wait.
      co_await WaitUntil([] { return false; });
    }
  };
  Road road;
  ASSERT_TRUE(road.GoHome());
  ASSERT_TRUE(LoadingScreen::Load("World1"));
  auto owner = std::make_unique<Owner>();
  bool isReached = false;
  LoadingScreen::RegisterLoadTask([](auto&&) { return Task<>(); });
  LoadingScreen::RegisterLoadTask([&owner](auto&&) { return owner->Work(); });
  LoadingScreen::RegisterLoadTask([&isReached](auto&&) {
    isReached = true;
    return Task<>();
  });
  ASSERT_TRUE(road.Reaches([] { return LoadingScreen::Instance()->ShownProgress() > 0.1f; }));
  // The work is done in order, so the third piece isn't called while the second still waits.
  EXPECT_FALSE(isReached);
  // Ends the owner in the middle of its work; the load has to pass on to the third piece.
  owner = nullptr;
  ASSERT_TRUE(road.Reaches([] { return !LoadingScreen::IsBusy(); }));
  EXPECT_TRUE(isReached);
  EXPECT_EQ(LoadingScreen::Instance()->ShownProgress(), 0) << "it still covers the course";
}

TEST(FirstRoadTest, ComingSoonIgnoresClicks) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  Shared<Minigame_Selection_Asset> game = Factory_Minigame::Get(Minigame_Type::MonsterTower);
  // Sets the flag in the asset that the hub itself uses, by way of its described fields.
  JsonFields::ReadText(R"({"_isCommingSoon": true})", JsonFields::Describing(*game),
                       JsonFields::Unknown::Report);
  road.Pick(Minigame_Type::MonsterTower);
  road.Seconds(0.5);
  EXPECT_EQ(road.CountLines("event enter_minigame"), 0);
  // The ignored click must not leave the hub blocked for other games.
  EXPECT_TRUE(road.GoToCourse());
}

// A death starts a revival that comes with a delay. Leaving during that delay must cancel it, or
// it would act on a scene that is gone.
TEST(FirstRoadTest, GoingHomeRightAfterADeathLeavesNothingThatActsLater) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  ASSERT_TRUE(road.GoToCourse());
  road.Seconds(1);
  int revived = 0;
  Road::Runner()->EventRevive().Add(Road::Runner().Get(), [&revived] { ++revived; });
  Road::Runner()->Kill(Killer_Type::Other);
  // Short enough that the revival is still to come when the player leaves.
  road.Seconds(0.5);
  Parlex::StaticBus<Event_Home_Return>::Post();
  SceneLoaderPlus::Load("Home");
  EXPECT_FALSE(LoadingScreen::Load("KeyKing"));  // as if the player ran into a gate on the way
  EXPECT_FALSE(SceneLoaderPlus::Load("CamoTower"));
  ASSERT_TRUE(road.Until([&] { return road.IsIn("Home") && !SceneLoaderPlus::IsBusy(); }, 1.4));
  // Long enough for a revival that was left behind to show itself.
  road.Seconds(4);
  EXPECT_EQ(revived, 0);
  EXPECT_TRUE(road.IsIn("Home"));
  ASSERT_TRUE(road.GoToCourse());
  EXPECT_FALSE(Road::Runner()->IsDead());
}

// Spoils one of two saved blocks: the level falls back from 9 to 1, while the 41 cups in the other
// block stay.
TEST(FirstRoadTest, AnUnreadableSaveFileIsKeptAsideAndCostsNoOther) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  Data_Zoomtile::Level().SetValue(9);
  Data_Currency::Cup().SetValue(41);
  road.ExpectError("Game.Data_Zoomtile");
  std::string folder = road.DataFolder() + "/Parlex.Data";
  // Written between the two runs, so that the old one can't replace it and the new one finds it
  // when it reads.
  road.Restart([&] { Files::Write(folder + "/Game.Data_Zoomtile", "\x01\x02 not a save"); });
  ASSERT_TRUE(road.GoHome());
  EXPECT_GE(road.CountLines("Game.Data_Zoomtile"), 1);
  EXPECT_EQ(Data_Zoomtile::Level().Value(), 1);
  EXPECT_EQ(Road::Cups(), 41);
  int kept = 0;
  // Compares contents, not names, so the spoilt bytes are found under whatever name they were
  // kept. There must be exactly one copy.
  for (const std::string& file : Files::List(folder))
    kept += Files::ReadText(folder + "/" + file) == "\x01\x02 not a save";
  EXPECT_EQ(kept, 1);
}

// Counts live objects after round 10 and after round 20. The first ten rounds let pools and caches
// fill, so they don't count as growth.
TEST(FirstRoadTest, TwentyRoundsLeaveNothingBehind) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  int after[2] = {};
  for (int round = 0; round < 20; ++round) {
    ASSERT_TRUE(road.GoToCourse());
    Parlex::StaticBus<Event_Home_Return>::Post();
    SceneLoaderPlus::Load("Home");
    ASSERT_TRUE(road.Reaches([&] { return road.IsIn("Home") && !SceneLoaderPlus::IsBusy(); }));
    road.Seconds(0.5);
    if (round == 9) after[0] = Object::LiveCount();
    if (round == 19) after[1] = Object::LiveCount();
  }
  // Ten rounds lie between the two counts, so two objects left behind in each would make 20 and
  // fail.
  EXPECT_LT(after[1], after[0] + 18) << "pools may grow a little, but not in every round";
}

}  // namespace
}  // namespace Game
