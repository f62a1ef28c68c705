/*
 * Runs a row of welcome gifts, claimed one after another with at most one per UTC day. Two stored
 * values carry the state: how many days were claimed and when the last claim was. The screen
 * derives the look of each button from them and raises an event with the result, which the
 * notification mark follows. A claim stores both values first, then redraws the row and hands out
 * the gift. The mark can also work out its state from the stored values alone, so it needs no open
 * screen.
 */
#include "game/economy/daily/daily_reward.h"

#include "base/ui/numbers/big_number.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/preferences.h"
#include "engine/core/type_registry.h"
#include "engine/render/window.h"
#include "engine/ui/debug_panel.h"
#include "game/character/item/item_asset.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/economy/daily/new_day.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/currency_events.h"
#include "game/shell/save/data_currency.h"

namespace Game {

using Parlex::StaticBus;
using Parlex::UINotificationText;

REGISTER_TYPE(DailyRewardConfig, "Game.DailyRewardConfig", Asset);
REGISTER_TYPE(DailyRewardButton, "Game.DailyRewardButton", Component);
REGISTER_TYPE(DailyRewardScreen, "Game.DailyRewardScreen", Component);
REGISTER_TYPE(DailyRewardNotification, "Game.DailyRewardNotification", Component);

// ---- What is stored

static constexpr char claimedDaysKey[] = "ClaimedDays";
static constexpr char lastClaimTimeKey[] = "LastClaimTime";
// A tick is 100 ns, so a day has 86,400 * 10,000,000 of them.
static constexpr int64_t kTicksPerDay = 864'000'000'000;
// Ticks count from the first day of year 1, Clock::UtcDay from 1970; this is the distance in days.
static constexpr int64_t kDaysBefore1970 = 719'162;

// Kept as text, since a tick count does not fit into 32 bits. The flush also writes the claimed
// count that Claim sets just before.
static void StoreClaimTime(int64_t ticks) {
  Preferences::SetText(lastClaimTimeKey, std::to_string(ticks));
  Preferences::Flush();
}

// Days from the last claim to today, both in UTC. None when nothing readable is stored.
static std::optional<int64_t> DaysSinceClaim() {
  std::string text = Preferences::GetText(lastClaimTimeKey);
  int64_t ticks = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), ticks);
  // The whole text must be a number. A written date may begin with digits, but parsing then stops
  // before its end and the code goes on to ParseDate. Ticks of day 719,172 become day 10 after
  // 1970; on day 11 the result is 1.
  if (error == std::errc() && end == text.data() + text.size())
    return Clock::UtcDay() - (ticks / kTicksPerDay - kDaysBefore1970);
  std::optional<int64_t> local = Clock::ParseDate(text);
  if (!local) return std::nullopt;
  // A written date is local time, so the offset is taken off before the day is cut out. At 7 hours
  // ahead, 03:00 local is 20:00 UTC of the day before and counts for that day.
  return Clock::UtcDay() - (*local - Clock::LocalOffsetSeconds()) / 86400;
}

// ---- What a day gives

void DailyRewardConfig::Describe(Fields& fields) {
  fields("dailyRewardType", dailyRewardType);
  fields("amount", amount);
  fields("currencySize", currencySize);
  fields("weaponAsset", weaponAsset);
  fields("characterSkinAsset", characterSkinAsset);
}

std::string DailyRewardConfig::AmountText() const { return BigNumber(amount).ToCompactString(2); }

