#pragma once

#include "base/core/components/mono_cached.h"
#include "game/paint/field/paint_field.h"

namespace Game {

class PKB_Worker_Character;

enum class PKB_Worker_State { MoveToField = 0, Painting = 1 };
ENUM_NAMES(PKB_Worker_State, MoveToField, Painting)

// Goes to the open field with the fewest workers, wanders about on it for a while, and goes on to
// another.
class PKB_Worker : public MonoCached {
 public:
  static constexpr char kDriver[] = "[PKB_Worker_Driver]";
  static constexpr char kTickFailure[] = "[PKB_Worker] Tick lỗi ở worker";

  PKB_Worker_State State() const { return _state; }

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void Tick() override;

 private:
  using Zone = PKB_Field_PatrolZones::Zone;
  static Zone PickLeastCrowdedZone(const std::vector<Zone>& candidates);
  void LeaveZone();
  void PickNewField();
  void PickWanderPoint();

  float _arriveThreshold = 0.3f;                        // metres
  float _paintDurationMin = 8, _paintDurationMax = 20;  // seconds on one field
  float _wanderIntervalMin = 1.5f, _wanderIntervalMax = 3.5f;

  Ref<PKB_Worker_Character> _character;
  PKB_Worker_State _state = PKB_Worker_State::MoveToField;
  Zone _targetZone;
  Vec3 _targetPoint{0, 0, 0};
  float _stateTimer = 0, _wanderTimer = 0;
};

}  // namespace Game
