/*
 * Plays the CamoTower scene with real frames and input, and checks bots and player against the
 * colour rules. The fixture goes home and loads the scene anew for each test, so no test depends
 * on what another left behind. Tests about the player alone destroy the bots before they steer the
 * runner. The others leave them in, and either wait until the level has spawned some or let enough
 * time pass. Many checks read what the player would see or hear, such as material values, active
 * objects and volumes, and not just the game's own state.
 */
#include "base/core/data/data_settings.h"
#include "base/ui/popup/popup_manager.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character_extensions.h"
#include "game/character/item/factory_item.h"
#include "game/character/item/item_activator.h"
#include "game/character/item/item_static.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/npc/ai.h"
#include "game/npc/ai_follow_waypoint.h"
#include "game/npc/ai_waypoint.h"
#include "game/obstacles/green_red_light.h"
#include "game/testing/climb.h"
#include "game/testing/colour_wall.h"

namespace Game {
namespace {

struct CamoTowerTest : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.GoHome());
    Scenes::Load("CamoTower");
    ASSERT_TRUE(game.Reaches([&] { return game.IsIn("CamoTower"); }));
  }

  static Ref<SceneObject> Find(const std::string& path) { return Scenes::FindObject(path); }
  // In front of the first wall, which is blue.
  static void FaceTheWall() {
    // The offset is turned with the wall: 1.6 back along its own z axis. As the runner gets the
    // same rotation, it looks straight at the wall wherever that stands.
    Ref<SceneObject> wall = Find("Walls/Wall 1");
    Quat turn = wall->GetTransform().Rotation();
    Road::Runner()->Teleport(wall->GetTransform().Position() + turn * Vec3{0, 0.1f, -1.6f}, turn);
  }
  static void StandOn(const char* plate) {
    Road::Runner()->Teleport(Find(plate)->GetTransform().Position() + Vec3{0, 0.3f, 0},
                             {1, 0, 0, 0});
  }

  Road game;
};

TEST_F(CamoTowerTest, BotsFetchTheColoursOfTheirWay) {
  game.Seconds(25);
  game.Keep("camo_bots");
  // The conditions have to hold together. A bot that jumps, walks on the ground below a plate or
  // has not been to a wall yet would meet some of them, but not the whole list.
  auto climbs = [](const Ref<AI>& bot) {
    const Ref<AI_Waypoint>& waypoint = bot->FollowWaypoint()->Waypoint();
    return waypoint && waypoint->Owner().Name().starts_with("Plate") &&
           bot->Character()->Controller()->IsStableOnGround() &&
           bot->Character()->GetTransform().Position().y > 0.7f &&
           bot->Character()->Get<Character_Morph>()->Color() != MorphColor::None;
  };
  EXPECT_TRUE(game.Until([&] { return std::ranges::any_of(Scenes::FindAll<AI>(), climbs); }, 30));

  // Bots have taken colours by now, but TellPlatforms posts the event for the player only. So the
  // solid visuals must still be hidden, as MorphPlatform::OnCreate left them.
  EXPECT_TRUE(std::ranges::none_of(Scenes::FindAll<MorphPlatform>(), [](const auto& platform) {
    return platform->GetTransform().Find("Plate")->Owner().ActiveSelf();
  })) << "plates only look solid in the player's colour";
}

