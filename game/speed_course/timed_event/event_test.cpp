/*
 * Tests the timed event on two levels: the config's lookups as plain functions, then the whole
 * game, played through Road with keys, teleports and game time. The game tests change loaded
 * configs to shorten pauses and events, and count on the game getting the same shared objects.
 * They then wait, up to a limit, for a session value, a scene or a popup. One test follows the
 * whole path from the gate through the fight and back, while the others look at announcements,
 * failed loads, the king, the walls and the back key.
 */
#include <gmock/gmock.h>

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/resources.h"
#include "game/character/attack/character_attack.h"
#include "game/character/item/item_asset.h"
#include "game/character/parts/character_item.h"
#include "game/character/skin/character_skin.h"
#include "game/npc/ai.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/ui/ui_notification_warning.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/timed_event/bot_stand.h"
#include "game/speed_course/timed_event/event_boss.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/timed_event/event_gate.h"
#include "game/speed_course/timed_event/event_manager.h"
#include "game/speed_course/timed_event/mini_boss.h"
#include "game/speed_course/timed_event/trophy_drops.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(EventConfigTest, FindsThePhaseForATimeOrAHealth) {
  ZTL_MinigameEvent_Config config;
  // No phases are listed yet, so the speed is unchanged.
  EXPECT_EQ(config.GetSpeedMultiplierAtTime(70), 1);
  config.SpeedPhases = {{60, 3}, {0, 2}};  // the last one that has begun counts
  EXPECT_EQ(config.GetSpeedMultiplierAtTime(70), 2);
  // In ascending order the later phase wins, and its start belongs to it: 59 is still the first,
  // 60 the second.
  config.SpeedPhases = {{0, 2}, {60, 3}};
  EXPECT_EQ(config.GetSpeedMultiplierAtTime(59), 2);
  EXPECT_EQ(config.GetSpeedMultiplierAtTime(60), 3);

  EXPECT_EQ(config.GetBossPhase(0.67f), 0);
  // Exactly on a threshold the later phase counts. The literals equal the config's defaults, so no
  // rounding gets in between.
  EXPECT_EQ(config.GetBossPhase(0.66f), 1);
  EXPECT_EQ(config.GetBossPhase(0.33f), 2);
  // A health of 0.1 would be phase 2 if the phases were on.
  config.EnableBossPhase = false;
  EXPECT_EQ(config.GetBossPhase(0.1f), 0);
  // 1 cup gives 0.22, which the minimum lifts to 1, while 100 cups give 22.
  EXPECT_EQ(config.RewardFor(1), 1);
  EXPECT_EQ(config.RewardFor(100), 22);
  // 185 whole seconds are 3 minutes and 5 seconds.
  EXPECT_EQ(ZTL_MinigameEvent_TeleportGate::FormatTime(185.4f), "03:05");
}

// What the events' cups depend on.
double Deepest() { return Factory_Zoomtile::GetHighestUnlockedWorldDeepestStageTrophy(); }

