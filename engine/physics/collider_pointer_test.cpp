/*
 * Plays mouse moves and clicks through a running game and checks which buttons hear which calls,
 * in order. The three buttons stand behind each other at depths 5, 8 and 10, so one ray through
 * the middle of the picture can meet them all.
 */
#include "engine/physics/collider_pointer.h"

#include <gtest/gtest.h>

#include "engine/input/input_script.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_2d.h"
#include "engine/render/camera.h"
#include "engine/testing/test_game.h"

namespace {

class Button : public Component, public IColliderPointer {
 public:
  std::string heard;
  void OnMouseEnter() override { heard += "enter "; }
  void OnMouseOver() override { heard += "over "; }
  void OnMouseExit() override { heard += "exit "; }
  void OnMouseDown() override { heard += "down "; }
  void OnMouseUp() override { heard += "up "; }
  // Empties the record, so that the next check sees just the calls since this one.
  std::string Take() { return std::exchange(heard, ""); }
};

Ref<Button> MakeButton(const Vec3& position) {
  Ref<SceneObject> object = SceneObject::Create("Button");
  object->GetTransform().SetPosition(position);
  return object->Add<Button>();
}

}  // namespace

TEST(ColliderPointer, CallsTheNearestColliderUnderTheMouse) {
  TestGame game;
  Ref<Camera> camera =
      SceneObject::Create("Camera")->Add<Camera>([](Camera& made) { made.SetMain(true); });
  Ref<Button> solid = MakeButton({0, 0, 5}), behind = MakeButton({0, 0, 8}),
              flat = MakeButton({0, 0, 10});
  solid->Owner().Add<BoxCollider>();
  behind->Owner().Add<BoxCollider>();
  IVec2 size = camera->PixelSize();
  Vec2 middle(static_cast<float>(size.x) / 2, static_cast<float>(size.y) / 2);
  game.Frame();
  // A corner of the picture, where the ray passes beside the colliders.
  InputScript::MoveMouse({1, 1});
  game.Frame();
  EXPECT_EQ(solid->Take(), "");
  InputScript::MoveMouse(middle);
  game.Frame();
  EXPECT_EQ(solid->Take(), "enter over ");
  InputScript::Press(MouseButton::Left);
  game.Frame();
  EXPECT_EQ(solid->Take(), "over down ");
  // The button stays down while the mouse leaves, which separates the pressed object from the
  // hovered one.
  InputScript::MoveMouse({1, 1});
  game.Frame();
  EXPECT_EQ(solid->Take(), "exit ");
  InputScript::Release(MouseButton::Left);
  game.Frame();
  EXPECT_EQ(solid->Take(), "up ") << "the one that got the down";
  EXPECT_EQ(behind->Take(), "");
  // The farthest button gets its collider only now, so depth alone would still favour the solid
  // one.
  flat->Owner().Add<BoxCollider2D>();
  InputScript::MoveMouse(middle);
  game.Frame();
  EXPECT_EQ(flat->Take(), "enter over ") << "flat colliders come first";
  EXPECT_EQ(solid->Take(), "");
}
