/*
 * Gives typed, static access to one saved block. Accessors for single values dereference a cell
 * and rely on Init having made it, while those with a key make a missing entry on the way. The
 * references lead to the stored values themselves, so callers change progress with SetValue and
 * the block needs no setters.
 */
#pragma once

#include "base/core/data/data_block.h"
#include "game/shell/save/trail_data.h"
#include "game/shell/save/zoomtile_key_type.h"
#include "game/shell/save/zoomtile_types.h"

namespace Game {

// The player's progress on the speed course.
class Data_Zoomtile : public Parlex::DataBlock<Data_Zoomtile> {
 public:
  template <class T>
  using Value = Parlex::DataValue<T>;

  // A further value of this kind also needs its line in Describe, to be saved, and in Init, so
  // that there is a cell to dereference.
  static Value<int>& Level() { return *Instance()._level; }
  static Value<double>& LevelPoint() { return *Instance()._levelPoint; }  // towards the next level
  static Value<double>& SpeedLogic() { return *Instance()._speedLogic; }  // all speed ever gained
  static Value<int>& RebirthLevel() { return *Instance()._rebirthLevel; }
  static Value<int>& RebirthPoorCount() { return *Instance()._rebirthPoorCount; }
  static Value<ZTL_Key_Type>& KeyEquipped() { return *Instance()._keyEquipped; }
  static Value<std::string>& TrailEquipped() { return *Instance()._trailEquipped; }  // empty: none
  static Value<int>& TutorialPhase() { return *Instance()._tutorialPhase; }
  static Value<bool>& IsTutorialCompleted() { return *Instance()._isTutorialCompleted; }
  static Value<bool>& IsWorldGateGuideCompleted() { return *Instance()._isWorldGateGuideCompleted; }
  static Value<int>& LastWorldID() { return *Instance()._lastWorldID; }

  // Made when first asked for.
  static ZTL_Trail_Data& GetTrail(const std::string& name) { return Instance()._trail[name]; }
  // Reading through these inserts: a key, treadmill or world not seen before is added with false
  // or 0.
  static Value<bool>& GetKey(ZTL_Key_Type type);
  static Value<bool>& GetTreadmillUnlocked(ZTL_Treadmill_Type type);
  static Value<int>& GetTeleport(int worldID);  // highest checkpoint entered there, plus one
  static Value<bool>& GetWorldUnlocked(int worldID);
  static Value<int>& GetMaxCheckpointLogged(int worldID);

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  template <class T>
  using Cell = Parlex::DataCell<T>;

  // Init fills in these cells, so the accessors above must not be used before it has run.
  Cell<int> _level;
  Cell<double> _levelPoint, _speedLogic;
  Cell<int> _rebirthLevel, _rebirthPoorCount;
  // Holds plain objects and not cells, so unlocking a trail raises no change event; whoever shows
  // trails has to refresh the view.
  std::map<std::string, ZTL_Trail_Data> _trail;
  Cell<std::string> _trailEquipped;
  std::map<ZTL_Key_Type, Cell<bool>> _key;
  Cell<ZTL_Key_Type> _keyEquipped;
  std::map<ZTL_Treadmill_Type, Cell<bool>> _treadmillUnlocked;
  std::map<int, Cell<int>> _teleport;
  // Whether a world is unlocked, by its ID; an ID without an entry counts as locked.
  std::map<int, Cell<bool>> _world;
  std::map<int, Cell<int>> _maxCheckpointLogged;
  Cell<int> _lastWorldID, _tutorialPhase;
  Cell<bool> _isTutorialCompleted, _isWorldGateGuideCompleted;
};

}  // namespace Game
