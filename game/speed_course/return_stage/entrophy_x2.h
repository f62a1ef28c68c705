#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/tween/tween_handle.h"
#include "game/character/i_character_collidable.h"
#include "game/presentation/ui/ui_button_focus.h"

class Text;

namespace Game {

// A place where the player can double the course's cups for an ad. After that all such places are
// gone until the next world.
class ZTL_Entrophy_X2 : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Release(bool respawns);

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override { _respawn.Stop(); }
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  void OnMultiplierChanged(const int&);
  void LeaveFocus();

  float _respawnTimeInSeconds = 20;
  TweenHandle _respawn;
};

// The button over the place in which the player stands.
class ZTL_UI_Button_EntrophyX2 : public UI_Button_Focus {
 public:
  void OnStart() override;

 protected:
  void Button_OnClick() override;

 private:
  void OnFocusChanged(const Ref<ZTL_Entrophy_X2>&);
};

// "x2" beside the cups.
class ZTL_Entrophy_Multiplier : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void OnMultiplierChanged(const int&);

  Ref<::Text> _txtMultiplier;
};

}  // namespace Game
