/*
 * Copies the ink of the player's can to a bar, a text and a blinking warning, at creation and on
 * each update, with one ratio driving both the bar and the warning.
 */
#include "game/paint/ink/ink_gauge.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/paint/ink/ink_can.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_number.h"

namespace Game {

REGISTER_TYPE(PKB_GUI_View, "Game.PKB_GUI_View", Component);

void PKB_GUI_View::Describe(Fields& fields) {
  fields("_inkProgressBar", _inkProgressBar);
  fields("_txtInkProgress", _txtInkProgress);
  fields("_inkTitleKey", _inkTitleKey);
  fields("_inkUnitKey", _inkUnitKey);
  fields("_warning", _warning);
  fields("_warningThreshold", _warningThreshold);
  fields("_warningBlinkSpeed", _warningBlinkSpeed);
  fields("_warningMaxAlpha", _warningMaxAlpha);
}

void PKB_GUI_View::Refresh() {
  // The player's character may not be there yet at OnCreate, so the search is repeated on later
  // updates until the can is found.
  if (!_playerInkCan)
    if (Ref<Character> character = GameStatic::PlayersCharacter())
      _playerInkCan = character->GetCached<PKB_Ink_Can>();
  if (!_playerInkCan) return;

  // At least 1, so a capacity of 0 doesn't lead to a division by zero.
  const float capacity = std::max(1.0f, _playerInkCan->Capacity());
  const float amount = std::clamp(_playerInkCan->CurrentAmount(), 0.0f, capacity);
  auto number = [](float value) { return Factory_Localize_Number::CompactRounded(value, 0); };
  if (_inkProgressBar) _inkProgressBar->SetFillAmount(amount / capacity);
  if (_txtInkProgress)
    _txtInkProgress->SetContent(Factory_Localize::Get(_inkTitleKey) + "\n" + number(amount) + "/" +
                                number(capacity) + " " + Factory_Localize::Get(_inkUnitKey));
  Warn(amount / capacity);
}

void PKB_GUI_View::Warn(float ratio) const {
  if (!_warning) return;
  float alpha = 0;
  if (ratio < _warningThreshold) {
    auto time = static_cast<float>(Clock::UnscaledTime()) * _warningBlinkSpeed;
    // A triangle wave from 0 to _warningMaxAlpha and back. With a maximum of 1 and a speed of 4 it
    // peaks after 0.25 s and is at 0 again after 0.5 s.
    alpha = _warningMaxAlpha - std::abs(Repeat(time, 2 * _warningMaxAlpha) - _warningMaxAlpha);
  }
  _warning->SetAlpha(alpha);
}

}  // namespace Game
