#include "game/economy/daily/factory_daily_login.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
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
  if (start.Value() < 0) start.SetValue(Clock::UtcDay());
  return std::max(Clock::UtcDay() - start.Value(), int64_t{0});
}

int Factory_DailyLogin::CurrentDayIndex() {
  return static_cast<int>(std::min(DaysPassed(), std::ssize(Configs()) - 1));
}

Daily_Login_Claim_State Factory_DailyLogin::GetClaimState(int dayIndex) {
  using enum Daily_Login_Claim_State;
  if (dayIndex < 0 || dayIndex >= std::ssize(Configs())) return Locked;
  if (Data_DailyLogin::Get(dayIndex + 1).Value()) return Claimed;
  int today = CurrentDayIndex();
  return dayIndex < today ? Missed : dayIndex == today ? Today : Locked;
}

Parlex::DataValue<bool>* Factory_DailyLogin::Status(const Shared<Daily_Login_Asset>& day) {
  if (!day) return nullptr;
  auto place = std::ranges::find(Configs(), day);
  bool isKnown = place != Configs().end();
  return &Data_DailyLogin::Get(isKnown ? static_cast<int>(place - Configs().begin()) + 1 : 1);
}

void Factory_DailyLogin::ShowPopup() {
  if (Loaded()._popup)
    Parlex::PopupManager::Create(Loaded()._popup);
  else
    Log::Error("Factory_DailyLogin has no popup template");
}

}  // namespace Game
