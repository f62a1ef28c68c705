/*
 * Pays cups into the player's balance and announces it with a message and a sound. Both ways to
 * grant cups apply the session's multiplier once and end in the same payment step.
 */
#include "game/speed_course/cup_reward.h"

#include "base/ui/popup/ui_notification_text.h"
#include "game/presentation/config/factory_audio.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/save/data_currency.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

static void Pay(double cups, const Factory_Audio::Sound& sound) {
  Parlex::DataValue<double>& balance = Data_Currency::Cup();
  balance.SetValue(balance.Value() + cups);
  Parlex::UINotificationText::Push(
      GameConstants::MsgReceiveEntrophy(Factory_Localize_Number::CompactRounded(cups, 2)));
  Parlex::Audio::AudioManager::Play(sound);
}

double CupReward::Multiplied(double cups) {
  return cups * ZTL_Static::Now().EntrophyMultiplier.Value();
}

void CupReward::Grant(double cups) {
  if (cups > 0) Pay(Multiplied(cups), Factory_Audio::SfxGemCollected());
}

void CupReward::GrantInEvent(double cups) {
  if (cups <= 0) return;
  // Multiplied before both additions, so that the event's total and the balance grow by the same
  // amount: 10 cups at a multiplier of 2 add 20 to each.
  cups = Multiplied(cups);
  Parlex::DataValue<double>& gained = ZTL_Static::Now().MinigameEventCupGained;
  gained.SetValue(gained.Value() + cups);
  Pay(cups, Factory_Audio::SfxCup());
}

}  // namespace Game
