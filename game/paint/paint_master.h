#pragma once

#include "engine/scene/component.h"

namespace Game {

// Opens and closes the painting game: keys take paint while it lives, and what the player has
// bought is there from the first frame on.
class PKB_Master : public Component {
 public:
  int ExecutionOrder() const override { return UpdateOrder::SceneMasters; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  Ref<SceneObject> _toast;  // shows short messages beside the player's money, not over it
};

}  // namespace Game
