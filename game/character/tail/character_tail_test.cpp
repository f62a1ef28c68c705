/*
 * Plays scenes through the life of a tail: at rest it stays stretched out, behind a runner its
 * balls stay in order, on death it breaks up and on revival it returns. The steps build on each
 * other, as the 20 balls set before the run are the number expected back.
 */
#include "game/character/tail/character_tail.h"

#include "engine/scene/template.h"
#include "game/character/tail/character_tail_segment.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(CharacterTailTest, FollowsFallsApartAndGrowsBack) {
  Road game("scenes/World3.scene.json");
  Ref<CharacterTail> pets = game.Get<CharacterTail>("Pet/Tail");
  game.Seconds(1);
  game.Keep("tail_pet");
  EXPECT_EQ(pets->CurrentSegmentCount(), 4);
  const std::vector<Vec3> balls = pets->GetSegmentPositions(0);
  EXPECT_GT(glm::distance(balls.front(), balls.back()), 0.2f)
      << "it is a tail while it stands, too";
  for (const Ref<CharacterTailSegment>& ball : Scenes::FindAll<CharacterTailSegment>())
    EXPECT_TRUE(ball->GetInChildren<MeshRenderer>()->IsEnabled()) << "it is no scenery";

  Ref<SceneObject> file = Template::Load("characters/tail.template.json");
  // Parented to the runner so that the tail finds its event source above it.
  auto tail = Clone(file, {.parent = &Road::Runner()->GetTransform()})->Get<CharacterTail>();
  game.Frame();
  tail->SetSegmentCount(20);
  InputScript::Press(KeyCode::W);
  game.Seconds(1.5);
  game.Keep("tail_runner");
  InputScript::Release(KeyCode::W);
  std::vector<Vec3> places = tail->GetSegmentPositions(0);
  ASSERT_EQ(places.size(), 20u);
  for (size_t i = 1; i < places.size(); ++i) EXPECT_LT(places[i].z, places[i - 1].z + 0.1f) << i;

  int changes = 0;
  tail->EventSegmentCountChanged.Add(tail.Get(), [&] { ++changes; });
  Road::Runner()->Kill(Killer_Type::Other);
  // Balls break at 0, 0.1 and so on up to 0.5 seconds, which makes six of twenty.
  game.Seconds(0.55);
  EXPECT_EQ(tail->CurrentSegmentCount(), 14);  // one each tenth of a second
  // An index equal to the count is out of range and raises no event, so the count of changes below
  // isn't disturbed.
  EXPECT_EQ(tail->RemoveSegmentsFrom(14), 0);
  game.Seconds(1);
  EXPECT_EQ(tail->CurrentSegmentCount(), 0);  // the last ones together
  EXPECT_EQ(changes, 1);
  ASSERT_TRUE(game.Until([] { return !Road::Runner()->IsDead(); }, 5));
  game.Seconds(0.1);
  EXPECT_EQ(tail->CurrentSegmentCount(), 20);
}

}  // namespace
}  // namespace Game
