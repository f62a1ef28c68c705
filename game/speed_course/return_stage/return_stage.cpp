#include "game/speed_course/return_stage/return_stage.h"

#include "base/core/audio/audio_manager.h"
#include "base/core/optimize/script_lookup.h"
#include "base/ui/numbers/utils_number.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "engine/text/text.h"
#include "game/character/character.h"
#include "game/presentation/config/factory_audio.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_currency.h"
#include "game/speed_course/box_event/pursuer.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/zoomtile_spawner.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Return_Stage, "Game.ZTL_Return_Stage", Component);

void ZTL_Return_Stage::Describe(Fields& fields) {
  fields("_txtReward", _txtReward);
  UtilsNumber::AmountField(fields, "_entrophyValueStr", _entrophyValueStr);
}

double ZTL_Return_Stage::RewardValue() const {
  return UtilsNumber::ParseCompactNumber(_entrophyValueStr) *
         ZTL_Static::Now().EntrophyMultiplier.Value();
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
  if (!character || character->GetInParents<ZTL_BoxEvent_Pursuer>()) return;
  // Several of the character's colliders may enter in the same frame.
  int64_t& handled = _lastRespawnFrame.try_emplace(character.Id(), -1).first->second;
  if (std::exchange(handled, Clock::Frame()) == Clock::Frame()) return;

  ZTL_Spawner::Respawn(character);
  if (!character->IsPlayer()) return;
  double reward = RewardValue();
  Parlex::DataValue<double>& cups = Data_Currency::Cup();
  cups.SetValue(cups.Value() + reward);
  Parlex::Audio::AudioManager::Play(Factory_Audio::SfxGemCollected());
  Data_Checkpoint::Get().SetValue(0);
  Parlex::UINotificationText::Push(
      GameConstants::MsgReceiveEntrophy(Factory_Localize_Number::CompactRounded(reward, 2)));
  Parlex::StaticBus<Event_ZTL_ReturnBackWithReward>::Post({.character = character});
}

}  // namespace Game
