/*
 * Plays the game's real effect assets in a running game and checks that they show particles and
 * return to their pools. The first test takes pooled effects and numbered bursts by hand, the
 * second clones the burst templates directly, and the third lets the runner's shield go through
 * actual play. Pictures are kept at chosen moments, so the waits between the steps decide what
 * they show.
 */
#include "engine/render/particle_system.h"
#include "engine/scene/template.h"
#include "game/character/attack/fx_owner.h"
#include "game/character/item/fx_tornado.h"
#include "game/presentation/fx/factory_pool.h"
#include "game/presentation/fx/fx_follow.h"
#include "game/presentation/fx/global_fx.h"
#include "game/testing/road.h"

namespace Game {
namespace {

using Parlex::PoolPrefabGlobal;
using Parlex::PoolPrefabItem;

constexpr int kBursts = 8;

TEST(FxContentTest, EveryEffectPlaysAndGoesBack) {
  Road road("Home");
  road.Seconds(0.5);
  for (const char* hidden : {"Interface", "Views"})
    if (Ref<SceneObject> object = road.Find(hidden)) object->SetActive(false);
  Transform& runner = road.Find("Runner")->GetTransform();
  // With an empty list the loop below would pass without checking anything.
  ASSERT_FALSE(Factory_Pool::Configs().empty());
  for (const auto& config : Factory_Pool::Configs())
    EXPECT_GT(PoolPrefabGlobal::GetPool(config).WaitingCount(), 0) << config->Name();

  auto take = [](const char* name, const Vec3& place) {
    Ref<PoolPrefabItem> item =
        PoolPrefabGlobal::Get(Resources::Load<Parlex::PoolPrefabConfig>(name));
    item->GetTransform().SetPosition(place);
    return &item->Owner();
  };
  Ref<SceneObject> shield = take("fx/shield.json", runner.Position() + Vec3(0, 0.8f, 0));
  road.Frame();
  take("fx/tornado.json", {})
      ->Get<Fx_Tornado>()
      ->Play({-4.2f, 0.2f, 1}, kRight, 1, 0.75f, 1.25f, 0.2f);
  road.Seconds(0.5);
  take("fx/combo.json", {-2.4f, 3, -0.8f})->Get<Fx_Combo>()->ShowCombo(3);
  take("fx/hit.json", {1.9f, 1.9f, -1});
  // The offset makes up the difference to a height of 3.4, so the wave flies level towards an
  // upright, unscaled runner.
  take("fx/attack_wave.json", {-5, 3.4f, 1})
      ->Get<Fx_FollowTarget>()
      ->Follow(&runner, {0, 3.4f - runner.Position().y, 0}, 0.4f);
  road.Frames(7);
  road.Keep("fx_pooled");
  road.Seconds(0.3);
  road.Keep("fx_pooled_later");
  road.Seconds(1.5);
  // The one left is the shield, which is held until the Release below; the others must have gone
  // back by themselves.
  EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 1);
  PoolPrefabGlobal::Release(Factory_Pool::FxShield(), shield);

  for (int id = 1; id <= kBursts; ++id) {
    EXPECT_TRUE(GlobalFx::HasFx(id));
    // Two rows of four: numbers 1 to 4 stand at x from -5 to 0.7 and height 4, and 5 to 8 repeat
    // those places at height 1.6.
    GlobalFx::Play(id, {static_cast<float>((id - 1) % 4) * 1.9f - 5, id > 4 ? 1.6f : 4, 0});
  }
  road.Frames(10);
  road.Keep("fx_bursts");
  road.Frames(14);
  road.Keep("fx_bursts_later");
}

TEST(FxContentTest, ACopyOfABurstBurstsByItself) {
  Road road;
  for (const char* name :
       {"confetti", "fire", "ice", "lightning", "poison", "smoke", "sparks", "stars"}) {
    Ref<SceneObject> copy =
        Clone(Template::Load("fx/burst_" + std::string(name) + ".template.json"));
    road.Frames(2);
    for (const Ref<ParticleSystem>& system : copy->GetAllInChildren<ParticleSystem>())
      EXPECT_GT(system->Count(), 0) << name;
  }
}

TEST(FxContentTest, TheRunnersShieldShowsAndGoesBack) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  ASSERT_TRUE(road.GoToCourse());
  road.Seconds(1);
  Parlex::PoolPrefab& pool = PoolPrefabGlobal::GetPool(Factory_Pool::FxShield());
  // Counted before the shield is taken, so that the later checks hold for a pool of whatever size.
  int waiting = pool.WaitingCount();
  InputScript::Press(KeyCode::W);
  road.Seconds(2);
  Road::Runner()->SetShield(1);
  EXPECT_EQ(pool.WaitingCount(), waiting - 1);
  road.Seconds(0.6);
  road.Keep("fx_shield");
  road.Seconds(0.5);
  EXPECT_EQ(pool.WaitingCount(), waiting);
  road.Keep("fx_texts");
  InputScript::Release(KeyCode::W);
}

}  // namespace
}  // namespace Game
