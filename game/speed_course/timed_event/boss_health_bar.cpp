/*
 * Shows the boss's remaining health while the timed event runs. Health and phase are polled from
 * ZTL_Static about five times a second, and only while the root object is active, so the start and
 * end handlers turn the polling on and off through that object. The phase lines are rebuilt from
 * the config at each start, as thresholds may differ between events.
 */
#include "game/speed_course/timed_event/boss_health_bar.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/scene/rect_transform.h"
#include "game/presentation/localize/game_constants.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_BossHpBar, "Game.ZTL_MinigameEvent_BossHpBar", Component);

constexpr float kUiTickInterval = 0.2f;  // seconds

void ZTL_MinigameEvent_BossHpBar::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_fillHp", _fillHp);
  fields("_txtTime", _txtTime);
  fields("_phaseLineContainer", _phaseLineContainer);
  fields("_phaseLinePrefab", _phaseLinePrefab);
  fields("_colorPhase0", _colorPhase0);
  fields("_colorPhase1", _colorPhase1);
  fields("_colorPhase2", _colorPhase2);
}

void ZTL_MinigameEvent_BossHpBar::OnStart() {
  // Hidden before the base start runs, so this can't undo anything that start makes visible.
  _root->SetActive(false);
  ZTL_MinigameEvent_Part::OnStart();
}

void ZTL_MinigameEvent_BossHpBar::OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) {
  // No real percentage is -1, so the first refresh writes the text even if the value equals the
  // last one shown.
  _lastPercent = -1;
  _root->SetActive(true);
  ClearPhaseLines();
  SpawnLine(config->Phase1HpThreshold);
  SpawnLine(config->Phase2HpThreshold);
}

void ZTL_MinigameEvent_BossHpBar::OnEventEnd() {
  _root->SetActive(false);
  ClearPhaseLines();
}

void ZTL_MinigameEvent_BossHpBar::OnUpdate() {
  if (!_root->ActiveSelf()) return;
  _tickTimer += Clock::Delta();
  if (_tickTimer < kUiTickInterval) return;
  _tickTimer = 0;
  UpdateUI();
}

void ZTL_MinigameEvent_BossHpBar::UpdateUI() {
  const float health = ZTL_Static::Now().MinigameEventBossHpPercent.Value();
  const int phase = ZTL_Static::Now().MinigameEventBossPhase.Value();
  _fillHp->SetFillAmount(health);
  _fillHp->SetColor(phase == kLastBossPhase ? _colorPhase2
                    : phase == 1            ? _colorPhase1
                                            : _colorPhase0);
  // Rounded up, so a boss that is barely alive doesn't read 0%: a health of 0.004 gives 0.4, shown
  // as 1%.
  const int percent = static_cast<int>(std::ceil(Clamp01(health) * 100));
  // The exchange stores the new percentage and returns the old one, so the text is rebuilt only
  // when the whole number changes.
  if (_txtTime && std::exchange(_lastPercent, percent) != percent)
    _txtTime->SetContent(GameConstants::MsgZtlRemain(std::to_string(percent) + "%"));
}

// ---- Where the phases begin

void ZTL_MinigameEvent_BossHpBar::SpawnLine(float share) {
  // A threshold of 0 or 1 would put the line on the edge of the bar, so it gets none.
  if (share <= 0 || share >= 1 || !_phaseLineContainer || !_phaseLinePrefab) return;
  Ref<RectTransform> line = ExtensionsGameObject::Create(_phaseLinePrefab, _phaseLineContainer);
  line->Owner().SetActive(true);
  // Both anchors share one x, which ties the line to that fraction of the container's width: 0.3
  // puts it 30% of the way along, whatever the width.
  line->SetAnchors({share, 0}, {share, 1});
  line->SetAnchoredPosition({0, 0});
  _spawnedLines.push_back(line);
}

void ZTL_MinigameEvent_BossHpBar::ClearPhaseLines() {
  for (const Ref<RectTransform>& line : _spawnedLines)
    if (line) Destroy(Ref<SceneObject>(&line->Owner()));
  _spawnedLines.clear();
}

}  // namespace Game