// Adds the gift to what the player owns and shows a message. It does not look at the stored days,
// so each call gives again.
void DailyReward_Receiver::Receive(const Shared<DailyRewardConfig>& reward) {
  switch (reward->dailyRewardType) {
    case DailyRewardType::Gem: {
      Parlex::DataValue<double>& gems = Data_Currency::Gem();
      gems.SetValue(gems.Value() + reward->amount);
      // The gems are already counted at this point. The effect starts in the middle of the window:
      // at 1920 x 1080 that is (960, 540).
      StaticBus<Event_Currency_Spread_Start>::Post(
          {.type = Currency_Type::Gem,
           .amount = static_cast<double>(reward->amount),
           .startPosition = Vec3(Vec2(Window::Size()) * 0.5f, 0),
           .useBackground = false,
           .renderCount = -1,
           .mode = Currency_Spread_Mode::Preset,
           .startIsWorldPos = false,
           .itemScale = 1});
      return UINotificationText::Push(GameConstants::MsgReceiveGem(reward->AmountText()));
    }
    case DailyRewardType::CharacterSkin: {
      // Read before Unlock, or the message would say that the skin was owned already. The weapon
      // below follows the same order.
      bool isOwned = reward->characterSkinAsset->IsUnlocked();
      std::string name = Factory_Localize::Get(reward->characterSkinAsset->SkinName());
      reward->characterSkinAsset->Unlock();
      return UINotificationText::Push(isOwned ? GameConstants::MsgReceiveOwned(name)
                                              : GameConstants::MsgReceiveBuff(name));
    }
    case DailyRewardType::Weapon: {
      bool isOwned = reward->weaponAsset->IsPermanentUnlocked();
      std::string name = Factory_Localize::Get(reward->weaponAsset->ID());
      reward->weaponAsset->UnlockAndEquip();
      return UINotificationText::Push(isOwned ? GameConstants::MsgReceiveOwned(name)
                                              : GameConstants::MsgReceiveWeapon(name));
    }
  }
}

// ---- A day's button

void DailyRewardButton::Describe(Fields& fields) {
  fields("rewardConfig", rewardConfig);
  fields("_button", _button);
  fields("_txtDay", _txtDay);
  fields("_txtReward", _txtReward);
  fields("_thumbSkin", _thumbSkin);
  fields("_thumbWeapon", _thumbWeapon);
  fields("_received", _received);
  fields("_today", _today);
  fields("_gemMapper", _gemMapper);
}

// Weapons and skins leave early with their own picture. Only gems reach the end, where the picture
// of the matching size is shown and the others are hidden.
void DailyRewardButton::Initialize(const Shared<DailyRewardConfig>& config, int dayIndex) {
  rewardConfig = config;
  _txtDay->SetContent(Factory_Localize::Get("DAILY_LOGIN_DAY", {dayIndex + 1}));
  if (config->dailyRewardType == DailyRewardType::Weapon)
    return ShowReward(_thumbWeapon, config->weaponAsset->Thumbnail(), config->weaponAsset->ID());
  if (config->dailyRewardType == DailyRewardType::CharacterSkin)
    return ShowReward(_thumbSkin, config->characterSkinAsset->Avatar(),
                      config->characterSkinAsset->SkinName());
  _txtReward->SetContent(config->AmountText());
  for (const auto& [size, picture] : _gemMapper) picture->SetActive(size == config->currencySize);
}

void DailyRewardButton::ShowReward(const Ref<Image>& picture, const Shared<Sprite>& sprite,
                                   const std::string& name) {
  picture->Owner().SetActive(true);
  picture->SetSprite(sprite);
  _txtReward->SetContent(Factory_Localize::Get(name));
}

void DailyRewardButton::SetLook(bool isClaimable, bool isToday, bool isReceived) {
  _button->SetInteractable(isClaimable);
  _today->SetActive(isToday);
  _received->SetActive(isReceived);
}

// ---- The row

static constexpr char kNextDay[] = "Welcome gifts: next day";
static constexpr char kForgetDays[] = "Welcome gifts: from the start";

static RunStatic<Event<bool>> s_statusUpdated;
Event<bool>& DailyRewardScreen::OnDailyRewardStatusUpdated() { return *s_statusUpdated; }

