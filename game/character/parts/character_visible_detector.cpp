/*
 * Turns a renderer's changes of sight into EventVisibleChanged: true goes out at once, false from
 * a task that waits a frame and that a newer change cancels.
 */
#include "game/character/parts/character_visible_detector.h"

#include "engine/core/type_registry.h"
#include "engine/render/renderer.h"

namespace Game {

REGISTER_TYPE(Character_VisibleDetector, "Game.Character_VisibleDetector", Component);

void Character_VisibleDetector::OnCreate() {
  if (Ref<Renderer> renderer = Get<Renderer>())
    renderer->seenChanged.Add(this, &Character_VisibleDetector::OnSeen);
  _report = ReportUnseen();  // unless it comes into view
}

void Character_VisibleDetector::OnSeen(bool seen) {
  // Without this, a figure lost and seen again within a frame would be reported visible first and
  // then, wrongly, unseen.
  _report.Stop();
  if (seen)
    EventVisibleChanged.Raise(true);
  else
    _report = ReportUnseen();
}

Task<> Character_VisibleDetector::ReportUnseen() {
  co_await WaitNextFrame();
  EventVisibleChanged.Raise(false);
}

}  // namespace Game
