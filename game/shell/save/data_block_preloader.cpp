#include "game/shell/save/data_block_preloader.h"

#include "engine/core/log.h"
#include "engine/scene/application.h"
#include "game/character/item/data_item.h"
#include "game/character/skin/data_character.h"
#include "game/character/wing/wing_asset.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/economy/shop/data_shop.h"
#include "game/obstacle_course/obby_data.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/presentation/localize/data_localize.h"
#include "game/shell/rating/rating.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_currency.h"
#include "game/shell/save/data_daily_login.h"
#include "game/shell/save/data_minigame.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/start/debug/data_debug.h"
#include "sdk/splash/splash_scene.h"

namespace Game {

static const StartHook s_handDown(StartMoment::BeforeFirstScene, [] {
  Welkor::SplashScene::SetPreload(&DataBlockPreloader::PreloadAll);
});

template <class Block>
static void Preload() {
  try {
    Block::Instance();
  } catch (const std::exception& error) {
    std::string name = FieldTypeName<Block>();
    Log::Error("[DataBlockPreloader] Preload failed for " + name.substr(name.rfind('.') + 1) +
               ": " + error.what());
  }
}

void DataBlockPreloader::PreloadAll() {
  Preload<Data_Character>();
  Preload<Data_Checkpoint>();
  Preload<Data_Currency>();
  Preload<Data_DailyLogin>();
  Preload<Data_Debug>();
  Preload<Data_Item>();
  Preload<Data_Jackpot>();
  Preload<Data_Localize>();
  Preload<Data_Minigame>();
  Preload<Data_PaintKeyboard>();
  Preload<Data_Rating>();
  Preload<Data_Shop>();
  Preload<Data_Wing>();
  Preload<Data_Zoomtile>();
  Preload<ObbyDataBlock>();
}

}  // namespace Game