void DailyRewardScreen::Describe(Fields& fields) {
  fields("dailyRewardButtons", dailyRewardButtons);
  fields("closeButton", closeButton);
  fields("_nextGift", _nextGift);
  fields("dailyRewardConfigs", dailyRewardConfigs);
  fields("_sfxClaimReward", _sfxClaimReward);
}

void DailyRewardScreen::OnCreate() {
  if (closeButton) closeButton->clicked.Add(this, &DailyRewardScreen::Hide);
  // Only pairs of button and config are connected; surplus entries on either side get no click
  // handler.
  size_t count = std::min(dailyRewardButtons.size(), dailyRewardConfigs.size());
  for (size_t i = 0; i < count; ++i) {
    int day = static_cast<int>(i);
    dailyRewardButtons[i]->Initialize(dailyRewardConfigs[i], day);
    // The day is captured by value, so each button keeps its own number after the loop.
    dailyRewardButtons[i]->Button()->clicked.Add(this, [this, day] { Claim(day); });
  }
  New_Day::Begun().Add(this, &DailyRewardScreen::RefreshUI);
  RefreshUI();
  DebugPanel::AddButton(kNextDay, [this] { CheatNextDay(); });
  DebugPanel::AddButton(kForgetDays, [this] { ResetDailyRewardData(); });
}

void DailyRewardScreen::OnDestroy() {
  // The debug buttons call into this screen, so they must go with it. They are found by the same
  // texts they were added under.
  DebugPanel::RemoveButton(kNextDay);
  DebugPanel::RemoveButton(kForgetDays);
}

// The countdown alone would stand still while the window is minimised.
void DailyRewardScreen::OnUpdate() {
  // Sets the countdown anew each frame to the time left until midnight UTC: at 18:00 that is 6
  // hours, or 21,600 seconds.
  if (_nextGift && _nextGift->Owner().ActiveSelf())
    _nextGift->Init(static_cast<float>(kTicksPerDay - Clock::UtcTicks() % kTicksPerDay) / 1e7f);
}

void DailyRewardScreen::Show() { Owner().SetActive(true); }
void DailyRewardScreen::Hide() {
  if (Ref<Parlex::Popup> popup = GetInParents<Parlex::Popup>(true)) popup->Close();
}

bool DailyRewardScreen::CheckHasUnclaimedReward(int totalDays) {
  // With no readable claim time the distance counts as 1, so a new player has a gift waiting.
  return Preferences::GetInt(claimedDaysKey) < totalDays && DaysSinceClaim().value_or(1) > 0;
}

void DailyRewardScreen::RefreshUI() {
  int claimed = Preferences::GetInt(claimedDaysKey);
  // An empty optional is unequal to 0, so a player who never claimed also gets a new day.
  bool isNewDay = DaysSinceClaim() != 0;
  bool isMore = claimed < std::ssize(dailyRewardConfigs);
  OnDailyRewardStatusUpdated().Raise(isNewDay && isMore);
  // The countdown shows only while there is a further gift to wait for.
  if (_nextGift) _nextGift->Owner().SetActive(!isNewDay && isMore);
  for (int i = 0; i < std::ssize(dailyRewardButtons); ++i) {
    DailyRewardButton& button = *dailyRewardButtons[static_cast<size_t>(i)];
    // With 3 days claimed and a new day begun, buttons 0 to 2 are claimed and 3 is today's. Before
    // the new day, 0 and 1 are claimed, 2 is today's claimed one and the rest wait.
    if (i < claimed - 1 || (i == claimed - 1 && isNewDay))
      button.SetClaimed();
    else if (i == claimed - 1)
      button.SetTodayClaimed();
    else if (i == claimed && isNewDay)
      button.SetToday();
    else
      button.SetOtherDay();
  }
}

