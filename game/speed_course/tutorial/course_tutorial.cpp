/*
 * Runs the arrow steps of the tutorial from the saved phase number. Markers in the scene register
 * where a step leads, and ZTL_Tutorial looks them up when it starts, when the level or phase
 * changes and when the player returns from the finish. A marker has to be registered before its
 * arrow is asked for, since ShowArrowToPhase does nothing without a target. Phases 1 and 4 are
 * ended here, in OnFinish.
 */
#include "game/speed_course/tutorial/course_tutorial.h"

#include <map>

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/window.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/presentation/ui/quest_target_arrow_guide.h"
#include "game/shell/currency_events.h"
#include "game/shell/save/data_currency.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Tutorial_Phase, "Game.ZTL_Tutorial_Phase", Component);
REGISTER_TYPE(ZTL_Tutorial, "Game.ZTL_Tutorial", Component);

// ---- Where the steps lead

static RunStatic<std::map<int, Ref<Transform>>> s_phases;

Ref<Transform> ZTL_Tutorial_Phase::Get(int phase) {
  auto found = s_phases->find(phase);
  return found == s_phases->end() ? nullptr : found->second;
}

void ZTL_Tutorial_Phase::Describe(Fields& fields) {
  fields("_phase", _phase);
  fields("_entry", _entry);
}

void ZTL_Tutorial_Phase::OnCreate() {
  // Without an entry the marker's own place is the target. try_emplace leaves an existing target
  // as it is.
  s_phases->try_emplace(_phase, _entry ? _entry : Ref(&GetTransform()));
}

void ZTL_Tutorial_Phase::OnDestroy() {
  // A second marker for the same phase may go away first; comparing the targets keeps it from
  // removing the one that counts.
  if (Get(_phase) == (_entry ? _entry : Ref(&GetTransform()))) s_phases->erase(_phase);
}

// ---- The steps

constexpr double kCupsForAStage = 5;

static void ShowArrowToPhase(int phase, const Vec3& startOffset, const Vec3& endOffset,
                             bool stopOnReach = true) {
  Ref<Character> character = GameStatic::PlayersCharacter();
  Ref<Transform> target = ZTL_Tutorial_Phase::Get(phase);
  if (!character || !target) return;
  QuestTargetArrowGuide::PointTo(&character->GetTransform(), target,
                                 {.startOffset = startOffset,
                                  .endOffset = endOffset,
                                  .reachThreshold = 2.25f,
                                  .localScale = 1,
                                  .stopOnReach = stopOnReach});
}

// The step waits until there is a stage to go back to, which a new world lacks.
static bool HasReachedAStage() {
  const auto* stages = Factory_Zoomtile::GetTeleports(ZTL_Static::Now().WorldID.Value());
  // A world without a list of stages counts as one where none was reached.
  return stages && std::ranges::any_of(*stages, &ZTL_Teleport_Asset::IsUnlocked);
}

// Gives the player what is missing for the first stage of World 1.
static void GrantCupsForAStage() {
  Parlex::DataValue<double>& cups = Data_Currency::Cup();
  const double missing = kCupsForAStage - cups.Value();
  // With 3 cups, 2 are missing: the balance becomes 5 and the event carries 2. With 5 or more
  // nothing changes, so repeated calls don't pile up cups.
  if (missing <= 0) return;
  cups.SetValue(kCupsForAStage);
  Parlex::StaticBus<Event_Currency_Spread_Start>::Post(
      {.type = Currency_Type::Cup,
       .amount = missing,
       .startPosition = Vec3(Vec2(Window::Size()) * 0.5f, 0),
       .useBackground = false,
       .renderCount = -1,
       .mode = Currency_Spread_Mode::SpreadOut,
       .startIsWorldPos = false,
       .itemScale = 1});
}

void ZTL_Tutorial::OnCreate() {
  // Leaves before subscribing, so a finished tutorial reacts to nothing.
  if (Data_Zoomtile::IsTutorialCompleted().Value()) return Destroy(Ref<Component>(this));
  Parlex::StaticBus<Event_ZTL_ReturnBackWithReward>::Subscribe(this, &ZTL_Tutorial::OnFinish);
  Data_Zoomtile::Level().OnValueChanged.Add(this, &ZTL_Tutorial::OnProgress);
  // Both values are watched because either may come last: phase 4 can begin at a high level, or
  // the level can rise during phase 4.
  Data_Zoomtile::TutorialPhase().OnValueChanged.Add(this, &ZTL_Tutorial::OnProgress);
}

void ZTL_Tutorial::CheckAndProcess() {
  switch (Data_Zoomtile::TutorialPhase().Value()) {
    case 1: return ShowArrowToPhase(1, {0, 0.75f, 0}, {0, 0.75f, 0});
    case 2:
      if (!HasReachedAStage()) return;
      ShowArrowToPhase(2, {0, 0.75f, 0.25f}, {0, 0, 0}, false);  // stays until a stage is chosen
      return GrantCupsForAStage();
    case 4: return TryShowPhase4Arrow();
    default: return;
  }
}

void ZTL_Tutorial::TryShowPhase4Arrow() {
  // Level 4 still waits and level 5 shows the arrow. The flag keeps further level changes from
  // starting it again.
  if (_phase4ArrowShown || Data_Zoomtile::TutorialPhase().Value() != 4 ||
      Data_Zoomtile::Level().Value() < PHASE4_LEVEL_REQUIRED)
    return;
  _phase4ArrowShown = true;
  ShowArrowToPhase(4, {0, 0.75f, 0.25f}, {0, 0.75f, 0});
}

void ZTL_Tutorial::OnFinish(const Event_ZTL_ReturnBackWithReward* event) {
  // Other characters return from the finish as well and must not move the lesson on.
  if (!event->character || !event->character->IsPlayer()) return;
  int phase = Data_Zoomtile::TutorialPhase().Value();
  if (phase == 4 && _phase4ArrowShown) QuestTargetArrowGuide::Hide();
  // In phase 4 a finish counts only after the arrow was shown, so one below the required level
  // leaves the phase at 4.
  if (phase == 1 || (phase == 4 && _phase4ArrowShown)) return NextPhase();
  CheckAndProcess();  // shows the way again if the player went to the finish instead
}

void ZTL_Tutorial::NextPhase() {
  // Called in phases 1 and 4, so it leads to 2, where the way to the stages is shown at once, or
  // to 5, which has no arrow.
  Data_Zoomtile::TutorialPhase().SetValue(Data_Zoomtile::TutorialPhase().Value() + 1);
  CheckAndProcess();
}

}  // namespace Game
