/*
 * Names the four switches in the save file and starts those that loading did not bring as false,
 * so that their accessors find a cell.
 */
#include "base/core/data/data_master.h"

namespace Parlex::Data {

void DataMaster::Describe(Fields& fields) {
  fields("_adsRewardSkip", _adsRewardSkip);
  fields("_adsInterSkip", _adsInterSkip);
  fields("_adsBannerSkip", _adsBannerSkip);
  fields("_uiHidden", _uiHidden);
}

void DataMaster::Init() {
  DataBlock::Init();
  for (DataCell<bool>* cell : {&_uiHidden, &_adsRewardSkip, &_adsInterSkip, &_adsBannerSkip})
    EnsureCell(*cell, false);
}

}  // namespace Parlex::Data
