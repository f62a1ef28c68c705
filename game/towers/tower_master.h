#pragma once

#include "engine/core/run_static.h"
#include "engine/core/task.h"
#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "game/presentation/ui/announcement_coundown.h"
#include "game/shell/shell_events.h"

namespace Game {

// Opens a tower: the camera flies up along it, then the climb begins.
class Tower_Master : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  Task<> ShowTower();
  void OnCutSceneStart(const Event_CutScene_Start*) { ShowViews(false); }
  void OnCutSceneComplete(const Event_CutScene_Complete*) { ShowViews(true); }
  static void ShowViews(bool on);

  std::vector<Ref<Transform>> _cameraPath;
  Ref<Announcement_Coundown> _countdown;  // runs while the camera flies
  Tween _tween;
};

// Marks the place of a tower where a climb is handed in.
class Tower_Submit : public Component {
 public:
  void OnCreate() override;
};

class Tower_Static {
 public:
  static Ref<Tower_Submit>& TowerSubmit() { return *s_towerSubmit; }  // the last one created

 private:
  static inline RunStatic<Ref<Tower_Submit>> s_towerSubmit;
};

}  // namespace Game
