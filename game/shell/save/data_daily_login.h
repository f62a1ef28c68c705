#pragma once

#include "base/core/data/data_block.h"

namespace Game {

// Which days' login rewards were claimed.
class Data_DailyLogin : public Parlex::DataBlock<Data_DailyLogin> {
 public:
  static Parlex::DataValue<int64_t>& StartUtcDay();  // when the calendar began; -1 before it
  static Parlex::DataValue<bool>& Get(int day);      // days count from 1

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  std::map<int, Parlex::DataCell<bool>> _status;
  Parlex::DataCell<int64_t> _startUtcDay;
};

}  // namespace Game
