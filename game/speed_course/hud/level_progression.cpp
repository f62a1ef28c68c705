/*
 * Shows the player's level and how many of the points for the next one are collected, as a bar and
 * as text. It draws both once at the start and then follows the saved values: a new level redraws
 * the level text, new points redraw the progress. A change of language redraws the level text.
 */
#include "game/speed_course/hud/level_progression.h"

#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"

namespace Game {

REGISTER_TYPE(ZTL_Level_Progression, "Game.ZTL_Level_Progression", Component);

void ZTL_Level_Progression::Describe(Fields& fields) {
  fields("_fillProgression", _fillProgression);
  fields("_txtLevel", _txtLevel);
  fields("_txtProgress", _txtProgress);
}

void ZTL_Level_Progression::OnStart() {
  Data_Zoomtile::Level().OnValueChanged.Add(this, &ZTL_Level_Progression::OnLevelChanged);
  Data_Zoomtile::LevelPoint().OnValueChanged.Add(this, &ZTL_Level_Progression::OnPointsChanged);
  Locales::SelectedChanged().Add(this, &ZTL_Level_Progression::ShowLevel);
  ShowLevel();
  ShowProgress();
}

double ZTL_Level_Progression::PointToNextLevel() const {
  return Factory_Zoomtile::GetPointToNextLevel(Data_Zoomtile::Level().Value());
}

void ZTL_Level_Progression::ShowLevel() {
  if (_txtLevel) _txtLevel->SetContent(GameConstants::MsgZtlLevel(Data_Zoomtile::Level().Value()));
}

void ZTL_Level_Progression::ShowProgress() {
  double cost = PointToNextLevel();
  // Points above the cost show as a full bar, and the text never exceeds the cost: 130 of 115
  // appears as 115/115. The cost is at least 1, so the division below needs no check for zero.
  double shown = std::clamp(Data_Zoomtile::LevelPoint().Value(), 0.0, cost);
  if (_fillProgression) _fillProgression->SetFillAmount(static_cast<float>(shown / cost));
  if (_txtProgress)
    _txtProgress->SetContent(Factory_Localize_Number::CompactRounded(shown, 2) + "/" +
                             Factory_Localize_Number::CompactRounded(cost, 2));
}

}  // namespace Game