TEST(EventTest, TheGateOpensAndTheEventIsWonAndLeadsBack) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  Data_Zoomtile::IsTutorialCompleted().SetValue(true);
  auto config = Resources::Load<ZTL_MinigameEvent_Config>("course/event/key_king.json");
  // Long enough for a fight and for a cup that falls after 16 seconds, but far below the default
  // of 180.
  config->DurationSeconds = 36;
  // Equal ends turn a random range into a fixed time, here 3 seconds.
  config->FirstSessionCooldown = {3, 3};
  config->BossSpawnInterval = {2, 2};
  config->TrophyDropInterval = {16, 16};
  auto other = Resources::Load<ZTL_MinigameEvent_Config>("course/event/cup_hunt.json");
  // The gate draws one of its configs at random. With the same settings in both, the test runs
  // alike and ends up in the same arena.
  CopyFields(*other, *config);
  Data_Zoomtile::LastWorldID().SetValue(2);
  Data_Zoomtile::GetTeleport(1).SetValue(5);
  game.Pick(Minigame_Type::Zoomtile);
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("World2") && !LoadingScreen::IsBusy(); }));
  game.Seconds(1);
  ZTL_Static::Now().EntrophyMultiplier.SetValue(2);  // as long as the player is in this world

  // The gate.
  const Transform& gate = game.Find("Event gate")->GetTransform();
  // 3 metres in front of the gate, near enough for the countdown to count the player as waiting
  // there.
  Road::Runner()->Teleport(gate.PointToWorld({0, 0.1f, -3}), gate.Rotation());
  game.Seconds(0.5);
  game.Keep("event_countdown");
  // The gate can stand on either side of the road: at a negative x, A leads to it, otherwise D.
  const KeyCode way = gate.Position().x < 0 ? KeyCode::A : KeyCode::D;
  InputScript::Press(way);  // runs into the gate and waits there
  game.Seconds(0.5);
  EXPECT_EQ(game.Get<Text>("Event gate/Gate/Label/Text")->Alpha(), 1) << "its sign has faded";
  // The open popup has to hold the player back, although the key keeps pressing against the gate.
  Road::OpenSettings();
  auto isOpen = [] { return static_cast<bool>(ZTL_Static::Now().ActiveMinigameEvent.Value()); };
  // The pause lasts 3 seconds, so a limit of 4 leaves some room.
  ASSERT_TRUE(game.Until(isOpen, 4));
  game.Seconds(1);
  ASSERT_FALSE(LoadingScreen::IsBusy()) << "the player is still reading";
  // With the last popup gone, the gate's next pass starts the load without a new touch.
  Parlex::PopupManager::Top()->Close();
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("KeyKing") && !LoadingScreen::IsBusy(); }));
  InputScript::Release(way);
  game.Seconds(2.5);
  game.Keep("event_start");
  for (const Ref<ZTL_AI>& npc : Scenes::FindAll<ZTL_AI>())
    EXPECT_FALSE(npc->AI()->FollowWaypoint()) << "waypoints would send it to the start";

  // One blow beats a mini-boss.
  auto bot = [] { return Scenes::FindFirst<ZTL_MinigameEvent_MiniBoss>(); };
  ASSERT_TRUE(game.Until([&] { return static_cast<bool>(bot()); }, 4));
  // Kept until the win, where the popup's total is compared with everything gained since.
  const double cups = Road::Cups();
  EXPECT_TRUE(game.Until(
      [&] {
        // A mini-boss can vanish between two tries, and then the next pass looks for another.
        if (!bot()) return false;
        const Vec3 place = bot()->GetTransform().Position();
        // Placed anew for each try, since the mini-boss moves.
        Road::Runner()->Teleport(place - Vec3(0, 0, 1.2f), {1, 0, 0, 0});
        game.Seconds(0.1);
        game.Tap("Player/Controls/Root/Attack", 0.5);
        return ZTL_Static::Now().MinigameEventBotKillCount.Value() > 0;
      },
      8));
  // Exactly one reward, times the multiplier of 2 set in the world before: a reward of 22 would
  // add 44.
  EXPECT_EQ(Road::Cups(), cups + 2 * config->RewardFor(Deepest())) << "they are doubled here, too";
  EXPECT_GT(ZTL_Static::Now().MinigameEventSpeedMultiplier.Value(), 1);
  game.Keep("event_fight");
  EXPECT_FALSE(game.Find("Player/Controls/Root/Items")->ActiveSelf())
      << "the bag offers weapons, but only the event hands them out";

  // A cup from the sky.
  config = ZTL_Static::Now().ActiveMinigameEvent.Value();
  // The high minimum fixes what a cup is worth: 50, doubled to the 100 checked below.
  config->TrophyRewardMinValue = 50;
  // With one cup per drop, a second one can't spoil the sum.
  config->TrophyDropCountMin = config->TrophyDropCountMax = 1;
  auto orb = [] { return Scenes::FindFirst<ZTL_MinigameEvent_TrophyOrb>(); };
  ASSERT_TRUE(game.Until([&] { return static_cast<bool>(orb()); }, 16));
  const double before = Road::Cups();
  // Gives the cup time to come down before the player is put on it.
  game.Seconds(2);
  if (orb())  // it may have fallen on the player
    Road::Runner()->Teleport(orb()->GetTransform().Position(), {1, 0, 0, 0});
  game.Seconds(0.2);
  EXPECT_EQ(Road::Cups(), before + 100);

  game.Until([] { return ZTL_Static::Now().MinigameEventBossPhase.Value() == 2; }, 40);
  Road::Runner()->Teleport({0, 0.3f, 8}, {1, 0, 0, 0});
  game.Seconds(3.5);
  game.Keep("event_boss");
  ASSERT_TRUE(game.Until([] { return ZTL_MinigameEvent_WinPopup::HasInstance(); }, 20));
  // The event is ended before the popup is made, so none may be active by now.
  EXPECT_FALSE(isOpen());
  game.Seconds(0.6);
  game.Keep("event_won");
  // The total must match the cups really gained, doubling included, in the same short form.
  EXPECT_THAT(game.Get<Text>("Popups/Root/Win/Board/Total")->Content(),
              testing::HasSubstr(Factory_Localize_Number::CompactRounded(Road::Cups() - cups, 2)));

  // Until the scene is left, its bosses harm nobody by touch.
  for (const Ref<ZTL_Character>& racer : Scenes::FindAll<ZTL_Character>())
    racer->OnCollisionEnter({.other = Road::Runner()->GetInChildren<Collider>()});
  EXPECT_FALSE(Road::Runner()->IsDead());
  // Raises the button's click directly, which closes the popup and thereby leads back.
  Parlex::PopupManager::Top()
      ->GetTransform()
      .Find("Board/Continue")
      ->Owner()
      .Get<Button>()
      ->clicked.Raise();
  EXPECT_TRUE(game.Reaches([&] { return game.IsIn("World2") && !LoadingScreen::IsBusy(); }));
  // The multiplier set at the beginning has to survive both changes of scene.
  EXPECT_EQ(ZTL_Static::Now().EntrophyMultiplier.Value(), 2);
}