TEST_F(CamoTowerTest, BotsDisturbNoPlayer) {
  auto bots = [] { return Scenes::FindAll<AI>(); };
  ASSERT_TRUE(game.Until([&] { return !bots().empty(); }, 15));
  game.Seconds(1);

  // A figure right in front of the camera becomes nearly invisible.
  const Ref<AI> mind = bots().front();
  const Ref<Character>& bot = mind->Character();
  const Transform& eye = Camera::Main()->GetTransform();
  // The place is 1.5 ahead of the camera and 0.8 lower, because a character's position is at its
  // feet and its body should fill the view.
  bot->Revive(eye.Position() + eye.Forward() * 1.5f - Vec3(0, 0.8f, 0), {1, 0, 0, 0});
  game.Frames(3);
  const PropertyBlock& look = bot->Renderer()->Skin()->Renderer()->Block();
  EXPECT_LT(look.GetFloat(ShaderProperty::Id("_Alpha")), 0.1f);
  // Fading is a matter of the material alone: the character must still count as visible while its
  // alpha is below 0.1.
  EXPECT_TRUE(bot->IsVisibleOnCamera().Value());

  Road::Runner()->Teleport({0, 0.1f, -18}, {1, 0, 0, 0});
  bot->Revive(Find("Playground/Rope")->GetTransform().Position() + Vec3(0, 0.1f, 3), {1, 0, 0, 0});
  game.Seconds(0.3);
  EXPECT_TRUE(Road::Hears("music_tower")) << "a bot in a zone doesn't silence it";
  bot->Revive(Find("Playground/Gift stand")->GetTransform().Position(), {1, 0, 0, 0});
  game.Seconds(0.3);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);

  // Asked a hundred times, so that a ranged item that comes up only now and then is noticed as
  // well.
  for (int i = 0; i < 100; ++i)
    EXPECT_FALSE(IsRangedThrow(Item_Static::GetEquippableItem(bot)->Type()))
        << "nobody shoots the player off a plate";

  // Character_Morph::OnCreate sets this range to 1. With 0 the distance of more than 1 expected
  // below can't come from the range itself.
  mind->SetCheckpointAroundPlayerRange(0);
  Road::Runner()->Revive(Ref<Transform>(&Find("Checkpoints/Checkpoint 1")->GetTransform()));
  mind->Revive();
  EXPECT_GT(glm::distance(bot->GetTransform().Position(), Road::RunnersPlace()), 1)
      << "it comes back beside the player";
}

TEST_F(CamoTowerTest, TheRopesMusicGoesOnBesideItsPads) {
  const Transform& ground = Find("Playground/Rope")->GetTransform();
  // The places are in the rope's own space, so they stay beside its pads if it is moved or turned
  // in the scene.
  for (const Vec3& place : {Vec3(-6.2f, 0.3f, 0), Vec3(-3, 0.1f, -3)}) {
    Road::Runner()->Teleport(ground.PointToWorld(place), {1, 0, 0, 0});
    game.Seconds(0.7);
    EXPECT_EQ(ground.Owner().Get<AudioSource>()->Volume(), 1) << place.x;
  }
}

TEST_F(CamoTowerTest, NoBotIsLostForLong) {
  std::map<uint32_t, double> atWall, underWay;  // seconds, of each bot
  double longestAtWall = 0, longestUnderWay = 0;
  // Adds up an unbroken stretch and starts again at 0 as soon as it ends. Three samples in a row
  // give 0.75; a fourth without the condition sets the time to 0, while the longest stays at 0.75.
  auto count = [](double& time, double& longest, bool goesOn) {
    time = goesOn ? time + 0.25 : 0;
    longest = std::max(longest, time);
  };
  // 720 steps of a quarter second make three minutes of play.
  for (int step = 0; step < 180 * 4; ++step) {
    game.Seconds(0.25);
    for (const Ref<AI>& bot : Scenes::FindAll<AI>()) {
      const bool isUp = bot->Character()->State() == Character_State::Alive;
      const Ref<AI_Waypoint>& next = bot->FollowWaypoint()->Waypoint();
      const float height = bot->Character()->GetTransform().Position().y;
      // The map creates a bot's entry with 0 when it is first seen, so bots that spawn during the
      // run need no preparation.
      count(atWall[bot->Id()], longestAtWall, isUp && bot->State() == AI_State::Morph);
      // A waypoint 3 higher is twice what Character_Morph::HasFallen allows. Such a bot is
      // normally revived in a fixed tick, so this should hardly last for a sample or two.
      count(
          underWay[bot->Id()], longestUnderWay,
          bot->Character()->IsGrounded() && next && next->GetTransform().Position().y > height + 3);
    }
  }
  // Without a single bot seen on its way to a wall, the limit below would hold without having
  // tested anything.
  EXPECT_GT(longestAtWall, 0);
  // AI_State_Morph takes at most 5 seconds for the way and 0.5 at the wall. Samples of 0.25 can
  // make 5.75 of that, which still fits.
  EXPECT_LE(longestAtWall, 6) << "they push against a wall";
  EXPECT_LE(longestUnderWay, 1) << "they walk below the plates they fell from";
}

