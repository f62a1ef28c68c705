/*
 * Tests the effect components in small games whose scenes, templates and pool assets are written
 * out as text. The pooled effects share one fixture, while the numbered bursts and the trail and
 * status parts build games of their own. Time moves only when a test asks for frames or seconds,
 * so expected places follow from speed times time, with a tolerance for the frame in which
 * something ends. The counts of active and waiting pool objects show whether an effect went back,
 * and whether it did so just once.
 */
#include <gtest/gtest.h>

#include "engine/core/resources.h"
#include "engine/scene/template.h"
#include "engine/testing/test_game.h"
#include "engine/text/text.h"
#include "game/character/attack/fx_owner.h"
#include "game/character/item/fx_tornado.h"
#include "game/presentation/fx/fx_follow.h"
#include "game/presentation/fx/fx_particles.h"
#include "game/presentation/fx/global_fx.h"
#include "game/presentation/fx/script_by_object.h"
#include "game/presentation/fx/text_spread.h"
#include "game/testing/small_scene.h"

namespace Game {
namespace {

using Parlex::PoolPrefabConfig;
using Parlex::PoolPrefabGlobal;

// The text of a pool asset: "wave" gives one whose objects are made from "wave.template.json".
std::string Pool(const std::string& name) {
  return R"({"type": "Parlex.PoolPrefabConfig", "_prefab": ")" + name + R"(.template.json"})";
}

// The test library builds a new fixture for each test, so pools and counts start afresh.
struct FxTest : testing::Test {
  TestGame game{
      SmallScene({.files = {
                      {"a.scene.json", R"({"objects": [{"name": "Target"}, {"name": "Parent"}]})"},
                      {"tornado.json", Pool("tornado")},
                      {"tornado.template.json", R"({"name": "Tornado", "components": [
                        {"type": "Parlex.PoolPrefabItem"}, {"type": "Game.Tornado"},
                        {"type": "ParticleSystem", "playOnActivation": false},
                        {"type": "Game.Fx_Tornado", "_pool": "tornado.json", "_tornado": ".",
                         "_particle": "."}]})"},
                      {"wave.json", Pool("wave")},
                      {"wave.template.json", R"({"name": "Wave", "components": [
                        {"type": "Parlex.PoolPrefabItem"},
                        {"type": "Game.Fx_FollowTarget", "_pool": "wave.json",
                         "_fxOnStop": "spark.json"}]})"},
                      {"loose.template.json", R"({"name": "Loose", "components": [
                        {"type": "Game.Fx_FollowTarget", "_fxOnStop": "spark.json"}]})"},
                      {"spark.json", Pool("spark")},
                      {"spark.template.json", R"({"name": "Spark", "components": [
                        {"type": "Parlex.PoolPrefabItem"}]})"},
                      {"text.json", Pool("text")},
                      {"text.template.json", R"({"name": "Text", "rect": {}, "components": [
                        {"type": "Parlex.PoolPrefabItem"}, {"type": "WorldText"},
                        {"type": "Game.Text_Spread", "_config": "text.json", "_txtDamage": "."}]})"},
                      {"combo.template.json", R"({"name": "Combo", "components": [
                        {"type": "Game.Fx_Combo", "_combo": ["A", "B", "C", "D", "E"]}],
                        "children": [
                          {"name": "A", "components": [{"type": "ParticleSystem"}]},
                          {"name": "B", "components": [{"type": "ParticleSystem"}]},
                          {"name": "C", "components": [{"type": "ParticleSystem"}]},
                          {"name": "D", "components": [{"type": "ParticleSystem"}]},
                          {"name": "E", "components": [{"type": "ParticleSystem"}]}]})"},
                  }})};

  Shared<PoolPrefabConfig> Config(const char* name) {
    return Resources::Load<PoolPrefabConfig>(name);
  }
  template <class T>
  Ref<T> Take(const char* name) {
    return PoolPrefabGlobal::Get<T>(Config(name));
  }
  // A return made twice would show here as a count that is too high.
  int Waiting(const char* name) { return PoolPrefabGlobal::GetPool(Config(name)).WaitingCount(); }
  Vec3 PlaceOf(const Ref<Component>& component) { return component->GetTransform().Position(); }
};

