/*
 * Plays the obstacle course from start to end through simulated touches and key presses. The test
 * calls RunStage for one stage after another; RunStage picks the next goal and hands it to
 * RunTowards, which steers, asks IsJumpNeeded and lets one frame pass. The checkpoint index tells
 * when a stage is done.
 */
#include "game/side/obstacle_course/camera_manager.h"
#include "game/side/obstacle_course/character.h"
#include "game/side/obstacle_course/hazards.h"
#include "game/side/obstacle_course/obby_checkpoint.h"
#include "game/side/obstacle_course/obby_config.h"
#include "game/side/obstacle_course/obby_data.h"
#include "game/side/obstacle_course/player_obby.h"
#include "game/side/obstacle_course/result_win.h"
#include "game/testing/road.h"

namespace Obby {
namespace {

struct ObstacleCourseTest : testing::Test {
  ObstacleCourseTest() : game("scenes/ObstacleCourse.scene.json") { game.Seconds(1); }

  static Ref<Character> Player() { return Player_Obby::Character(); }
  static Vec3 Place() { return Player()->GetTransform().Position(); }
  static int Progress() { return EasyObby_Static::CheckpointIndex().Value(); }

  static bool IsDeadly(const Ref<Collider>& collider) {
    return collider->Owner().Tag() == GameConstants::TagKill;
  }
  // Before an edge, a wall, and what comes near and kills.
  static bool IsJumpNeeded(const Vec3& way) {
    LayerMask ground = Factory_Config_Obby::LayerMaskDefault();
    // The ray starts 0.5 above a point 0.45 ahead and is 1 long, so ground more than 0.5 below the
    // player's position counts as missing.
    if (!Physics::Raycast(Place() + way * 0.45f + kUp * 0.5f, -kUp, 1, ground)) return true;
    if (Physics::Raycast(Place() + kUp * 0.4f, way, 0.8f, ground)) return true;
    std::array<Ref<Collider>, 16> near;
    return std::ranges::any_of(Physics::OverlapSphere(Place() + way * 0.5f, 0.9f, near,
                                                      LayerMask::Everything(), Triggers::Include),
                               IsDeadly);
  }

  // One frame with the thumb on the stick, pushed towards a point.
  void RunTowards(const Vec3& goal) {
    const Vec2 kStick{153, 153};
    // The thumb goes down on the first call and stays down; later calls just move it.
    if (!std::exchange(_isOnStick, true)) {
      InputScript::TouchDown(1, kStick);
      game.Frame();
    }
    Vec3 way = goal - Place();
    way.y = 0;
    Vec3 camera = Player_Obby::Instance()->CameraManager()->CameraTransform().Forward();
    // Turns the world direction into one relative to the camera's flat heading. A goal straight
    // ahead of the camera gives (0, 0, 1), which moves the touch from (153, 153) to (153, 233).
    Vec3 push = glm::inverse(LookRotation({camera.x, 0, camera.z})) * Normalized(way);
    InputScript::TouchMove(1, kStick + Vec2(push.x, push.z) * 80.0f);
    if (Player()->IsGrounded() && IsJumpNeeded(Normalized(way))) InputScript::Tap(KeyCode::Space);
    game.Frame();
  }

  // Over the pieces of a stage, from one checkpoint to the next. False when the time is over.
  bool RunStage(int index, double limit) {
    Transform& stage = *game.Find("Stages")->GetTransform().Children()[static_cast<size_t>(index)];
    int piece = 0;
    for (double passed = 0; passed < limit; passed += 1.0 / 60) {
      // The index changes when a checkpoint is reached, so a change means that the stage is done.
      if (Progress() != index) return true;
      if (Player()->IsDead()) piece = 0;
      // Gathered anew in each frame, so that moving pieces are aimed at where they are now. Pieces
      // that kill or push are left out, and the next checkpoint comes last.
      std::vector<Vec3> goals;
      for (const Ref<Transform>& child : stage.Children())
        if (!child->Owner().GetInChildren<PlatformKill>() && !child->Owner().Get<AreaForce>())
          goals.push_back(child->Position());
      goals.push_back(EasyObby_StageManager::Checkpoint(index + 1)->GetTransform().Position());
      // The count can run past the list, and the checkpoint then stays the goal: with 5 pieces
      // there are 6 goals, and a count of 7 still takes index 5.
      Vec3 goal = goals[std::min(static_cast<size_t>(piece), goals.size() - 1)];
      Vec3 rest = goal - Place();
      if (std::hypot(rest.x, rest.z) < 0.8f) ++piece;
      RunTowards(goal);
    }
    return false;
  }

  Game::Road game;

 private:
  bool _isOnStick = false;
};

TEST_F(ObstacleCourseTest, APlayerRunsToTheEnd) {
  for (int stage = 0; stage < 9; ++stage) {
    EXPECT_TRUE(RunStage(stage, 40)) << "stage " << stage;
    game.Keep("obby_run_" + std::to_string(stage));
    // The index stands still after a stage that ran out of time, so the later stages couldn't be
    // judged.
    if (Progress() == stage) break;
  }
  game.Seconds(1.5);
  game.Keep("obby_win");
  EXPECT_TRUE(ResultWin::HasInstance());
}

}  // namespace
}  // namespace Obby
