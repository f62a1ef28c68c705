#pragma once

#include "engine/scene/component.h"
#include "game/speed_course/course_events.h"

namespace Game {

// Where a step of the tutorial leads. Of two for the same step the first one counts.
class ZTL_Tutorial_Phase : public Component {
 public:
  static Ref<Transform> Get(int phase);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  int _phase = 1;
  Ref<Transform> _entry;
};

// Leads a new player to the finish, back to a stage, and to the finish again at a higher level. The
// steps in between belong to others: the choice of a stage, the recommended level and the zoom.
class ZTL_Tutorial : public Component {
 public:
  static constexpr int PHASE4_LEVEL_REQUIRED = 5;

  void OnCreate() override;
  void OnStart() override { CheckAndProcess(); }

 private:
  void CheckAndProcess();
  void TryShowPhase4Arrow();
  void NextPhase();
  void OnFinish(const Event_ZTL_ReturnBackWithReward* event);
  void OnProgress(const int&) { TryShowPhase4Arrow(); }

  bool _phase4ArrowShown = false;
};

}  // namespace Game
