#pragma once

#include <functional>
#include <string>

#include "engine/core/event.h"

// The developer's panel above everything: the last log lines, what a frame costs, and buttons
// that features add by name. It exists only while the developer switch is on; F1 opens and closes
// it.
class DebugPanel {
 public:
  static bool Initialise();  // false, and nothing happens, without the developer switch
  static void Show();
  static void Hide();
  static bool IsShown();
  static Event<bool>& ShownChanged();

  static void AddButton(const std::string& name, std::function<void()> press);  // replaces old ones
  static void RemoveButton(const std::string& name);
  static bool Press(const std::string& name);  // as a click on it would; false for an unknown one

  static bool HasPointer();  // the pointer is on the panel and not for the game
};
