/*
 * Ends a lap: a character that enters the trigger is respawned, and if it is the player, cups are
 * paid, the saved checkpoint goes back to 0 and an event is posted. The label shows the base
 * amount times the current multiplier, and is rewritten when the multiplier or the language
 * changes.
 */
#include "game/speed_course/return_stage/return_stage.h"

#include "base/core/optimize/script_lookup.h"
#include "base/ui/numbers/utils_number.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "engine/text/text.h"
#include "game/character/character.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/speed_course/box_event/pursuer.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/cup_reward.h"
#include "game/speed_course/zoomtile_spawner.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Return_Stage, "Game.ZTL_Return_Stage", Component);

void ZTL_Return_Stage::Describe(Fields& fields) {
  fields("_txtReward", _txtReward);
  UtilsNumber::AmountField(fields, "_entrophyValueStr", _entrophyValueStr);
}

double ZTL_Return_Stage::RewardValue() const {
  return CupReward::Multiplied(UtilsNumber::ParseCompactNumber(_entrophyValueStr));
}

void ZTL_Return_Stage::OnStart() {
  ZTL_Static::Now().EntrophyMultiplier.OnValueChanged.Add(this,
                                                          &ZTL_Return_Stage::OnMultiplierChanged);
  Locales::SelectedChanged().Add(this, &ZTL_Return_Stage::ShowReward);
  ShowReward();
}

void ZTL_Return_Stage::ShowReward() {
  if (_txtReward)
    _txtReward->SetContent("+" + Factory_Localize_Number::CompactRounded(RewardValue(), 2) +
                           "<style=\"cup\">");
}

void ZTL_Return_Stage::OnTriggerEnter(const Contact& contact) {
  auto character = Parlex::OptScriptLookup::TryFindFirst<Character>(contact.other);
  // A character parented under a pursuer is neither respawned nor paid.
  if (!character || character->GetInParents<ZTL_BoxEvent_Pursuer>()) return;
  // Several of the character's colliders may enter in the same frame.
  int64_t& handled = _lastRespawnFrame.try_emplace(character.Id(), -1).first->second;
  // The exchange stores this frame and returns the one before it: a second collider in frame 500
  // finds 500 and stops, while a newcomer finds -1 and goes on.
  if (std::exchange(handled, Clock::Frame()) == Clock::Frame()) return;

  ZTL_Spawner::Respawn(character);
  if (!character->IsPlayer()) return;
  // Grant takes the base amount and applies the multiplier itself; RewardValue() here would count
  // it twice.
  CupReward::Grant(UtilsNumber::ParseCompactNumber(_entrophyValueStr));
  Data_Checkpoint::Get().SetValue(0);
  Parlex::StaticBus<Event_ZTL_ReturnBackWithReward>::Post({.character = character});
}

}  // namespace Game
