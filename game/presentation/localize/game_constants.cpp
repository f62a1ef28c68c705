#include "game/presentation/localize/game_constants.h"

#include "engine/core/run_static.h"
#include "engine/core/utf8.h"
#include "engine/scene/layers.h"

namespace Game {

namespace {

// A layer's number. As long as the project lacks the layer, it is looked up again.
struct KnownLayer {
  int number = -1;

  int Find(const char* name, int (*other)() = nullptr) {
    if (number < 0) number = Layers::Find(name);
    if (number < 0 && other) number = other();
    return number;
  }
};
struct KnownLayers {
  KnownLayer standard, character, characterInvisible, gacha, raycast, decoration, ignoreWall;
};
RunStatic<KnownLayers> s_layers;

}  // namespace

int GameConstants::LayerDefault() { return s_layers->standard.Find("Default"); }
int GameConstants::LayerCharacter() { return s_layers->character.Find("Character"); }
int GameConstants::LayerCharacterInvisible() {
  return s_layers->characterInvisible.Find("Character_Invisible");
}
int GameConstants::LayerGacha() { return s_layers->gacha.Find("Gacha"); }
int GameConstants::LayerRaycast() { return s_layers->raycast.Find("Raycast"); }
int GameConstants::LayerDecoration() {
  return s_layers->decoration.Find("Decoration", &LayerDefault);
}
int GameConstants::IgnoreWall() { return s_layers->ignoreWall.Find("Ignore Wall", &LayerDefault); }

std::string GameConstants::MsgRankingName(Ranking_Type ranking) {
  std::string_view name = EnumText(ranking);
  return name.empty() ? "" : Factory_Localize::Get("RANKING_" + Utf8::ToUpper(name));
}

}  // namespace Game
