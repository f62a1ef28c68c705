#pragma once

#include "base/core/data/data_block.h"
#include "game/shell/minigame/minigame_type.h"

namespace Game {

// How far the player has come on one obstacle course.
class ObbyData {
 public:
  static constexpr int kNotStarted = -1;  // or just completed

  // The highest checkpoint of this run.
  Parlex::DataValue<int>& CheckpointIndex() { return EnsureCell(_checkpointIndex, kNotStarted); }
  bool IsCompleted() const { return _isCompleted; }

  void Complete();
  void ResetProgress(int index);

  void Describe(Fields& fields);

 private:
  Parlex::DataCell<int> _checkpointIndex;
  bool _isCompleted = false;
};

class ObbyDataBlock : public Parlex::DataBlock<ObbyDataBlock> {
 public:
  static ObbyData* Get(Minigame_Type type);  // none unless it is an obstacle course

  void Describe(Fields& fields) override { fields("_obbyEasy", _obbyEasy); }

 private:
  ObbyData _obbyEasy;
};

}  // namespace Game

namespace Obby {

// The progress on the course that is being played. Throws in minigames without one.
class EasyObby_Static {
 public:
  static Game::ObbyData& Data();
  static Parlex::DataValue<int>& CheckpointIndex() { return Data().CheckpointIndex(); }
  static int CheckpointCount();
};

}  // namespace Obby
