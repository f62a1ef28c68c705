/*
 * Checks the transform helpers on small scenes built inside a TestGame, which each test creates
 * first. One test follows a single child through a chain of changes, so its expected values build
 * on the calls before them. The other sorts, walks and empties a parent, and its later steps use
 * the sorted order.
 */
#include "base/ui/extensions/extensions_transform.h"

#include <gtest/gtest.h>

#include "engine/testing/test_game.h"

namespace {

std::vector<std::string> Names(const Transform& transform) {
  std::vector<std::string> names;
  for (const auto& child : transform.Children()) names.push_back(child->Owner().Name());
  return names;
}

TEST(ExtensionsTransform, OneComponentAtATime) {
  TestGame game;
  Transform& parent = SceneObject::Create("Parent")->GetTransform();
  Transform& child = SceneObject::Create("Child", &parent)->GetTransform();
  parent.SetPosition({10, 0, 0});

  // World x 1 under a parent at x 10 is local x -9.
  ExtensionsTransform::SetXZ(child, 1, 3);
  EXPECT_EQ(child.LocalPosition(), Vec3(-9, 0, 3));
  ExtensionsTransform::SetLocalY(child, 2);
  ExtensionsTransform::TranslateX(child, 1);
  EXPECT_EQ(child.Position(), Vec3(2, 2, 3));
  EXPECT_EQ(ExtensionsTransform::YZ(child), Vec3(0, 2, 3));

  ExtensionsTransform::SetScale(child, 3);
  ExtensionsTransform::ScaleByXY(child, 2);
  EXPECT_EQ(child.LocalScale(), Vec3(6, 6, 3));
  ExtensionsTransform::ScaleByXYZ(child, 2);  // sets
  EXPECT_EQ(child.LocalScale(), Vec3(2));

  ExtensionsTransform::SetRotationY(child, -90);
  EXPECT_NEAR(ExtensionsTransform::EulersAngleY(child), 270, 1e-3f);
}

TEST(ExtensionsTransform, Children) {
  TestGame game;
  Transform& root = SceneObject::Create("Root")->GetTransform();
  for (const char* name : {"b", "C", "a", "B"}) SceneObject::Create(name, &root);
  ExtensionsTransform::SortAlphabetically(root);
  EXPECT_EQ(Names(root), (std::vector<std::string>{"a", "b", "B", "C"}));
  // After sorting, child 0 is a, so the walk should meet below right after it and before b.
  SceneObject::Create("below", &root.Child(0));

  std::string visited;
  ExtensionsTransform::RecursiveAction(root,
                                       [&](Transform& at) { visited += at.Owner().Name() + " "; });
  EXPECT_EQ(visited, "Root a below b B C ");

  ExtensionsTransform::SetActiveChildren(root, false);
  EXPECT_FALSE(root.Child(3).Owner().ActiveSelf());
  ExtensionsTransform::DestroyChildren(root);
  // The children stay attached until a frame runs, so the count drops only after Frame.
  EXPECT_EQ(root.ChildCount(), 4);
  game.Frame();
  EXPECT_EQ(root.ChildCount(), 0);
  SceneObject::Create("late", &root);
  ExtensionsTransform::DestroyChildrenImmediate(root);
  EXPECT_EQ(root.ChildCount(), 0);
}

}  // namespace
