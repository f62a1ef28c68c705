/*
 * Works out from the save and the UTC date which day of the login calendar is open, and leads the
 * popup to a fitting day. DaysPassed counts from a stored first day, CurrentDayIndex holds that
 * count within the calendar, and GetClaimState combines it with the claimed flags. ShowPopup picks
 * its day by these states.
 */
#include "game/economy/daily/factory_daily_login.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/economy/daily/daily_login.h"
#include "game/shell/save/data_daily_login.h"

namespace Game {

REGISTER_TYPE(Factory_DailyLogin, "Game.Factory_DailyLogin", Asset);

void Factory_DailyLogin::Describe(Fields& fields) {
  fields("_configs", _configs);
  fields("_todayFrame", _todayFrame);
  fields("_normalFrame", _normalFrame);
  fields("_premiumFrame", _premiumFrame);
  fields("_specialFrame", _specialFrame);
  fields("_popup", _popup);
}

const Shared<Sprite>& Factory_DailyLogin::GetFrame(Daily_Login_Day_Type type) {
  switch (type) {
    case Daily_Login_Day_Type::Special: return SpecialFrame();
    case Daily_Login_Day_Type::Premium: return PremiumFrame();
    default: return NormalFrame();
  }
}

// The first day is stored once: a clock that is wrong for a while must not use up the gifts.
int64_t Factory_DailyLogin::DaysPassed() {
  Parlex::DataValue<int64_t>& start = Data_DailyLogin::StartUtcDay();
  // A negative value means that no first day is stored yet, so the first query of all fixes it.
  if (start.Value() < 0) start.SetValue(Clock::UtcDay());
  // A clock set back to before the first day gives 0, not a negative count.
  return std::max(Clock::UtcDay() - start.Value(), int64_t{0});
}

int Factory_DailyLogin::CurrentDayIndex() {
  // With 7 days, 9 days passed still give index 6. An empty calendar gives -1.
  return static_cast<int>(std::min(DaysPassed(), std::ssize(Configs()) - 1));
}

Daily_Login_Claim_State Factory_DailyLogin::GetClaimState(int dayIndex) {
  using enum Daily_Login_Claim_State;
  if (dayIndex < 0 || dayIndex >= std::ssize(Configs())) return Locked;
  // Checked before the date, so a claimed day stays claimed when the clock is set back.
  if (Data_DailyLogin::Get(dayIndex + 1).Value()) return Claimed;
  int today = CurrentDayIndex();
  // With today at 2, an unclaimed day 1 is Missed and 3 is Locked. The last day never becomes
  // Missed, as today stops there.
  return dayIndex < today ? Missed : dayIndex == today ? Today : Locked;
}

Parlex::DataValue<bool>* Factory_DailyLogin::Status(const Shared<Daily_Login_Asset>& day) {
  if (!day) return nullptr;
  auto place = std::ranges::find(Configs(), day);
  bool isKnown = place != Configs().end();
  // The third config has place 2 and so uses flag 3 of the save.
  return &Data_DailyLogin::Get(isKnown ? static_cast<int>(place - Configs().begin()) + 1 : 1);
}

// If several days give the thing, one that can be fetched now comes before a later one.
static int DayWith(const Shared<Asset>& thing) {
  using enum Daily_Login_Claim_State;
  const std::vector<Shared<Daily_Login_Asset>>& days = Factory_DailyLogin::Configs();
  // The state is the outer loop, so a missed day 5 wins over a locked day 2. Claimed days are not
  // searched; if nothing else fits, today is shown.
  for (Daily_Login_Claim_State state : {Today, Missed, Locked})
    for (size_t i = 0; i < days.size(); ++i) {
      const int day = static_cast<int>(i);
      if (days[i] && days[i]->Gives(thing) && Factory_DailyLogin::GetClaimState(day) == state)
        return day;
    }
  return Factory_DailyLogin::CurrentDayIndex();
}

void Factory_DailyLogin::ShowPopup(const Shared<Asset>& thing) {
  if (!Loaded()._popup) return Log::Error("Factory_DailyLogin has no popup template");
  Ref<Parlex::Popup> popup = Parlex::PopupManager::Create(Loaded()._popup);
  if (Ref<Daily_Login> calendar = popup ? popup->GetInChildren<Daily_Login>() : nullptr)
    calendar->ShowDay(DayWith(thing));
}

}  // namespace Game
