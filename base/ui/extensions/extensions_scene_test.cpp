/*
 * Checks the extension functions for objects, cameras, renderers, sprites, physics, rectangles and
 * scrolling against numbers that can be worked out by hand. A TestGame comes before the first
 * scene object in each test, and the canvas tests share a fixture that holds one together with a
 * canvas and a panel. Where an effect may need time, such as a removal, a layout or a scroll, the
 * test runs frames before it looks at the result.
 */
#include <gtest/gtest.h>

#include "base/ui/extensions/extensions_camera.h"
#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/extensions/extensions_physics.h"
#include "base/ui/extensions/extensions_rect_transform.h"
#include "base/ui/extensions/extensions_renderer.h"
#include "base/ui/extensions/extensions_transform.h"
#include "base/ui/widgets/ui_scroll.h"
#include "engine/testing/test_game.h"
#include "engine/ui/canvas.h"

namespace {

// Compares the distance between the two points, not each component, and prints both when it fails.
// A NaN fails as well, because it is never less than the tolerance.
void ExpectNear(const Vec3& is, const Vec3& expected, float tolerance = 1e-3f) {
  EXPECT_LT(glm::distance(is, expected), tolerance)
      << is.x << " " << is.y << " " << is.z << " / " << expected.x << " " << expected.y << " "
      << expected.z;
}

// Makes a cube with sides of 1 m. The position is set after the parent is attached and is a world
// position, so the parent's place does not shift the cube.
Ref<MeshRenderer> MakeBox(const Vec3& position, Transform* parent = nullptr) {
  Ref<SceneObject> object = SceneObject::Create("Box", parent);
  object->GetTransform().SetPosition(position);
  return object->Add<MeshRenderer>(
      [](MeshRenderer& renderer) { renderer.SetMesh(Mesh::Builtin("box")); });
}

TEST(ExtensionsGameObject, Create) {
  TestGame game;
  Transform& parent = SceneObject::Create("Parent")->GetTransform();
  parent.SetPosition({10, 0, 0});
  Ref<SceneObject> original = SceneObject::Create("Original");
  original->GetTransform().SetPosition({1, 2, 3});
  ExtensionsTransform::SetScale(original->GetTransform(), 2);
  Ref<BoxCollider> collider = original->Add<BoxCollider>();
  auto placeOf = [](const auto& clone) { return clone->GetTransform().Position(); };

  Ref<BoxCollider> clone = ExtensionsGameObject::Create(collider, &parent);
  EXPECT_NE(clone, collider);
  // The original has no parent, so its position becomes the local one below the new parent: 10 + 1
  // = 11.
  ExpectNear(placeOf(clone), {11, 2, 3});
  // With true the clone keeps its place in the world, although it hangs below the parent at 10.
  ExpectNear(placeOf(ExtensionsGameObject::Create(original, &parent, true)), {1, 2, 3});
  // A position that is passed in counts in the world too, so the parent adds nothing to it.
  ExpectNear(placeOf(ExtensionsGameObject::Create(original, Vec3(4), Quat(1, 0, 0, 0), &parent)),
             Vec3(4));
  ExpectNear(placeOf(ExtensionsGameObject::CreateRelative(original, {0, 1, 0})), {1, 3, 3});
  Ref<SceneObject> local = ExtensionsGameObject::CreateRelativeLocal(original, &parent);
  ExpectNear(placeOf(local), {11, 2, 3});
  EXPECT_EQ(local->GetTransform().LocalScale(), Vec3(2));
}

TEST(ExtensionsGameObject, LayersBoundsAndRemoval) {
  TestGame game;
  Ref<SceneObject> root = SceneObject::Create("Root");
  root->GetTransform().SetPosition({7, 7, 7});
  // Without a renderer the result is a box of no size at the object's own position.
  EXPECT_EQ(ExtensionsGameObject::GetRendererBounds(*root), (Bounds{{7, 7, 7}, {0, 0, 0}}));

  MakeBox({0, 0, 0}, &root->GetTransform());
  SceneObject& hidden = MakeBox({4, 0, 0}, &root->GetTransform())->Owner();
  hidden.SetActive(false);
  Bounds all = ExtensionsGameObject::GetRendererBounds(*root);
  // The inactive cube counts: its middle at 4 plus half a side gives 4.5. The root at 7 shows
  // nothing itself and must not widen the box.
  ExpectNear(all.Min(), Vec3(-0.5f));
  ExpectNear(all.Max(), {4.5f, 0.5f, 0.5f});

  ExtensionsGameObject::SetLayerRecursively(*root, 5, false);
  EXPECT_EQ(hidden.Layer(), 0);
  ExtensionsGameObject::SetLayerRecursively(*root, 5);
  EXPECT_EQ(hidden.Layer(), 5);

  root->Add<BoxCollider>();
  root->Add<BoxCollider>();
  // Asked for the base class, this takes away one of the two box colliders; RemoveComponents below
  // takes the rest.
  ExtensionsGameObject::RemoveComponent<Collider>(*root);
  game.Frame();
  EXPECT_EQ(root->GetAll<Collider>().size(), 1u);
  ExtensionsGameObject::RemoveComponents<Collider>(*root);
  ExtensionsGameObject::TryRemove(nullptr);
  game.Frame();
  EXPECT_EQ(root->GetAll<Collider>().size(), 0u);
}

TEST(ExtensionsCamera, Sizes) {
  TestGame game({.width = 1000, .height = 500});
  Ref<Camera> camera = SceneObject::Create("Camera")->Add<Camera>();
  camera->GetTransform().SetPosition({0, 10, 0});
  using namespace ExtensionsCameraOrthographic;
  camera->SetOrthographicSize(5);
  // The orthographic size is half the height: 10 + 5 above and 10 - 5 below. The screen is twice
  // as wide as high, which makes the width 2 x 10 = 20.
  EXPECT_FLOAT_EQ(Top(*camera), 15);
  EXPECT_FLOAT_EQ(Bottom(*camera), 5);
  EXPECT_FLOAT_EQ(Right(*camera) - Left(*camera), 20);
  SetWidth(*camera, 8);
  EXPECT_FLOAT_EQ(GetWidth(*camera), 8);

  camera->SetFieldOfView(90);
  using namespace ExtensionsCameraPerspective;
  // At 90 degrees and 3 m the view is 2 x 3 x tan(45) = 6 m high and 12 m wide. The sign of the
  // distance does not matter.
  EXPECT_TRUE(glm::distance(SizeAtDistance(*camera, -3), Vec2(12, 6)) < 1e-4f);
  // A square shown by its width would be cut off above.
  float fit = FOVFitRectAtDistance(*camera, {6, 6}, 3);
  EXPECT_NEAR(fit, 90, 1e-3f);
  // This one is wider than the screen's 2 to 1, so its width decides: 12 m across needs 6 m of
  // height, again 90 degrees.
  EXPECT_NEAR(FOVFitRectAtDistance(*camera, {12, 4}, 3), 90, 1e-3f);
}

TEST(ExtensionsRenderer, Sizes) {
  TestGame game;
  Ref<MeshRenderer> box = MakeBox({1, 0, 0});
  ExtensionsRenderer::SetSize(*box, {2, 3, 4});
  ExpectNear(ExtensionsRenderer::GetWorldSize(*box), {2, 3, 4});
  ExtensionsRenderer::FitInsideBox(*box, {1, 1, 1});
  ExpectNear(box->GetTransform().LocalScale(), {0.5f, 0.75f, 1});
  ExtensionsRenderer::SetSizeXZ(*box, 5, 6);
  ExpectNear(ExtensionsRenderer::GetWorldSize(*box), {5, 0.75f, 6});

  // The error is announced before the call that logs it.
  game.ExpectError("Object has no parent. This function requires a parent to scale.");
  ExtensionsRenderer::SetSizeWithParentPivot(*box, Vec3(1));
  ExpectNear(ExtensionsRenderer::GetWorldSize(*box), {5, 0.75f, 6});

  Ref<MeshRenderer> flat = SceneObject::Create("Flat")->Add<MeshRenderer>();
  ExtensionsRenderer::SetSize(*flat, Vec3(5));  // shows nothing
  EXPECT_EQ(flat->GetTransform().LocalScale(), Vec3(1));
  flat->SetMesh(Mesh::Builtin("plane"));
  ExtensionsRenderer::SetSize(*flat, Vec3(5));
  // The plane is 1 x 1 m without thickness, so x and z become 5 while y keeps its 1.
  ExpectNear(flat->GetTransform().LocalScale(), {5, 1, 5});
}

TEST(ExtensionsSprite, SizesAndTexturePlace) {
  TestGame game;
  auto texture = Shared<Texture>::Make();
  std::vector<uint8_t> pixels(8 * 8 * 4);
  texture->SetPixels(8, 8, pixels);
  Shared<Sprite> sprite = Sprite::Make(texture);
  sprite->SetTextureRect({2, 4, 4, 2});
  sprite->SetPixelsPerUnit(2);
  // Of the 8 x 8 texture the sprite uses 4 x 2 pixels, which at 2 pixels per unit is 2 x 1 m.
  // Reaching 4 x 4 m takes factors of 2 and 4.
  EXPECT_EQ(ExtensionsSprite::GetScale(*sprite, {4, 4}), Vec3(2, 4, 1));
  EXPECT_EQ(ExtensionsSprite::GetScale(*sprite, {4, 4}, true), Vec3(4, 4, 1));
  EXPECT_EQ(ExtensionsSprite::GetFixedHeight(*sprite, 8), 4);
  float left, top, right, bottom;
  ExtensionsSprite::GetUVs(*sprite, left, top, right, bottom, true);
  // Pixels 2 to 6 of 8 are 0.25 to 0.75 across, swapped by the flip; pixels 4 to 6 are 0.5 to 0.75
  // upwards.
  EXPECT_EQ(Vec4(left, top, right, bottom), Vec4(0.75f, 0.75f, 0.25f, 0.5f));

  sprite->SetPivot({0, 0.5f});
  left = 0, top = 1, right = 2, bottom = 0;
  ExtensionsSprite::FixPosByPivot(*sprite, left, top, right, bottom);
  EXPECT_EQ(Vec4(left, top, right, bottom), Vec4(1, 1, 3, 0));
}

TEST(ExtensionsRigidbody2D, Pushes) {
  TestGame game;
  Ref<RigidBody2D> body = SceneObject::Create("Body")->Add<RigidBody2D>();
  auto push = [&](Vec2 position) {
    body->SetPosition(position);
    // VelocityChange adds to the present velocity, so the speed left from the push before must go
    // first.
    ExtensionsRigidbody2D::StopMotion(*body);
    ExtensionsRigidbody2D::AddExplosionForce(*body, 10, {0, 0}, 4, 0, ForceMode::VelocityChange);
    return body->Velocity();
  };
  // In the very centre there is no direction away from it, and the full push goes upwards. At 2 m
  // of a 4 m radius half of the 10 is left, and beyond the radius nothing.
  EXPECT_EQ(push({0, 0}), Vec2(0, 10));
  EXPECT_EQ(push({2, 0}), Vec2(5, 0));
  EXPECT_EQ(push({5, 0}), Vec2(0, 0));
  body->SetVelocity({30, 40});
  // The speed of 50 is cut to 5 by scaling both components by 0.1, which keeps the direction.
  ExtensionsRigidbody2D::LimitMaxSpeed(*body, 5);
  EXPECT_TRUE(NearlyEqual(body->Velocity(), Vec2(3, 4)));
}

TEST(ExtensionsCollider, ClonesOnlyItsOwnKind) {
  TestGame game;
  Ref<SceneObject> object = SceneObject::Create("Object");
  Ref<CapsuleCollider> from = object->Add<CapsuleCollider>(), to = object->Add<CapsuleCollider>();
  Ref<BoxCollider> box = object->Add<BoxCollider>();
  from->SetHeight(5);
  from->SetTrigger(true);
  ExtensionsCollider::CloneFrom(to, from);
  EXPECT_EQ(to->Height(), 5);
  EXPECT_TRUE(to->IsTrigger());

  ExtensionsCollider::CloneFrom(box, from);
  // With different kinds nothing is copied, not even the trigger flag that both of them have.
  EXPECT_FALSE(box->IsTrigger());
  EXPECT_EQ(game.CountLines("Không thể clone từ CapsuleCollider sang BoxCollider."), 1);
  ExtensionsCollider::CloneFrom(nullptr, from);
  EXPECT_EQ(game.CountLines("Source hoặc Target Collider là null."), 1);
}

// Gives each test a canvas over a 1000 x 500 screen with one panel on it. The constructor runs a
// frame, so the canvas has been through one before a test measures anything.
class CanvasExtensions : public testing::Test {
 protected:
  CanvasExtensions() {
    canvas = SceneObject::CreateRect("Canvas")->Add<Canvas>();
    panel = Rect("Panel", canvas->GetTransform());
    game.Frame();
  }
  static Ref<RectTransform> Rect(const char* name, Transform& parent) {
    return SceneObject::CreateRect(name, &parent)->GetRect();
  }
  // Must stay the first member: the scene objects are made in a game that exists already, and
  // members are destroyed in reverse order, so the references go before the game.
  TestGame game{{.width = 1000, .height = 500}};
  Ref<Canvas> canvas;
  Ref<RectTransform> panel;
};

TEST_F(CanvasExtensions, Rectangles) {
  ExtensionsRectTransform::StretchByParent(*panel);
  EXPECT_EQ(panel->Size(), Vec2(1000, 500));
  EXPECT_FLOAT_EQ(ExtensionsRectTransform::GetPixelPerUnit(*panel), 1);
  ExtensionsRectTransform::ResetLayout(*panel);
  EXPECT_EQ(panel->Size(), Vec2(100, 100));

  // Three corners are not a rectangle, so the panel keeps its 100 x 100.
  ExtensionsRectTransform::SetWorldCorners(*panel, {{0, 0}, {0, 5}, {5, 5}});
  EXPECT_EQ(panel->Size(), Vec2(100, 100));
  // ResetLayout above has put the anchors and the pivot in the middle, as SetWorldCorners
  // requires. One unit is one pixel here, so the screen corners can be compared with world
  // positions directly.
  ExtensionsRectTransform::SetWorldCorners(*panel, {{100, 50}, {100, 90}, {300, 90}, {300, 50}});
  ExpectNear(ExtensionsRectTransform::GetWorldBottomLeft(*panel), {100, 50, 0});
  ExpectNear(ExtensionsRectTransform::GetWorldTopRight(*panel), {300, 90, 0});
}

TEST_F(CanvasExtensions, CoversABoxOfTheWorld) {
  Ref<Camera> camera = SceneObject::Create("Camera")->Add<Camera>();
  camera->SetFieldOfView(90);
  // At 1 m the view is 2 m high, so the front face has 250 pixels a side.
  ExtensionsRectTransform::FitToWorldBounds(*panel, {{0, 0, 1.5f}, Vec3(0.5f)}, camera);
  // The nearer face decides the outline, as the one at 2 m looks half as large. Its 250 pixels lie
  // around the screen's middle at 500, 250: 500 - 125 = 375 and 250 - 125 = 125.
  ExpectNear(ExtensionsRectTransform::GetWorldBottomLeft(*panel), {375, 125, 0}, 0.1f);
  ExpectNear(ExtensionsRectTransform::GetWorldTopRight(*panel), {625, 375, 0}, 0.1f);
}

TEST_F(CanvasExtensions, AListOpensAtItsTopAndScrollsATargetToTheMiddle) {
  panel->SetSize({200, 100});
  Ref<RectTransform> content = Rect("Content", *panel);
  content->SetSize({200, 500});
  Ref<ScrollView> scroll = panel->Owner().Add<Parlex::UIScrollRectExtends>([&](ScrollView& made) {
    made.SetContent(content);
    made.SetInertia(false);
  });
  EXPECT_EQ(scroll->VerticalPosition(), 1) << "it opens at its top";
  Ref<RectTransform> target = Rect("Target", *content);
  target->SetSize({20, 20});
  target->SetAnchoredPosition({0, 100});
  ExtensionsScrollRect::ScrollToCenter(scroll, target, 0.5f);
  game.Seconds(0.6);
  // The target's middle is 250 + 100 = 350 above the content's bottom. To centre it, the window's
  // lower edge must be at 350 - 50 = 300, and of the 500 - 100 = 400 that can be scrolled that is
  // 0.75.
  EXPECT_NEAR(scroll->VerticalPosition(), 0.75f, 1e-3f);
  EXPECT_NEAR(target->Position().y, panel->Position().y, 0.5f);
}

}  // namespace