TEST_F(FxTest, TheTornadoGrowsTravelsAndGoesBackOnce) {
  Ref<Fx_Tornado> tornado = Take<Fx_Tornado>("tornado");
  tornado->Play({0, 1, 0}, {0, 5, 2}, 1, 0.75f, 1.25f);
  // Halfway through the growth, which the next check finds complete after 0.3 seconds: half of
  // 1.25 is 0.625.
  game.Seconds(0.15);
  EXPECT_NEAR(tornado->GetTransform().LocalScale().x, 0.625f, 0.1f);
  game.Seconds(0.15);
  EXPECT_NEAR(tornado->GetTransform().LocalScale().x, 1.25f, 1e-4f);
  // Now 1.7 seconds have passed, just short of the 1 + 0.75 after which it goes back. It no longer
  // emits, but its object stays for the particles still in flight.
  game.Seconds(1.4);
  EXPECT_TRUE(tornado->Owner().ActiveSelf());
  EXPECT_FALSE(tornado->Get<ParticleSystem>()->EmissionOn());
  game.Seconds(0.1);
  EXPECT_FALSE(tornado->Owner().ActiveSelf());
  // 52.5 units in 1.75 seconds are 30 a second. The direction given was {0, 5, 2}, yet the height
  // stays 1, so only its level part counts.
  EXPECT_NEAR(PlaceOf(tornado).z, 52.5f, 1.1f);
  EXPECT_EQ(PlaceOf(tornado).y, 1);
  EXPECT_EQ(Waiting("tornado"), 1);

  // Straight up it follows its own forward direction.
  tornado = Take<Fx_Tornado>("tornado");
  tornado->GetTransform().SetForward(kRight);
  tornado->Play({0, 0, 0}, kUp, 1, 0, 1, 10);
  game.Seconds(0.5);
  // Half a second at the given speed of 10.
  EXPECT_NEAR(PlaceOf(tornado).x, 5, 0.4f);
  // Given back by hand in mid-flight. The wait that follows goes past the planned end, which must
  // not return it a second time.
  PoolPrefabGlobal::Release(Config("tornado"), tornado);
  game.Seconds(2);
  EXPECT_EQ(Waiting("tornado"), 1);
}

TEST_F(FxTest, ATornadoSwitchedOffHalfwayStillGoesBackOnce) {
  // The round that switches off the parent has to come last, because the parent is not switched on
  // again.
  for (bool withParent : {false, true}) {
    Ref<Fx_Tornado> tornado = Take<Fx_Tornado>("tornado");
    tornado->GetTransform().SetParent(&game.Find("Parent")->GetTransform());
    tornado->Play({0, 0, 0}, kForward, 1, 0.75f, 1);
    game.Seconds(0.5);
    (withParent ? *game.Find("Parent") : tornado->Owner()).SetActive(false);
    game.Seconds(2);
    EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 0);
    EXPECT_EQ(Waiting("tornado"), 1);
  }
}

TEST_F(FxTest, AFollowerMeetsItsMovingTargetWhenTheTimeIsUp) {
  Ref<SceneObject> target = game.Find("Target");
  target->GetTransform().SetPosition({0, 0, 10});
  Ref<Fx_FollowTarget> wave = Take<Fx_FollowTarget>("wave");
  wave->Init({0, 0, 0});
  wave->Follow(&target->GetTransform(), {0, 0.5f, 0}, 2);
  game.Seconds(0.2);
  // A tenth of the 2 seconds has passed, so it has covered about a tenth of the 10 units.
  EXPECT_NEAR(PlaceOf(wave).z, 1, 0.1f);
  // The target drifts 105 times 0.1, which is 10.5 sideways, while the wave has to keep correcting
  // its course and speed.
  for (int i = 0; i < 105; ++i) {
    target->GetTransform().Translate({0.1f, 0, 0});
    game.Frame();
  }
  // This is still the wave itself, so it has neither arrived early nor left its spark yet.
  EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 1);
  game.Seconds(0.1);
  EXPECT_FALSE(wave->Owner().ActiveSelf());
  // The tolerance is just above the stop distance of 0.1, within which a flight may end without
  // reaching the point exactly.
  EXPECT_NEAR(glm::distance(PlaceOf(wave), Vec3(10.5f, 0.5f, 10)), 0, 0.11f);
  EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 1);  // the effect that it leaves
  // A follower that went on arriving would leave more sparks in this second.
  game.Seconds(1);
  EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 1);
}

