/*
 * Sells the painting game's upgrades and turns the saved levels into speeds, sizes and
 * multipliers. A bought level goes through BuyLevel, which pays with TrySpend, raises the level
 * held in Data_PaintKeyboard and saves; the Apply methods then read that level back, so they must
 * run after it has changed. Luck is raised by rewarded ads instead of money. The money boost is
 * kept only as an end time, from which the remaining seconds are worked out on demand.
 */
#include "game/paint/paint_upgrade.h"

#include "base/core/audio/audio_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/number_text.h"
#include "game/character/character.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/parts/character_animator.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/key_field/press_tracker.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_character.h"
#include "game/paint/worker/worker_character.h"
#include "game/presentation/config/factory_audio.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/save/data_currency.h"

namespace Game {

using Data = Data_PaintKeyboard;
using Factory = Factory_PaintKeyboard;
using NumberText::Format;
using Parlex::UINotificationText;

Parlex::DataValue<double>& PKB_Upgrade::Money() { return Data_Currency::Get(Currency_Type::Money); }

// Having exactly the price is enough: 50 buys something for 50 and leaves 0. On a refusal nothing
// is changed or saved, so callers need only pass the false on.
bool PKB_Upgrade::TrySpend(double price) {
  if (Money().Value() < price) {
    UINotificationText::Push(GameConstants::MsgNotEnoughMoneyToBuy());
    return false;
  }
  Money().SetValue(Money().Value() - price);
  Data::Save();
  Parlex::Audio::AudioManager::Play(Factory_Audio::SfxPurchased());
  return true;
}

// ---- Buying levels

namespace {

// The caller works out the price from the level before this raises it, so going from level 3 to 4
// costs the price of level 3. A failed payment leaves the level as it was.
bool BuyLevel(Parlex::DataValue<int>& level, double price) {
  if (!PKB_Upgrade::TrySpend(price)) return false;
  level.SetValue(level.Value() + 1);
  Data::Save();
  return true;
}

}  // namespace

bool PKB_Upgrade::TryUpgradeWalkSpeed() {
  Parlex::DataValue<int>& level = Data::WalkSpeedLevel();
  if (!BuyLevel(level, Factory::WalkSpeedUpgradePrice(level.Value()))) return false;
  // Needed for the purchase to be felt at once, since the controller holds a speed set earlier and
  // does not read the level.
  ApplyWalkSpeed();
  return true;
}

bool PKB_Upgrade::TryUpgradePaintTank() {
  Parlex::DataValue<int>& level = Data::CanLevel();
  return BuyLevel(level, Factory::PaintTankUpgradePrice(level.Value()));
}

bool PKB_Upgrade::TryUpgradeWorkerSpeed() {
  Parlex::DataValue<int>& level = Data::WorkerSpeedLevel();
  if (!BuyLevel(level, Factory::WorkerSpeedUpgradePrice(level.Value()))) return false;
  ApplyWorkerSpeedToAll();
  return true;
}

bool PKB_Upgrade::TryUpgradeRollerSize() {
  Parlex::DataValue<int>& level = Data::RollSizeLevel();
  if (!BuyLevel(level, Factory::RollSizeUpgradePrice(level.Value()))) return false;
  ApplyRollSize();
  return true;
}

bool PKB_Upgrade::TryUpgradeRollSpeed() {
  Parlex::DataValue<int>& level = Data::RollSpeedLevel();
  // The cap is tested first, so at the top level no money is taken and no message about missing
  // money appears.
  return !IsRollSpeedMaxed() && BuyLevel(level, Factory::RollSpeedUpgradePrice(level.Value()));
}

// ---- Luck

static void UpgradeLuck(float step, AdsPlacement placement, PKB_Upgrade::OnAdEnd onEnd) {
  // The step is added inside the callback, once the ad has reported its result. An ad that was not
  // earned changes no luck and shows a message.
  AdsHelper::ShowRewarded(
      [step, onEnd = std::move(onEnd)](bool isEarned) {
        if (isEarned) {
          Data::RollLuck().SetValue(Data::RollLuck().Value() + step);
          Data::Save();
        } else {
          UINotificationText::Push(GameConstants::MsgWatchAdsFail());
        }
        // Comes after the new luck is stored, because the callback may read it, as the one from
        // TryUpgradeRollLuckByBreakAd does. The test is needed as onEnd is empty by default, and
        // calling an empty std::function throws.
        if (onEnd) onEnd(isEarned);
      },
      placement);
}

void PKB_Upgrade::TryUpgradeRollLuckByAd(OnAdEnd onEnd) {
  UpgradeLuck(Factory::RollLuckRewardStep(), AdsPlacement::PaintKeyboard_RollLuck_Upgrade_Rewarded,
              std::move(onEnd));
}
void PKB_Upgrade::TryUpgradeRollLuckByBreakAd(OnAdEnd onEnd) {
  // Wraps the caller's callback to announce the total luck reached, not the step that was added.
  auto showLuck = [onEnd = std::move(onEnd)](bool isEarned) {
    if (isEarned)
      UINotificationText::Push(Factory_Localize::Get(
          "{0}: {1}",
          {Factory_Localize::Get("ROLL_LUCK"), "x" + Format(Data::RollLuck().Value(), "0.00")}));
    if (onEnd) onEnd(isEarned);
  };
  UpgradeLuck(Factory::RollLuckBreakAdsRewardStep(), AdsPlacement::PaintKeyboard_AdsBreak_MoreLuck,
              showLuck);
}

// ---- Current values

bool PKB_Upgrade::IsRollSpeedMaxed() {
  // At or above the cap counts as maxed, so a saved level beyond a lowered cap is covered too.
  return Data::RollSpeedLevel().Value() >= Factory::RollSpeedMaxLevel();
}
float PKB_Upgrade::CurrentRollTimeSeconds() {
  return Factory::RollTimeSeconds(Data::RollSpeedLevel().Value());
}
float PKB_Upgrade::CurrentRollLuck() { return Data::RollLuck().Value(); }

float PKB_Upgrade::CurrentMoneyMultiplier() {
  // The two factors multiply: a rebirth multiplier of 1.5 gives 3 while the boost runs.
  return Factory::RebirthMoneyMultiplier(Data::RebirthLevel().Value()) *
         (IsMoneyX2Active() ? 2.0f : 1.0f);
}
int64_t PKB_Upgrade::MoneyX2RemainingSeconds() {
  const int64_t left = Data::MoneyX2EndUnix().Value() - Clock::UtcSeconds();
  // Right after activation at most 600 seconds can be left, so more means the clock has gone back
  // since. With an end at 10600 and a clock now at 9000, left is 1600 and the boost counts as
  // over. A clock past the end gives a negative number, which becomes 0.
  const bool isFromWrongClock = left > MoneyX2DurationSeconds;
  return isFromWrongClock ? 0 : std::max<int64_t>(0, left);
}
void PKB_Upgrade::ActivateMoneyX2() {
  // Replaces the old end instead of extending it. Adding 600 to 200 remaining seconds would give
  // 800, which MoneyX2RemainingSeconds takes for a wrong clock and turns into 0.
  Data::MoneyX2EndUnix().SetValue(Clock::UtcSeconds() + MoneyX2DurationSeconds);
  Data::Save();
}

// ---- Applying the saved levels

// The player runs at twice the usual top speed, and a little faster with each level.
void PKB_Upgrade::ApplyWalkSpeed() {
  Ref<Player> player = GameStatic::Player();
  Ref<Character> character = player ? player->Character() : nullptr;
  // Without a player or controller there is nothing to set; the level stays in the save for the
  // next call.
  if (!character || !character->Controller()) return;
  const float usual = Factory_CharacterKC::Get().stableMoveSpeedMax;
  const Factory::Speed walk = Factory::WalkSpeed();
  // Adds the usual speed plus only what the level gains over the base. If usual is 4, base 5 and
  // the level's speed 6, the addition is 5.
  character->Controller()->SetStableMoveSpeedAdd(usual + walk.At(Data::WalkSpeedLevel().Value()) -
                                                 walk.base);
  // Must follow the new addition, since the ratio uses the resulting top speed to keep the
  // animation in step with it. A usual speed of 0 gives 1 and avoids a division by zero.
  if (character->Animator())
    character->Animator()->SetBaseSpeed(
        usual > 0 ? character->Controller()->StableMoveSpeedMax() / usual : 1);
}

void PKB_Upgrade::ApplyWorkerSpeedToAll() {
  // One shared value is enough, as workers read it anew on every step.
  PKB_Worker_Character::SetSharedMoveSpeed(
      Factory::WorkerSpeed().At(Data::WorkerSpeedLevel().Value()));
}

void PKB_Upgrade::ApplyRollSize() {
  PKB_Character::ApplyRollSizeToPlayer();
  float scale = Factory::RollSizeScale(Data::RollSizeLevel().Value());
  // The radius is in whole cells, so the scale is rounded, halves to the even number: 2.5 gives 2
  // and 3.5 gives 4.
  Keyboard_Vertex_CharacterPressTracker::SetSharedPaintRadiusCells(ToInt(RoundToEven(scale)));
}

}  // namespace Game
