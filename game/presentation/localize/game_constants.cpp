#include "game/presentation/localize/game_constants.h"

#include "engine/core/utf8.h"
#include "engine/scene/layers.h"

namespace Game {

int GameConstants::LayerDefault() { return Layers::Find("Default"); }
int GameConstants::LayerCharacter() { return Layers::Find("Character"); }
int GameConstants::LayerCharacterInvisible() { return Layers::Find("Character_Invisible"); }
int GameConstants::LayerGacha() { return Layers::Find("Gacha"); }
int GameConstants::LayerRaycast() { return Layers::Find("Raycast"); }

static int OrDefault(int layer) { return layer < 0 ? GameConstants::LayerDefault() : layer; }
int GameConstants::LayerDecoration() { return OrDefault(Layers::Find("Decoration")); }
int GameConstants::IgnoreWall() { return OrDefault(Layers::Find("Ignore Wall")); }

std::string GameConstants::MsgRankingName(Ranking_Type ranking) {
  std::string_view name = EnumText(ranking);
  return name.empty() ? "" : Factory_Localize::Get("RANKING_" + Utf8::ToUpper(name));
}

}  // namespace Game
