#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

class Character_Skin;
class Player;

// Dresses the player, and puts its item back into its hand whenever a figure has loaded.
class Player_Renderer : public Parlex::MonoCachedHub<Player> {
 public:
  void OnCreate() override;
  void OnStart() override;

 private:
  void OnSkinLoaded(Ref<Character_Skin> skin);
};

}  // namespace Game
