#pragma once

#include "engine/scene/component.h"

namespace Game {

// Shows its object only while a world of the speed course is open to the player.
class UI_Active_By_World : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void Apply(const bool&);

  int _worldID = 1;
};

}  // namespace Game