TEST_F(CamoTowerTest, BotsFurtherUpJoinThePlayerAtTheOwl) {
  auto countAbove = [] {
    return std::ranges::count_if(Scenes::FindAll<AI>(), [](const Ref<AI>& bot) {
      return bot->Character()->GetTransform().Position().y > 8.5f;
    });
  };
  // Somebody has to be up there first, or the zero at the end would prove nothing.
  ASSERT_TRUE(game.Until([&] { return countAbove() > 0; }, 60));
  EXPECT_TRUE(FollowWay(game, {{0, 0, -46.5f}}, 5));
  EXPECT_EQ(countAbove(), 0);
}

TEST_F(CamoTowerTest, TheLaneAndTheTeleporterLeadIntoTheTower) {
  DestroyNow(Find("Bots"));
  // The opening takes its time before the runner can be steered: PlatesCarryOnlyTheirOwnColour
  // follows it for 3.5 and 5.5 seconds, which are the same 9.
  game.Seconds(9);
  game.Keep("camo_lane");
  Ref<Obs_GreenRedLight> owl = Scenes::FindFirst<Obs_GreenRedLight>();
  // Waiting for red and then for green catches the start of a green phase. A light that is merely
  // green could change while the runner is halfway down the lane.
  ASSERT_TRUE(game.Until([&] { return !owl->IsGreenLight(); }, 8));
  ASSERT_TRUE(game.Until([&] { return owl->IsGreenLight(); }, 8));
  const Vec3 start = Road::RunnersPlace();
  EXPECT_LT(start.z, -45);
  EXPECT_TRUE(FollowWay(game, {{1.8f, 0, start.z + 10}, {1.8f, 0, -25}}, 8))
      << Road::RunnersPlace().z;
  EXPECT_FALSE(Road::Runner()->IsDead());

  Factory_Item::Get(Item_Type::ThrowBanana)->UnlockAndEquipThisMinigame();
  Road::Runner()->Attack()->Attack();
  game.Seconds(2.2);  // the next banana comes to the hand during the teleport
  StandOn("Playground/Yard/Teleporter");
  const Vec3 pad = Road::RunnersPlace();
  // The key stays down through the whole teleport. The runner must neither walk off the pad before
  // it works nor run over the edge after the arrival.
  InputScript::Press(KeyCode::W);
  game.Seconds(0.15);
  EXPECT_LT(glm::length(ProjectOnPlane(Road::RunnersPlace() - pad, kUp)), 0.2f) << "it holds one";
  game.Seconds(0.85);
  game.Keep("camo_teleported");
  game.Seconds(2);
  InputScript::Release(KeyCode::W);
  EXPECT_NEAR(Road::RunnersPlace().y, 12, 0.5f) << "past three colours, and not over the edge";
  // The same reference is checked again after the way down. It would be false if the item had been
  // destroyed and replaced by a new one.
  const Ref<Item> weapon = Character_Extensions::ItemActivator(Road::Runner())->Equipped();
  EXPECT_TRUE(weapon && weapon->Owner().ActiveInHierarchy());
  StandOn("Playground/Back");
  game.Seconds(1.5);
  EXPECT_LT(Road::RunnersPlace().y, 1);
  EXPECT_TRUE(weapon && weapon->Owner().ActiveInHierarchy()) << "it was in the hand all the time";
  EXPECT_EQ(Parlex::PopupManager::Count(), 0) << "being sent down is no fall";
}

