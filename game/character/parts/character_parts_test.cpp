#include "game/character/parts/character_item.h"
#include "game/character/parts/character_ragdoll.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct Course : Road {
  Course() : Road("scenes/World1.scene.json") { Seconds(2); }
  static Ref<Character_Skin> Figure() { return Runner()->Renderer()->Skin(); }
};

TEST(CharacterDeadTest, TheFigureFliesApartAndComesBackWhole) {
  Course game;
  Transform& root = *Course::Figure()->GetTransform().Parent();
  game.Keep("alive");
  Road::Runner()->Kill(Killer_Type::Other);
  game.Seconds(0.15);
  game.Keep("dead_1");
  game.Seconds(0.35);
  game.Keep("dead_2");
  EXPECT_FALSE(Course::Figure()->Owner().ActiveSelf());
  ASSERT_EQ(root.ChildCount(), 2);
  float widest = 0;
  for (const auto& part : root.Child(1).Owner().GetInChildren<Character_Ragdoll>()->GetParts())
    widest = std::max(widest, glm::distance(part.transform->Position(), root.Position()));
  EXPECT_GT(widest, 1);
  EXPECT_LT(widest, 20);

  ASSERT_TRUE(game.Until([] { return !Road::Runner()->IsDead(); }, 4));
  game.Frames(2);
  EXPECT_TRUE(Course::Figure()->Owner().ActiveSelf());
  EXPECT_EQ(root.ChildCount(), 1);
}

TEST(CharacterRagdollTest, FallsAndGetsUpInItsOldPose) {
  Course game;
  Ref<Transform> head = Course::Figure()->Renderer()->FindPart("Head");
  float standing = head->Position().y;
  Road::Runner()->OnHit();
  Course::Figure()->ActiveRagdollWithForce({3, 2, 0}, Road::RunnersPlace());
  game.Seconds(0.8);
  game.Keep("ragdoll");
  EXPECT_EQ(Road::Runner()->State(), Character_State::Ragdoll);
  EXPECT_LT(head->Position().y, standing - 0.3f);
  InputScript::Press(KeyCode::W);
  EXPECT_TRUE(game.Until([] { return Road::Runner()->State() == Character_State::Alive; }, 8));
  InputScript::Release(KeyCode::W);
  game.Seconds(1);
  EXPECT_NEAR(head->Position().y, standing, 0.15f);
}

TEST(CharacterSkinTest, WhatLiesOverItsLooksComesOffAgain) {
  Course game;
  Ref<Character_Skin> figure = Course::Figure();
  const std::vector<Shared<Material>> own = figure->Renderer()->SharedMaterials();
  figure->SetStealthAlphaImmediate(0.4f);
  figure->SetColorOverride(Color::Green);
  EXPECT_FALSE(figure->Renderer()->Block().IsEmpty());
  figure->SetFreezeEffect(true);
  figure->ClearColorOverride();
  figure->SetFreezeEffect(false);
  figure->Stealth(true, 0.2f);
  game.Seconds(0.3);
  EXPECT_TRUE(figure->Renderer()->Block().IsEmpty());
  EXPECT_EQ(figure->Renderer()->SharedMaterials(), own);
}

}  // namespace
}  // namespace Game
