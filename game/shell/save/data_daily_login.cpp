/*
 * Makes the start day's cell in Init, because StartUtcDay dereferences it, and makes a day's flag
 * when it is first asked for.
 */
#include "game/shell/save/data_daily_login.h"

namespace Game {

using Parlex::DataValue;
using Parlex::EnsureCell;

void Data_DailyLogin::Describe(Fields& fields) {
  fields("_status", _status);
  fields("_startUtcDay", _startUtcDay);
}
void Data_DailyLogin::Init() {
  DataBlock::Init();
  EnsureCell(_startUtcDay, -1);
}
DataValue<int64_t>& Data_DailyLogin::StartUtcDay() { return *Instance()._startUtcDay; }
DataValue<bool>& Data_DailyLogin::Get(int day) {
  // Days below 1 share the first day's flag.
  return EnsureCell(Instance()._status, std::max(1, day), false);
}

}  // namespace Game
