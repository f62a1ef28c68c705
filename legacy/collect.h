#pragma once

#include <functional>

#include "base/ui/animation/animation_sequence_steps.h"
#include "legacy/components.h"

// Rewards fly to the place where they are counted: a handful of items appears one after another,
// each goes its authored way, and the destination raises an event for every arrival.
//   YCollectHelper::Spawn(coins, 250, chest.Position(), [] { ... });
namespace Yarnkit {

class YCollectItem;
class YCollectStep;

class YCollectConfig : public Asset {
 public:
  const Ref<SceneObject>& SpawnPrefab() const { return _spawnPrefab; }
  float SpawnDuration() const { return _spawnDuration; }
  const std::vector<Owned<YCollectStep>>& Steps() const { return _steps; }

  int GetSpawnCount(int inputCount) const;  // how many items show this amount
  Vec3 SpawnPosition(int item) const;       // near the place where the items start

  void Describe(Fields& fields) override;

 private:
  Ref<SceneObject> _spawnPrefab;
  float _spawnDuration = 0.5f;  // from the first item to the last
  std::vector<Vec3> _spawnSamplePositions;
  std::vector<int> _spawnCountInput, _spawnCountOutput;  // a table; linear in between
  std::vector<Owned<YCollectStep>> _steps;               // what every item does
};

// Receives the items of one configuration while it is enabled; the latest one gets them all.
class YCollectDestination : public MonoCached {
 public:
  Event<int> eventReturnBegin;  // the amount that is on its way
  Event<float> eventReturn;     // the share that has arrived
  Event<> eventReturnEnd;

  Vec3 Position() const;
  void ReturnBegin(int valueCount, int spawnCount);
  void Return();
  void TakeBack(int spawnCount);  // these won't arrive any more
  void ReturnEnd();

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  template <class... Args>
  void Raise(Event<Args...>& event, std::type_identity_t<Args>... args);

  Ref<Transform> _target;  // none: its own
  Shared<YCollectConfig> _config;
  int _returnExpect = 0, _returnCount = 0;
};

class YCollectDestinationHelper {
 public:
  static Ref<YCollectDestination> Get(const Shared<YCollectConfig>& config);
};

class YCollectHelper {
 public:
  static void Spawn(const Shared<YCollectConfig>& config, int count, const Vec3& spawnPosition,
                    std::function<void()> onComplete = {});
};

// ---- What an item does

class YCollectStep : public Object {
 public:
  virtual void Apply(YCollectItem&, const Sequence&) {}
};

class YCollectStepInterval : public YCollectStep {
 public:
  void Apply(YCollectItem&, const Sequence& sequence) override {
    sequence.AppendInterval(_duration);
  }
  void Describe(Fields& fields) override { fields("_duration", _duration); }

 private:
  float _duration = 0;
};

class YCollectStepAction : public YCollectStep {
 public:
  void Apply(YCollectItem& item, const Sequence& sequence) override {
    _timing.AddTo(sequence, GetTween(item));
  }
  void Describe(Fields& fields) override { _timing.Describe(fields); }

 protected:
  virtual Tween GetTween(YCollectItem&) { return {}; }
  float Duration() const { return _timing.Duration(); }

 private:
  Parlex::StepTiming _timing;
};

class YCollectStepActionScale : public YCollectStepAction {
 public:
  void Describe(Fields& fields) override;

 protected:
  Tween GetTween(YCollectItem& item) override;

 private:
  Vec3 _value{1, 1, 1};
};

// Moves an item to its place beside the others, or to the destination.
class YCollectStepActionMove : public YCollectStepAction {
 public:
  enum class Journey { Spawn = 0, Return = 1 };

  void Describe(Fields& fields) override;

 protected:
  struct Way {
    Vec3 start, end;  // below the parent for Spawn, in the world for Return
  };
  Way WayOf(YCollectItem& item) const;
  Tween GetTween(YCollectItem& item) override;

  Journey _journey = Journey::Spawn;

 private:
  bool _startAtCenter = false;
  Vec3 _startOffset{0, 0, 0};  // below the parent, times the world units per unit of its canvas
};
ENUM_NAMES_IN_CLASS(YCollectStepActionMove::Journey, Spawn, Return)

class YCollectStepActionMoveStraight : public YCollectStepActionMove {};

class YCollectStepActionMovePath : public YCollectStepActionMove {
 public:
  void Describe(Fields& fields) override;

 protected:
  Tween GetTween(YCollectItem& item) override;

 private:
  PathType _pathType = PathType::Linear;
  std::vector<Vec3> _points;  // shares of the way
};

// Belongs on the template of a flying item.
class YCollectItem : public MonoCached {
 public:
  const Ref<YCollectDestination>& Destination() const { return _destination; }
  void Construct(const YCollectConfig& config, const Ref<YCollectDestination>& destination);
  void OnDestroy() override;

 private:
  Ref<YCollectDestination> _destination;  // none once it has arrived
  Sequence _sequence;
};

}  // namespace Yarnkit
