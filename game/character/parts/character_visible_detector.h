#pragma once

#include "engine/core/task.h"
#include "engine/scene/component.h"

namespace Game {

// Beside a figure's renderer: reports whether any camera sees it. A loss of sight is reported one
// frame later.
class Character_VisibleDetector : public Component {
 public:
  Event<bool> EventVisibleChanged;

  void OnCreate() override;

 private:
  void OnSeen(bool seen);
  Task<> ReportUnseen();

  Task<> _report;
};

}  // namespace Game
