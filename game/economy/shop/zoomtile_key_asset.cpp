#include "game/economy/shop/zoomtile_key_asset.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(ZTL_Key_Asset, "Game.ZTL_Key_Asset", Asset);

// stand-in: buying and equipping key sounds
void ZTL_Key_Asset::Describe(Fields& fields) {
  fields("_type", _type);
  fields("_sfxMode", _sfxMode);
  fields("_sounds", _sounds);
}

}  // namespace Game