// Expects the day that RefreshUI has opened, as the count is set to dayIndex + 1 and not raised by
// one. The stored values change before the refresh, which reads them to close this button.
void DailyRewardScreen::Claim(int dayIndex) {
  Log::Info("Đã nhận quà ngày: " + std::to_string(dayIndex + 1) + " (This day's gift is claimed.)");
  Preferences::SetInt(claimedDaysKey, dayIndex + 1);
  StoreClaimTime(Clock::UtcTicks());
  RefreshUI();
  DailyReward_Receiver::Receive(dailyRewardConfigs[static_cast<size_t>(dayIndex)]);
  Parlex::Audio::AudioManager::Play(_sfxClaimReward);
}

void DailyRewardScreen::CheatNextDay() {
  if (!Preferences::Has(lastClaimTimeKey))
    return Log::Info(
        "<b>[Daily Reward]</b> Bạn chưa nhận quà lần nào nên có thể nhận luôn, không cần cheat! "
        "(No gift was claimed yet, so the first is open anyway.)");
  // Moves the last claim back by a day, so DaysSinceClaim gives 1 and the next gift opens. The
  // number of claimed days stays.
  StoreClaimTime(Clock::UtcTicks() - kTicksPerDay);
  RefreshUI();
  Log::Info(
      "<b>[Daily Reward]</b> Đã cheat sang ngày tiếp theo! Nút nhận quà đã được mở lại. "
      "(It is the next day; its gift can be claimed.)");
}

// Both values go together: the count decides which day is next, the time whether it is open.
void DailyRewardScreen::ResetDailyRewardData() {
  Preferences::Delete(claimedDaysKey);
  Preferences::Delete(lastClaimTimeKey);
  Preferences::Flush();
  Log::Info(
      "<b>[Daily Reward]</b> Đã xóa dữ liệu! Hãy Play lại game để thấy nút quay về Ngày 1. "
      "(All is forgotten; the next start begins with day 1.)");
  RefreshUI();
}

// ---- The mark

void DailyRewardNotification::Describe(Fields& fields) {
  fields("totalRewardDays", totalRewardDays);
  fields("notifyIconImage", notifyIconImage);
}

void DailyRewardNotification::OnEnable() {
  DailyRewardScreen::OnDailyRewardStatusUpdated().Add(
      this, &DailyRewardNotification::UpdateNotificationUI);
  New_Day::Begun().Add(this, &DailyRewardNotification::Refresh);
  // Needed after subscribing, since changes made while the mark was disabled did not reach it.
  Refresh();
}

void DailyRewardNotification::Refresh() {
  // The mark does not see the screen's configs, so totalRewardDays must equal their number, or the
  // two would disagree about whether gifts are left.
  UpdateNotificationUI(DailyRewardScreen::CheckHasUnclaimedReward(totalRewardDays));
}

void DailyRewardNotification::OnDisable() {
  DailyRewardScreen::OnDailyRewardStatusUpdated().Remove(
      this, &DailyRewardNotification::UpdateNotificationUI);
  New_Day::Begun().Remove(this, &DailyRewardNotification::Refresh);
  StopPulse();
}

void DailyRewardNotification::UpdateNotificationUI(bool hasReward) {
  if (!notifyIconImage) return;
  notifyIconImage->Owner().SetActive(hasReward);
  if (hasReward)
    Pulse();
  else
    StopPulse();
}

void DailyRewardNotification::Pulse() {
  // Status updates can repeat while a gift waits. A pulse that already runs goes on, instead of a
  // second one being started on the same icon.
  if (pulseTween.IsAlive()) return;
  pulseTween = Tween::Scale(notifyIconImage->GetTransform(), 1.15f, 0.6f)
                   .SetEase(Ease::InOutSine)
                   .SetLoops(-1, TweenLoop::Yoyo)
                   .SetUnscaled();
}

// The scale goes back to 1 after the kill, so the icon does not stay enlarged and the next pulse
// starts from its normal size.
void DailyRewardNotification::StopPulse() {
  pulseTween.Kill();
  if (notifyIconImage) notifyIconImage->GetTransform().SetLocalScale(Vec3(1));
}

}  // namespace Game
