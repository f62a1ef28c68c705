#pragma once

#include "base/core/components/mono_cached.h"
#include "base/core/pool/pool_prefab.h"

namespace Game {

class Character_Renderer;
class Character_Skin;
class Fx_ToggleEmit;

// The clouds and sparks round a character.
class Character_Fx : public Parlex::MonoCachedHub<Character_Renderer> {
 public:
  void SetAttackableActive(bool active);  // marks a character that an attack would hit
  void PlayFxDead();
  void PlayFxHeroLanding();
  bool PlayFxLevelUp();  // false: it has none of its own

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnSkinLoaded(Ref<Character_Skin> skin);
  void PlayPooled(const Shared<Parlex::PoolPrefabConfig>& pool);

  Ref<SceneObject> _fxAttackable;
  Ref<Fx_ToggleEmit> _fxDead, _fxLevelUp;
};

}  // namespace Game