TEST(EventTest, ANewEventIsAnnouncedWhenNoPopupIsOpen) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  Data_Zoomtile::IsTutorialCompleted().SetValue(true);
  auto king = Resources::Load<ZTL_MinigameEvent_Config>("course/event/key_king.json"),
       hunt = Resources::Load<ZTL_MinigameEvent_Config>("course/event/cup_hunt.json");
  // Both configs are changed because either may be drawn. Interval matters as well, as this test
  // waits for a second opening.
  for (const auto& config : {king, hunt}) {
    config->FirstSessionCooldown = config->Interval = {3, 3};
    config->GateOpenDurationSeconds = 3;
  }
  ASSERT_TRUE(game.GoToCourse());
  const Transform& gate = game.Find("Event gate")->GetTransform();
  Road::Runner()->Teleport(gate.PointToWorld({0, 0.1f, -1}), gate.Rotation());
  InputScript::Press(KeyCode::A);  // runs into the gate and goes away again
  game.Seconds(0.5);
  InputScript::Release(KeyCode::A);
  // Leaving the gate must clear the contact, or the player would be taken along when it opens.
  Road::Runner()->Teleport({0, 0.3f, 8}, {1, 0, 0, 0});
  Road::OpenSettings();
  auto isOpen = [] { return static_cast<bool>(ZTL_Static::Now().ActiveMinigameEvent.Value()); };
  ASSERT_TRUE(game.Until(isOpen, 5));
  game.Seconds(0.5);
  // The event has begun, but its announcement waits for the settings to close.
  EXPECT_FALSE(UI_Notification_Warning::IsShowing());
  InputScript::Tap(KeyCode::Escape);
  EXPECT_TRUE(game.Until(&UI_Notification_Warning::IsShowing, 1));
  // The gate stays open for 3 seconds and then clears the session's event by itself.
  EXPECT_TRUE(game.Until([&] { return !isOpen(); }, 4));
  EXPECT_FALSE(LoadingScreen::IsBusy()) << "the gate takes only who stands at it";

  // Another event begins while the player leans on the gate and a racer runs past it.
  Road::Runner()->Teleport(gate.PointToWorld({0, 0.1f, -1}), gate.Rotation());
  InputScript::Press(KeyCode::A);
  game.Seconds(0.5);
  // Sends a racer's exit by hand while the player still leans on the gate. The player's contact
  // has to outlast it.
  game.Get<ZTL_MinigameEvent_TeleportGate>("Event gate/Gate")
      ->OnCollisionExitFunc(Scenes::FindFirst<ZTL_AI>()->AI()->Character());
  game.ExpectError("Nowhere");
  // The gate reads the scene's name when the player goes through, so the change still counts for
  // the next opening.
  king->EventSceneName = hunt->EventSceneName = "Nowhere";  // the arena can't be loaded
  EXPECT_TRUE(game.Until(isOpen, 4));
  EXPECT_TRUE(game.Until(&LoadingScreen::IsBusy, 1)) << "the gate lets the player in";
  ASSERT_TRUE(game.Reaches([] { return !LoadingScreen::IsBusy(); }));
  // The key is still held, but the failed load has cleared the contact, and without a new touch
  // nothing starts.
  EXPECT_FALSE(game.Until(&LoadingScreen::IsBusy, 1)) << "the same load would fail again";
  // Away from the gate, with A still down, the player runs into it again and so makes a new
  // contact.
  Road::Runner()->Teleport(gate.PointToWorld({0, 0.1f, -3}), gate.Rotation());
  EXPECT_TRUE(game.Until(&LoadingScreen::IsBusy, 1)) << "the player tries again";
}

