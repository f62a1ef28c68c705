/*
 * Runs whole scenes and checks fading platforms from the outside, by whether the platform's body
 * is active and which alpha its material has. The first test builds a platform above a ground in
 * code, drops the runner on it, then fades it again by a direct call, and ends with the settings
 * open. The second plays an authored scene and compares a platform with its countdown sign while
 * popups open and close.
 */
#include "game/obstacles/platform/platform_fade.h"

#include "game/presentation/config/factory_material.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(PlatformFadeTest, FadesUnderTheRunnerAndComesBack) {
  Road game("scenes/World1.scene.json");
  game.ExpectError("there is no ViewContainer");
  const Vec3 place{200, 0, 0};
  auto box = [](const Ref<SceneObject>& object, const Vec3& size) {
    object->Add<BoxCollider>([&](BoxCollider& collider) { collider.SetSize(size); });
  };
  Ref<SceneObject> ground = SceneObject::Create("Ground");
  // The ground is 1 high and centred 0.5 below the place, so its top is at height 0, where the
  // runner has to land once the platform is gone.
  ground->GetTransform().SetPosition(place - Vec3(0, 0.5f, 0));
  box(ground, {60, 1, 60});
  Ref<SceneObject> floor = SceneObject::Create("Fading");
  floor->GetTransform().SetPosition(place + Vec3(0, 2, 0));
  Ref<SceneObject> body = SceneObject::Create("Body", &floor->GetTransform());
  body->Add<MeshRenderer>();
  box(body, {4, 0.4f, 4});
  Ref<PlatformFade> fade = floor->Add<PlatformFade>();

  // The platform's centre is at height 2 and its box is 0.4 high, so its top is at 2.2 and the
  // runner starts just 0.05 above it.
  Road::Runner()->Teleport(place + Vec3(0, 2.25f, 0), {1, 0, 0, 0});
  EXPECT_TRUE(game.Until([&] { return !body->ActiveSelf(); }, 2));
  const int alpha = ShaderProperty::Id("_Alpha");
  // The shared factory material has to keep its alpha of 1 while this body fades, or other
  // platforms that use it would fade too.
  EXPECT_EQ(Factory_Material::PlatformFade()->GetFloat(alpha), 1) << "others of its kind stay";
  game.Seconds(1);
  EXPECT_NEAR(Road::RunnersPlace().y, 0, 0.05);
  EXPECT_FALSE(fade->TryFade()) << "it is away already";
  EXPECT_TRUE(game.Until([&] { return body->ActiveSelf(); }, 2));
  game.Seconds(1);
  EXPECT_EQ(body->Get<MeshRenderer>()->SharedMaterial()->GetFloat(alpha), 1)
      << "it can be seen again";
  EXPECT_TRUE(fade->TryFade(0.1f, -1, 0));
  ASSERT_TRUE(game.Until([&] { return !body->ActiveSelf(); }, 1));
  ASSERT_TRUE(game.Until([&] { return body->ActiveSelf(); }, 3));

  Road::Runner()->Teleport(place + Vec3(0, 2.25f, 0), {1, 0, 0, 0});
  game.Seconds(0.2);
  Road::OpenSettings();
  EXPECT_FALSE(game.Until([&] { return !body->ActiveSelf(); }, 3)) << "nobody can leave it now";
}

TEST(PlatformFadeTest, AfterAPopupAFloorIsThereWhileItsSignCounts) {
  Road game("scenes/MonsterTower.scene.json");
  game.Seconds(9);
  const Transform& part = *game.Find("Second ways/Way 4")->GetTransform().Find("Platform 1");
  const SceneObject& floor = part.Find("Plate")->Owner();
  const Ref<Text> sign = part.Find("Time")->Owner().Get<Text>();
  // True if, for the given seconds, the sign never shows a digit while the plate is off. The first
  // 0.1 seconds are left out, so that a change just made can take effect.
  auto watch = [&](double seconds) {
    game.Seconds(0.1);
    return !game.Until([&] { return std::isdigit(sign->Content()[0]) && !floor.ActiveSelf(); },
                       seconds);
  };
  ASSERT_TRUE(game.Until([&] { return sign->Content()[0] == '2'; }));
  Road::Runner()->Teleport(floor.GetTransform().Position() + 0.5f * kUp, {1, 0, 0, 0});
  EXPECT_TRUE(watch(1.5)) << "it doesn't fade at a touch";
  for (int i = 0; i < 8; ++i) {
    // The wait grows from 5 to 9.2 seconds over the eight passes, which moves the popup to other
    // points of the round.
    game.Seconds(5 + 0.6 * i);  // a round takes 5 seconds
    const Ref<Parlex::Popup> popup = Road::OpenSettings();
    EXPECT_TRUE(watch(4)) << i;
    popup->Close();
    EXPECT_TRUE(watch(6)) << i;
  }
}

}  // namespace
}  // namespace Game
