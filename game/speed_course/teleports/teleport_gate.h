#pragma once

#include "game/speed_course/teleports/popup_gate.h"

namespace Game {

// The gate back to the stages that the player has reached. The choice is open while the player
// stands in it.
class ZTL_Teleport_Gate : public PopupGate {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnCollisionExitFunc(Ref<Character> character) override;

 protected:
  void OpenPopup() override;

 private:
  Ref<SceneObject> _root;  // shown in worlds that have stages
};

}  // namespace Game
