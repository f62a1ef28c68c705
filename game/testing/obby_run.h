#pragma once

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/physics/physics.h"
#include "engine/scene/frame_loop.h"
#include "game/obstacle_course/camera_manager.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/easy_obby_ai.h"
#include "game/obstacle_course/hazards.h"
#include "game/obstacle_course/obby_checkpoint.h"
#include "game/obstacle_course/obby_config.h"
#include "game/obstacle_course/obby_data.h"
#include "game/obstacle_course/player_obby.h"
#include "game/testing/road.h"

namespace Obby {

// Runs the obstacle course with a thumb on the stick.
class ObbyRun {
 public:
  explicit ObbyRun(Game::Road& road) : _game(road) {}

  static Ref<Character> Player() { return Player_Obby::Character(); }
  static Vec3 Place() { return Player()->GetTransform().Position(); }
  static int Progress() { return EasyObby_Static::CheckpointIndex().Value(); }
  int Deaths() const { return _deaths; }

  // One frame with the thumb on the stick, pushed towards a point.
  void Towards(const Vec3& goal, bool isCareful = true) {
    const Vec2 kStick{153, 153};
    if (!std::exchange(_isOnStick, true)) {
      InputScript::TouchDown(1, kStick);
      _game.Frame();
    }
    Vec3 way = Normalized(ProjectOnPlane(goal - Place(), kUp));
    Vec3 ahead = Player_Obby::Instance()->CameraManager()->CameraTransform().Forward();
    Vec3 push = glm::inverse(LookRotation(ProjectOnPlane(ahead, kUp))) * way;
    Move move = isCareful && Player()->IsGrounded() ? Choose(way) : Move::Run;
    const bool isWedged =
        !Player()->IsGrounded() && glm::length(Player()->Motor()->BaseVelocity()) < 0.01f;
    if (isWedged) move = Move::Jump;
    if (move == Move::Jump) InputScript::Tap(KeyCode::Space);
    if (move == Move::Wait) push = {0, 0, 0};
    InputScript::TouchMove(1, kStick + Vec2(push.x, push.z) * 80.0f);
    _game.Frame();
  }

  // Runs from piece to piece of a stage to the next checkpoint. Returns false when the time is over
  // or an ad comes.
  bool Stage(int index, double limit = 90) {
    Ref<Transform> stage =
        _game.Find("Stages")->GetTransform().Children()[static_cast<size_t>(index)];
    Ref<Game::AI_Waypoint> start = stage->Owner().Get<EasyObby_Stage>()->AIWaypoints().front();
    std::vector<Ref<Transform>> goals{&start->GetTransform()};
    for (const Ref<Transform>& piece : stage->Children()) {
      const SceneObject& object = piece->Owner();
      bool isOnTheWay = !object.GetInChildren<PlatformKill>() && !object.Get<AreaForce>() &&
                        !object.Get<Game::AI_Waypoint>();
      if (isOnTheWay) goals.push_back(piece);
    }
    goals.push_back(&EasyObby_StageManager::Checkpoint(index + 1)->GetTransform());
    size_t next = 0;
    int deaths = 0;
    for (double passed = 0; passed < limit && Progress() == index && !FrameLoop::IsSuspended();
         passed += 1.0 / 60) {
      if (Player()->IsDead()) {
        next = 0;
        ++_deaths;
        LetGo();
        _game.Seconds(2 + 1.5 * ++deaths);        // or it would meet the same ball again, in step
        if (Parlex::PopupManager::Count() > 0) {  // the offer to skip the stage
          InputScript::Tap(KeyCode::Escape);
          _game.Seconds(0.5);
        }
      }
      Vec3 rest = goals[next]->Position() - Place();
      if (std::hypot(rest.x, rest.z) < 0.8f && next + 1 < goals.size()) ++next;
      Towards(goals[next]->Position());
    }
    return Progress() != index;
  }
  void LetGo() {
    InputScript::TouchUp(1);
    _isOnStick = false;
  }

 private:
  // What a careful person does: jumps before edges, walls without a ladder and what comes near and
  // kills, but waits at an edge as long as there is nothing to land on.
  enum class Move { Run, Jump, Wait };
  static Move Choose(const Vec3& way) {
    LayerMask ground = Factory_Config_Obby::LayerMaskDefault(), ladder = LayerMask::Of({"Ladder"});
    auto isGround = [&](float ahead, float above, float below) {
      return Physics::Raycast(Place() + way * ahead + kUp * above, -kUp, above + below, ground)
          .has_value();
    };
    std::optional<RayHit> wall = Physics::Raycast(Place() + kUp * 0.4f, way, 0.8f, ground | ladder);
    if (wall) return ladder.Has(wall->collider->Owner().Layer()) ? Move::Run : Move::Jump;
    if (!isGround(0.45f, 0.5f, 0.5f)) return isGround(3.2f, 2, 2) ? Move::Jump : Move::Wait;
    std::array<Ref<Collider>, 16> near;
    bool isDeadlyNear = std::ranges::any_of(
        Physics::OverlapSphere(Place() + way * 0.5f, 0.9f, near, LayerMask::Everything(),
                               Triggers::Include),
        [](const auto& other) { return other->Owner().Tag() == GameConstants::TagKill; });
    return isDeadlyNear ? Move::Jump : Move::Run;
  }

  Game::Road& _game;
  bool _isOnStick = false;
  int _deaths = 0;
};

}  // namespace Obby
