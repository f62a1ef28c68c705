#pragma once

#include "engine/scene/rect_transform.h"
#include "game/character/motor/character_kc.h"

namespace Game {

// Shows that the character cannot attack, as is the case from its second jump in the air on.
class AttackBlockedUIUpdater : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnUpdate() override;

 private:
  Ref<CharacterKC> _characterKC;
  Ref<RectTransform> _blockedImage;
};

}  // namespace Game
