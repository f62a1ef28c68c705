#pragma once

#include "game/speed_course/teleports/popup_gate.h"

namespace Game {

// The gate to the other worlds: the player who runs into it chooses one.
class ZTL_World_Teleport_Trigger : public PopupGate {
 public:
  static Ref<Transform> Instance();  // where the guide to the gate leads; none without such a gate

  Ref<Transform> FocusPoint() const { return _entry ? _entry : &GetTransform(); }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 protected:
  void OpenPopup() override;

 private:
  bool _isPointerTarget = false;
  Ref<Transform> _entry;
};

}  // namespace Game
