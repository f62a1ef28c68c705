/*
 * Declares the boss's health bar, a part of the timed event that creates its phase lines at the
 * start, refreshes on a timer and removes the lines at the end.
 */
#pragma once

#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "game/speed_course/timed_event/event_part.h"

namespace Game {

// The boss's health, with a line at each phase.
class ZTL_MinigameEvent_BossHpBar : public ZTL_MinigameEvent_Part {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnUpdate() override;

 protected:
  void OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) override;
  void OnEventEnd() override;

 private:
  void UpdateUI();
  void SpawnLine(float share);
  void ClearPhaseLines();

  Ref<SceneObject> _root;
  Ref<Image> _fillHp;
  Ref<::Text> _txtTime;  // what is left, in percent
  Ref<Transform> _phaseLineContainer;
  Ref<RectTransform> _phaseLinePrefab;
  Color _colorPhase0{0.2f, 0.8f, 0.2f, 1}, _colorPhase1{1, 0.6f, 0, 1},
      _colorPhase2{0.9f, 0.15f, 0.15f, 1};

  float _tickTimer = 0;
  // The percentage last written to the text; -1 forces the next write.
  int _lastPercent = -1;
  // Created by SpawnLine and owned here, so ClearPhaseLines must destroy them.
  std::vector<Ref<RectTransform>> _spawnedLines;
};

}  // namespace Game