TEST_F(FxTest, AFollowerFliesAtItsSpeedAndGivesUpWithoutATarget) {
  Ref<SceneObject> target = game.Find("Target");
  target->GetTransform().SetPosition({0, 0, 100});
  struct Case {
    float duration, speed, expected;
  };
  // A negative speed selects the timed call. Its duration of 0 falls back to the default speed of
  // 12, and the speed of 0 is raised to 0.01. The target is 100 units away, so none arrives within
  // the second.
  for (Case c : {Case{0, -1, 12}, Case{-1, 0, 0.01f}, Case{-1, 20, 20}}) {
    Ref<Fx_FollowTarget> wave = Take<Fx_FollowTarget>("wave");
    wave->Init({0, 0, 0});
    if (c.speed < 0)
      wave->Follow(&target->GetTransform(), c.duration);
    else
      wave->FollowWithSpeed(&target->GetTransform(), c.speed);
    game.Seconds(1);
    EXPECT_NEAR(PlaceOf(wave).z, c.expected, 0.01f + c.expected * 0.03f);
    // Taken back by hand, so that the count at the end speaks for the last wave alone.
    PoolPrefabGlobal::Release(Config("wave"), wave);
  }
  Ref<Fx_FollowTarget> wave = Take<Fx_FollowTarget>("wave");
  wave->Follow(&target->GetTransform(), 5);
  DestroyNow(target);
  game.Frame();
  // Zero also means that no spark was left: losing the target ends the flight without an arrival.
  EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 0);
}

TEST_F(FxTest, WithoutAPoolAFollowerArrivesOnceForEachTimeItIsSent) {
  // This template names no pool, so the object stays in the scene after arriving and can be sent
  // again.
  auto loose = Clone(Template::Load("loose.template.json"))->Get<Fx_FollowTarget>();
  for (int sent = 1; sent <= 2; ++sent) {
    loose->Follow(&game.Find("Target")->GetTransform(), 0.1f);
    // Far longer than the flight, so an arrival repeated in later frames would push the count
    // above the number of flights.
    game.Seconds(1);
    EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), sent);
  }
}

TEST_F(FxTest, AComboShowsItsFirstParts) {
  Ref<Fx_Combo> combo = Clone(Template::Load("combo.template.json"))->Get<Fx_Combo>();
  // Counts the active parts only, as the search leaves out inactive objects unless told otherwise.
  auto shown = [&] { return combo->Owner().GetAllInChildren<ParticleSystem>().size(); };
  // The counts go up and down and past both ends: 9 shows the five there are, and -1 shows none.
  for (int count : {2, 0, 9, -1}) {
    combo->ShowCombo(count);
    EXPECT_EQ(shown(), static_cast<size_t>(std::clamp(count, 0, 5)));
  }
  combo->SetAllActive(true);
  EXPECT_EQ(shown(), 5u);
}

TEST_F(FxTest, ScriptsAreFoundByTheirObject) {
  int registered = 0, unregistered = 0;
  ScriptByObject::ScriptRegistered().Add(nullptr, [&](auto, auto) { ++registered; });
  ScriptByObject::ScriptUnregistered().Add(nullptr, [&](Ref<SceneObject> object, auto) {
    ++unregistered;
    // Checked inside the event, so the script must be out of the list before the listeners are
    // told.
    EXPECT_TRUE(ScriptByObject::GetScripts<Component>(object).empty());
  });
  Ref<SceneObject> object = SceneObject::Create("Particles");
  Ref<Fx_Owner> owner = object->Add<Fx_Owner>();
  ScriptByObject::Register(object, owner);
  // Adding the component has already registered it, and the second call raises the event again.
  // The list still holds the script once, as the next check shows.
  EXPECT_EQ(registered, 2);
  EXPECT_EQ(ScriptByObject::GetScripts<Fx_Owner>(object).size(), 1u);
  EXPECT_EQ(ScriptByObject::GetScript<Fx_Owner>(object), owner);
  EXPECT_FALSE(ScriptByObject::GetScript<Fx_Combo>(object));
  EXPECT_FALSE(ScriptByObject::GetScript<Fx_Owner>(nullptr));
  ScriptByObject::ClearFor(object);
  EXPECT_EQ(unregistered, 1);
  DestroyNow(object);
  // Destroying the object reports the script once more, although ClearFor had already emptied the
  // list.
  EXPECT_EQ(unregistered, 2);
}