TEST(EventTest, TheKingIsOutOfReachUntilHeGetsUp) {
  // Starts in the arena without a gate, so the scene's manager begins its own event.
  Road game("scenes/KeyKing.scene.json");
  const Transform& king = game.Find("King")->GetTransform();
  const Vec3 throne = king.Position();
  // Ten steps of 0.1 seconds: even with such long frames the king has to stay on his throne.
  game.Frames(10, 0.1);  // on a slow machine, too
  EXPECT_LT(glm::distance(king.Position(), throne), 0.1f);
  ZTL_Static::Now().ActiveMinigameEvent.Value()->WeaponEvolutions = {
      Resources::Load<Item_Asset>("items/storm_sword.json")};
  // Sets the kills directly instead of having the test fight for them.
  ZTL_Static::Now().MinigameEventBotKillCount.SetValue(15);  // now the player gets it
  Road::Runner()->Teleport({0, 0.3f, throne.z - 4}, {1, 0, 0, 0});
  game.Seconds(0.2);
  Road::Runner()->Attack()->Attack();
  game.Seconds(1);
  EXPECT_LT(glm::distance(king.Position(), throne), 0.1f) << "no whirlwind lifts him";
  auto isThere = [&] { return glm::distance(Road::RunnersPlace(), throne) < 5; };
  int deaths = 0;
  Road::Runner()->EventDead().Add(nullptr, [&deaths] { ++deaths; });
  // Starts 4 metres before the throne, then runs and jumps at it for 2 seconds without being hurt
  // or sent away.
  Road::Runner()->Teleport({0, 0.3f, throne.z - 4}, {1, 0, 0, 0});
  InputScript::Press(KeyCode::W);
  InputScript::Press(KeyCode::Space);
  game.Seconds(2);
  EXPECT_TRUE(isThere());
  // Puts the mini-bosses out of action, so they don't disturb what is checked about the king.
  for (const auto& bot : Scenes::FindAll<ZTL_MinigameEvent_MiniBoss>())
    bot->GetInChildren<Character>()->MarkRagdoll(9);
  // Posts the last phase by hand rather than waiting for the boss to lose his health.
  Parlex::StaticBus<Event_ZTL_MinigameEvent_BossPhaseChange>::Post({.phase = 2});
  game.Seconds(2);  // the warning
  EXPECT_TRUE(isThere());
  EXPECT_EQ(deaths, 0);
  // The player still presses towards the throne, so being far from it now is the king's doing.
  EXPECT_TRUE(game.Until([&] { return !isThere(); }, 2));
  InputScript::Release(KeyCode::Space);
  InputScript::Release(KeyCode::W);
  Road::Runner()->Teleport({18, 0.3f, 5}, {1, 0, 0, 0});
  game.Seconds(1);
  // Starts a new count, as the player may have died when the king got up.
  deaths = 0;
  Road::Runner()->Teleport(king.Position(), {1, 0, 0, 0});
  // Contact lasts for several frames, but may count as one death.
  game.Frames(3);
  EXPECT_EQ(deaths, 1) << "each touch kills once";

  auto bot = [] { return Scenes::FindFirst<ZTL_MinigameEvent_MiniBoss>(); };
  ASSERT_TRUE(game.Until([&] { return !bot(); }, 3)) << "all have exploded";
  // Figures that are still in the scene must belong to an active character.
  for (const Ref<Character_Skin>& figure : Scenes::FindAll<Character_Skin>())
    EXPECT_TRUE(figure->Character()->Owner().ActiveInHierarchy()) << "a body is left";
}

