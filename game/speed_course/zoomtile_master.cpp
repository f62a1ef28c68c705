/*
 * Prepares each world of the speed course when its scene opens, reports tutorial progress and
 * offers developer keys. OnCreate replaces the course session, lets FindWorld store which world
 * the active scene belongs to, and subscribes to the saved tutorial values. The two listeners then
 * turn changes of those values into log entries and an event.
 */
#include "game/speed_course/zoomtile_master.h"

#include "engine/core/type_registry.h"
#include "engine/input/input.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/gameplay_ui.h"
#include "game/character/player/player.h"
#include "game/character/skin/factory_character.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/save/data_currency.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/shell/shell_events.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Master, "Game.ZTL_Master", Component);

void ZTL_Master::OnCreate() {
  // Has to come before FindWorld, which writes WorldID into the session; a session made afterwards
  // would start at 1 again.
  ZTL_Static::InitSession();
  FindWorld();
  Gameplay_UI::SetForceHide(true);
  using Skin = Character_Skin_Type;
  Factory_Character::SetAllowedSkinType(Skin::Normal);
  Factory_Character::SetAllowedSkinTypes({Skin::Normal, Skin::VIP});
  Data_Zoomtile::TutorialPhase().OnValueChanged.Add(this, &ZTL_Master::OnTutorialPhase);
  Data_Zoomtile::IsTutorialCompleted().OnValueChanged.Add(this, &ZTL_Master::OnTutorialCompleted);
}

// If no world belongs to the active scene, the new session keeps WorldID 1 and the save keeps its
// last world.
void ZTL_Master::FindWorld() {
  const std::string& scene = Scenes::Active()->Name();
  for (const auto& world : Factory_Zoomtile::Worlds()) {
    if (!world || world->SceneName() != scene) continue;
    ZTL_Static::Now().WorldID.SetValue(world->WorldID());
    Data_Zoomtile::LastWorldID().SetValue(world->WorldID());
    return;
  }
}

void ZTL_Master::OnStart() { CameraManager::SetCameraOutline(); }

void ZTL_Master::OnTutorialPhase(const int&) {
  // The step that ended is one below the new phase: a change to 3 logs step 2.
  if (!Data_Zoomtile::IsTutorialCompleted().Value())
    LogHelper::LogTutorialStep(Data_Zoomtile::TutorialPhase().Value() - 1);
}

void ZTL_Master::OnTutorialCompleted(const bool&) {
  if (!Data_Zoomtile::IsTutorialCompleted().Value()) return;
  Parlex::StaticBus<Event_Tutorial_Completed>::Post();
  LogHelper::LogTutorialStep(Data_Zoomtile::TutorialPhase().Value());
  LogHelper::LogTutorialCompleted();
}

// Keys for trying things out.
void ZTL_Master::OnUpdate() {
  if (!Application::IsDeveloper()) return;
  if (Input::IsHeld(KeyCode::L)) {
    Parlex::DataValue<double>& cups = Data_Currency::Cup();
    // Added in each frame while the key is held, so 60 frames give 3000 cups.
    cups.SetValue(cups.Value() + 50);
  }
  if (Input::WentDown(KeyCode::T) && GameStatic::Player())
    if (auto racer = GameStatic::Player()->Character()->GetInChildren<ZTL_Character>(true))
      racer->SetAdsMultiplierEnabled(true);
  int levels = Input::WentDown(KeyCode::U) ? 10 : Input::WentDown(KeyCode::I) ? -10 : 0;
  if (levels == 0) return;
  Data_Zoomtile::Level().SetValue(std::max(1, Data_Zoomtile::Level().Value() + levels));
  Data_Zoomtile::LevelPoint().SetValue(Data_Zoomtile::LevelPoint().Value() + 1);
}

}  // namespace Game