TEST_F(FxTest, AFloatingTextRisesShrinksAndGoesBack) {
  Transform& parent = game.Find("Parent")->GetTransform();
  // Moved away from the origin, so that a text placed in world space instead of the parent's would
  // fail the checks below.
  parent.SetPosition({5, 0, 0});
  // Repeated because the direction may differ between texts, and each one has to stay within the
  // allowed angle. The pool also has to get the text back in every round.
  for (int i = 0; i < 20; ++i) {
    Ref<Text_Spread> text = Take<Text_Spread>("text");
    text->GetTransform().SetParent(&parent, false);
    text->ShowLocal("+1", {0, 2, 0});
    EXPECT_EQ(text->Get<Text>()->Content(), "+1");
    game.Seconds(0.5);
    Vec3 way = text->GetTransform().LocalPosition() - Vec3(0, 2, 0);
    // It rises one unit a second, measured along its own slanted way.
    EXPECT_NEAR(glm::length(way), 0.5f, 0.05f);
    // The cosine is smallest at the widest angle, so this allows up to 22.6 degrees away from
    // straight up.
    EXPECT_GE(way.y / glm::length(way), std::cos(glm::radians(22.6f)));
    // Showing a text that is still rising starts it over, from the given place and with the full
    // time.
    text->ShowLocal("+2", {0, 2, 0});
    EXPECT_EQ(text->GetTransform().LocalPosition(), Vec3(0, 2, 0));
    game.Seconds(1.1);
    EXPECT_LT(text->GetTransform().LocalScale().x, 0.6f);
    game.Seconds(0.2);
    EXPECT_EQ(Waiting("text"), 1);
  }
}

TEST_F(FxTest, AFloatingTextComesBackWhenItsParentIsSwitchedOff) {
  Ref<SceneObject> parent = game.Find("Parent");
  Ref<Text_Spread> text = Take<Text_Spread>("text");
  text->GetTransform().SetParent(&parent->GetTransform(), false);
  text->ShowLocal("+1", {0, 2, 0});
  game.Frame();
  parent->SetActive(false);
  game.Frame();
  EXPECT_EQ(Waiting("text"), 1);
  DestroyNow(parent);
  // The same object comes out of the pool, so it had left its parent before that was destroyed.
  EXPECT_TRUE(Take<Text_Spread>("text") == text);
}

TEST(GlobalFxTest, BurstsByNumber) {
  // Numbers 1 and 4 are usable, 2 has a template without particles and 3 has no template. Number 4
  // is listed twice with different amounts, to show which entry counts. Particles without speed
  // and with a life of 9 seconds stay in place and countable.
  TestGame game(
      SmallScene({.files = {{"a.scene.json", R"({"objects": [{"name": "Bursts", "components": [
                               {"type": "Game.GlobalFx", "fxDatabase": [
                                 {"id": 1, "fxPrefab": "fx.template.json", "particleConfigs": [
                                   {"emitCount": 5, "positionOffset": [0, 0, 2]}]},
                                 {"id": 2, "fxPrefab": "bare.template.json"},
                                 {"id": 3}, {"id": 4, "fxPrefab": "fx.template.json"},
                                 {"id": 4, "fxPrefab": "fx.template.json",
                                  "particleConfigs": [{"emitCount": 7}]}]}]}]})"},
                            {"b.scene.json", R"({"objects": []})"},
                            {"bare.template.json", R"({"name": "Bare"})"},
                            {"fx.template.json", R"({"name": "Fx", "components": [
                               {"type": "ParticleSystem", "shape": "Point", "lifetime":
                                {"min": 9, "max": 9}, "startSpeed": {"min": 0, "max": 0}}],
                               "children": [{"name": "Off", "active": false, "components": [
                                 {"type": "ParticleSystem"}]}]})"}}}));
  EXPECT_EQ(game.CountLines("[GlobalFx] FX ID 2 has no particle systems"), 1);
  EXPECT_EQ(game.CountLines("[GlobalFx] FX ID 3 has no template"), 1);
  // Two, because the inactive child is counted as well.
  EXPECT_EQ(game.CountLines("[GlobalFx] Cached FX ID 1 with 2 particle systems"), 1);
  EXPECT_FALSE(GlobalFx::HasFx(2) || GlobalFx::HasFx(3));
  game.Seconds(1);
  auto systems = game.Find("Bursts/FX_1_Fx")->GetAllInChildren<ParticleSystem>(true);
  auto later = Scenes::FindAll<ParticleSystem>();
  // A second has passed, so the prepared systems don't start by themselves.
  EXPECT_EQ(systems[0]->Count(), 0);

  GlobalFx::Play(1, {10, 0, 0}, AngleAxis(90, kUp));
  EXPECT_EQ(systems[0]->Count(), 5);
  // The entry configures only the first system, so the child bursts with an amount of its own,
  // even though its template has it inactive.
  EXPECT_EQ(systems[1]->Count(), 50);
  // The quarter turn about the up axis swings the offset of 2 from z to x, and 10 + 2 is 12.
  EXPECT_NEAR(systems[0]->WorldBounds().center.x, 12, 1e-3f);
  // Without this the 5 particles still alive would be added to the next count.
  GlobalFx::ClearFx(1);
  GlobalFx::Play(1, {0, 0, 0}, 0.5f);
  // Half of 5 is 2.5 and gives 2, while half of 7 below is 3.5 and gives 4: halves go to the even
  // number.
  EXPECT_EQ(systems[0]->Count(), 2);
  GlobalFx::Play(4, {0, 0, 0}, 0.5f);
  EXPECT_EQ(later.back()->Count(), 4);  // the later entry of a number counts
  GlobalFx::ClearAll();
  EXPECT_EQ(systems[0]->Count() + later.back()->Count(), 0);

  size_t lines = game.Lines().size();
  GlobalFx::Play(77, {0, 0, 0});
  // An unknown number costs exactly one line in the log and nothing else.
  EXPECT_EQ(game.Lines().size(), lines + 1);
  EXPECT_EQ(game.CountLines("[GlobalFx] FX ID 77 not found in cache!"), 1);

  auto load = Scenes::Load("b");
  game.UntilReal([&] { return load->IsDone(); });
  // The scene that held the bursts has been replaced, yet they remain available.
  EXPECT_TRUE(GlobalFx::HasFx(1));
}