TEST(EventTest, NoWingsCarryThePlayerOverTheWalls) {
  Road game("scenes/KeyKing.scene.json");
  game.Seconds(1);
  const auto winged = Resources::Load<Item_Asset>("items/storm_sword.json");
  ZTL_Static::Now().ActiveMinigameEvent.Value()->WeaponEvolutions = {winged};
  ZTL_Static::Now().MinigameEventBotKillCount.SetValue(15);
  // Makes sure that the winged weapon is in hand, as the test would prove nothing without it.
  EXPECT_EQ(Road::Runner()->Item()->Held(), winged->BaseInfo());
  Road::Runner()->Teleport({12, 0.3f, 21.6f}, {1, 0, 0, 0});
  // Steers along x for up to 4 seconds. A place beyond 22 would mean that the player got over the
  // wall.
  EXPECT_FALSE(game.Until(
      [] {
        Road::Steer({1, 0, 0}, Road::RunnersPlace().x > 18);
        return Road::RunnersPlace().x > 22;
      },
      4));
}

TEST(EventTest, TheGateIsAnnouncedAfterABossesWarning) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  const auto king = Resources::Load<ZTL_MinigameEvent_Config>("course/event/key_king.json"),
             hunt = Resources::Load<ZTL_MinigameEvent_Config>("course/event/cup_hunt.json");
  king->FirstSessionCooldown = hunt->FirstSessionCooldown = {3, 3};
  ASSERT_TRUE(game.GoToCourse());
  // A countdown of 5 seconds is still on show when the gate opens, so the announcement has to wait
  // for it.
  UI_Notification_Warning::ShowCountdown("{0}", 5);
  ASSERT_TRUE(game.Until([] { return !!ZTL_Static::Now().ActiveMinigameEvent.Value(); }, 4));
  // The gate opens on time, but leaves the boss's warning in its place.
  EXPECT_TRUE(UI_Notification_Warning::IsCountingDown());
  const Ref<Text> warning = game.Find("Warning")->GetInChildren<Text>(true);
  EXPECT_TRUE(game.Until([&] { return warning->Content().starts_with("New event"); }, 7));
}

TEST(EventTest, TheBackKeyLeavesAWonEventOnce) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  auto config = Resources::Load<ZTL_MinigameEvent_Config>("course/event/key_king.json");
  // Short enough for the boss to die while the settings are open.
  config->DurationSeconds = 4;
  LoadingScreen::Load("KeyKing");
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("KeyKing") && !LoadingScreen::IsBusy(); }));
  Road::OpenSettings();
  // 40 steps of 0.1 seconds make up the 4 seconds of the event, which runs on behind the popup.
  game.Frames(40, 0.1);
  // The event is over at once, while the win popup is still held back.
  EXPECT_FALSE(ZTL_Static::Now().ActiveMinigameEvent.Value());
  for (int i = 0; i < 2; ++i) {  // the second press is one too many
    EXPECT_FALSE(ZTL_MinigameEvent_WinPopup::HasInstance()) << i;
    InputScript::Tap(KeyCode::Escape);
    game.Frames(5, 0.1);
  }
  ASSERT_TRUE(game.Until([] { return ZTL_MinigameEvent_WinPopup::HasInstance(); }, 2));
  game.Seconds(0.6);
  int loads = 0;
  // Counts the changes of the active scene, to show that the player leaves once.
  Scenes::ActiveChanged().Add(nullptr, [&loads](auto&&...) { ++loads; });
  InputScript::Press(KeyCode::Escape);
  game.Frame();
  InputScript::Release(KeyCode::Escape);
  // The back key closes the win popup, and the start of its closing already begins the load.
  EXPECT_TRUE(LoadingScreen::IsBusy());
  // A click on top of the back key must not begin a second load.
  Parlex::PopupManager::Top()
      ->GetTransform()
      .Find("Board/Continue")
      ->Owner()
      .Get<Button>()
      ->clicked.Raise();
  EXPECT_TRUE(game.Reaches([&] { return game.IsIn("World1") && !LoadingScreen::IsBusy(); }));
  game.Seconds(1);
  EXPECT_EQ(loads, 1);
}

}  // namespace
}  // namespace Game
