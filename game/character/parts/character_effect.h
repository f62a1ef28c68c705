#pragma once

#include "base/core/data/data_value.h"
#include "engine/core/task.h"
#include "game/character/character_component.h"
#include "game/presentation/fx/effect_type.h"

namespace Game {

// Fire, ice or poison on a character, one of them at a time. Fire kills, ice holds, poison reverses
// its steering. Only a new fire can replace fire.
class Character_Effect : public Character_Component {
 public:
  Parlex::DataValue<Effect_Type> Effect{Effect_Type::None};

  void AddEffect(Effect_Type type);  // adding it again restarts its time
  bool IsEffectActive(Effect_Type type) const { return Effect.Value() == type; }
  void ClearAllEffects();
  void CancelBurn();
  void CancelFreeze();
  void CancelPoison();

  void OnCreate() override;
  void OnUpdate() override;

 private:
  Task<> Burn();
  Task<> Freeze();
  Task<> Poison();
  Task<> CountDown(float seconds);  // shows what is left

  void Begin(Effect_Type type);
  void ShowOnSkin(Effect_Type type, bool on);
  void HideDisplay();
  void Thaw();

  Task<> _burning, _freezing, _poisoning;
};

}  // namespace Game