TEST(FxPartsTest, TrailsAndStatusEffectsFollowTheirSwitches) {
  TestGame game(SmallScene({.files = {{"a.scene.json", R"({"objects": [
      {"name": "Trail", "components": [{"type": "Game.Fx_Trail", "_widthMultiplier": 0.5}],
       "children": [{"name": "Ribbon", "components": [{"type": "TrailRenderer"}]}]},
      {"name": "Body", "components": [{"type": "MeshRenderer"}, {"type": "Game.Fx_Manager",
        "_fxBurning": "./Fire"}], "children": [{"name": "Fire", "components": [
          {"type": "ParticleSystem", "playOnActivation": false, "shape": "Body"},
          {"type": "Game.Fx_Mesh"}]}]}]})"}}}));
  // The authored width reaches the ribbon in OnStart, so the check needs a frame first.
  game.Frame();
  auto ribbon = game.Get<TrailRenderer>("Trail/Ribbon");
  EXPECT_EQ(ribbon->WidthMultiplier(), 0.5f);
  auto trail = game.Get<Fx_Trail>("Trail");
  trail->SetTime(3);
  // Zero here and the negative width below are ignored, so the values set just before them must
  // survive.
  trail->SetTime(0);
  trail->SetWidth(2);
  trail->SetWidth(-1);
  EXPECT_EQ(ribbon->Lifetime(), 3);
  EXPECT_EQ(ribbon->WidthMultiplier(), 2);

  auto fire = game.Get<ParticleSystem>("Body/Fire");
  auto effects = game.Get<Fx_Manager>("Body");
  // Freeze has no particles of its own and must not start those of another effect.
  effects->SetEffectActive(Effect_Type::Freeze, true);
  EXPECT_FALSE(fire->IsEmitting());
  effects->SetEffectActive(Effect_Type::Burning, true);
  EXPECT_TRUE(fire->IsEmitting());
  effects->SetEffectActive(Effect_Type::Burning, false);
  EXPECT_FALSE(fire->IsEmitting());

  game.Get<Fx_Mesh>("Body/Fire")->Bake();
  // The fire was authored for a Body surface, but the model has only a MeshRenderer, so baking
  // changes the shape to the surface that exists.
  EXPECT_EQ(fire->GetSettings().shape, EmitterShape::Mesh);
}

}  // namespace
}  // namespace Game
