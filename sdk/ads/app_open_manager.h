#pragma once

#include "engine/scene/component.h"

namespace Welkor {

// Asks for a full-screen ad when the player comes back to the game, and once during the splash.
class WelkorAppOpenManager : public Component {
 public:
  static Ref<WelkorAppOpenManager> Instance();

  void CheckShowAppOpenFirst();  // call it when an ad has loaded

  void OnCreate() override;
  void OnPause(bool isPaused) override;
};

}  // namespace Welkor
