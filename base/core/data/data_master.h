/*
 * Gives access to four stored switches, loading their block at the first call.
 */
#pragma once

#include "base/core/data/data_block.h"

namespace Parlex::Data {

// Switches for developers.
class DataMaster : public DataBlock<DataMaster> {
 public:
  // The reference stays readable after Delete, but it then belongs to the old block, whose changes
  // are no longer saved.
  static DataValue<bool>& AdsRewardSkip() { return *Instance()._adsRewardSkip; }
  static DataValue<bool>& AdsInterSkip() { return *Instance()._adsInterSkip; }
  static DataValue<bool>& AdsBannerSkip() { return *Instance()._adsBannerSkip; }
  static DataValue<bool>& UIHidden() { return *Instance()._uiHidden; }

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  DataCell<bool> _adsRewardSkip, _adsInterSkip, _adsBannerSkip, _uiHidden;
};

}  // namespace Parlex::Data