TEST_F(CamoTowerTest, CanBeClimbedFromColourToColour) {
  DestroyNow(Find("Bots"));
  // Set before the climb, so that the fanfare at the top has to respect it.
  Parlex::Settings::DataSettings::SoundVolume().SetValue(0);
  game.Seconds(9);
  Road::Runner()->Revive(Ref<Transform>(&Find("Checkpoints/Checkpoint 1")->GetTransform()));
  int colours = 0;
  // The waypoints are walked in the order of the manager's list, which has to be that of the
  // climb: a plate carries only the colour taken last, so a wall visited too late means a fall.
  for (const Ref<AI_Waypoint>& waypoint : AI_Waypoint_Manager::Waypoints()) {
    const std::string& name = waypoint->Owner().Name();
    // The runner starts from a checkpoint here; the lane has its own test above.
    if (name.starts_with("Lane")) continue;
    ASSERT_TRUE(FollowWay(game, {waypoint->GetTransform().Position()}, 12)) << name;
    if (waypoint->Type() != AI_Waypoint_Type::Morph) continue;
    ASSERT_TRUE(TakeColour(game, ++colours)) << colours;
  }
  game.Keep("camo_top");
  EXPECT_TRUE(game.Find("Goal/Party/Confetti")->ActiveSelf())
      << "there is confetti behind the arch";
  EXPECT_EQ(game.Get<AudioSource>("Goal/Party/Fanfare")->Volume(), 0) << "the sound is off";
}

TEST_F(CamoTowerTest, PlatesCarryOnlyTheirOwnColour) {
  DestroyNow(Find("Bots"));
  game.Seconds(3.5);
  game.Keep("camo_flight");
  ExpectNoCut(game, 5.5);
  game.Keep("camo_start");
  Ref<Character_Morph> morph = Road::Runner()->Get<Character_Morph>();
  float plate = Find("Plates/Plate 1.2")->GetTransform().Position().y;
  // Reads the value from the runner's property block, so it tells whether the figure is really
  // drawn in a colour, not whether Character_Morph has one.
  auto isPainted = [] {
    const PropertyBlock& look = Road::Runner()->Renderer()->Skin()->Renderer()->Block();
    return look.GetFloat(ShaderProperty::Id("_Painted")) == 1;
  };

  StandOn("Plates/Plate 1.2");
  game.Seconds(0.8);
  EXPECT_LT(Road::RunnersPlace().y, plate - 1) << "a character without the colour falls through";

  FaceTheWall();
  game.Seconds(0.4);
  game.Keep("camo_wall");
  EXPECT_TRUE(TakeColour(game, 1));
  game.Keep("camo_morph");
  // The button is hidden by LookForWall in a fixed tick, not by the morph itself, so it needs a
  // moment to go.
  game.Frames(2);
  EXPECT_FALSE(Find("Morph button/Shown/Button")->ActiveInHierarchy()) << "it has this colour";

  StandOn("Plates/Plate 1.2");
  game.Seconds(0.8);
  game.Keep("camo_stands");
  EXPECT_NEAR(Road::RunnersPlace().y, plate, 0.1f);
  EXPECT_TRUE(Find("Plates/Plate 1.2/Plate")->ActiveSelf()) << "it looks solid now";
  EXPECT_FALSE(Find("Plates/Plate 2.2/Plate")->ActiveSelf());
  EXPECT_TRUE(isPainted());
  // The runner has the first colour now, so a plate of the second must let it through just as the
  // first did before.
  StandOn("Plates/Plate 2.2");
  game.Seconds(0.5);
  EXPECT_LT(Road::RunnersPlace().y, Find("Plates/Plate 2.2")->GetTransform().Position().y - 0.5f);

  // A revival takes the colour away through ResetMorph, which also tells the plates to look like
  // frames again.
  Road::Runner()->Revive({0, 0.1f, -20}, {1, 0, 0, 0});
  EXPECT_EQ(morph->Color(), MorphColor::None);
  EXPECT_FALSE(isPainted());
  EXPECT_FALSE(Find("Plates/Plate 1.2/Plate")->ActiveSelf());
}

}  // namespace
}  // namespace Game
