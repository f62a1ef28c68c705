/*
 * Describes the fields of the settings and developer switches and gives them their defaults.
 * Loading calls Describe first and Init afterwards, and saving calls Describe again.
 */
#include "base/core/data/data_master.h"
#include "base/core/data/data_settings.h"

namespace Parlex {

void Settings::DataSettings::Describe(Fields& fields) {
  fields("_soundVolume", _soundVolume);
  fields("_musicVolume", _musicVolume);
  fields("_vibration", _vibration);
}

void Settings::DataSettings::Init() {
  DataBlock::Init();
  // A stored volume of 0 is an existing cell, so it is not raised to 1.
  EnsureCell(_soundVolume, 1);
  EnsureCell(_musicVolume, 1);
  EnsureCell(_vibration, true);
}

void Data::DataMaster::Describe(Fields& fields) {
  fields("_adsRewardSkip", _adsRewardSkip);
  fields("_adsInterSkip", _adsInterSkip);
  fields("_adsBannerSkip", _adsBannerSkip);
  fields("_uiHidden", _uiHidden);
}

void Data::DataMaster::Init() {
  DataBlock::Init();
  for (DataCell<bool>* cell : {&_uiHidden, &_adsRewardSkip, &_adsInterSkip, &_adsBannerSkip})
    EnsureCell(*cell, false);
}

}  // namespace Parlex
