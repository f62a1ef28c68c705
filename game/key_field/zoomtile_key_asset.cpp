/*
 * Picks the next click of a key sound and keeps track of whether the player has unlocked and
 * equipped it. Both facts live in the saved data, not in the asset.
 */
#include "game/key_field/zoomtile_key_asset.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/key_field/factory_keyboard.h"
#include "game/presentation/config/factory_audio.h"
#include "game/shell/save/data_zoomtile.h"

namespace Game {

REGISTER_TYPE(ZTL_Key_Asset, "Game.ZTL_Key_Asset", Asset);

void ZTL_Key_Asset::Describe(Fields& fields) {
  fields("_name", _name);
  fields("_type", _type);
  fields("_price", _price);
  fields("_dailyLoginOnly", _dailyLoginOnly);
  fields("_frame", _frame);
  fields("_thumbnail", _thumbnail);
  fields("_sfx", _sfx);
  fields("_sfxMode", _sfxMode);
}

ZTL_Key_Asset::Sound ZTL_Key_Asset::NextSfx(int& lastIndex) const {
  int count = static_cast<int>(_sfx.size());
  if (count == 0) return {};
  if (_sfxMode == ZTL_Key_SfxMode::Sequence) {
    // A start at -1 gives 0; with three sounds, 2 is followed by 0.
    lastIndex = (lastIndex + 1) % count;
  } else if (count == 1) {
    lastIndex = 0;
  } else if (lastIndex < 0 || lastIndex >= count) {
    lastIndex = Random::Global().Range(0, count);
  } else {
    // With four sounds and 1 as the last, the draw is 0, 1 or 2 and becomes 0, 2 or 3, each
    // equally likely.
    int other = Random::Global().Range(0, count - 1);  // any but the last one
    lastIndex = other + (other >= lastIndex ? 1 : 0);
  }
  return _sfx[static_cast<size_t>(lastIndex)];
}

// ---- The player's own

Parlex::DataValue<bool>& ZTL_Key_Asset::Data() const {
  Parlex::DataValue<bool>& isUnlocked = Data_Zoomtile::GetKey(_type);
  // Reading has a side effect: a free sound is stored as unlocked the first time anybody asks.
  if (_price <= 0 && !_dailyLoginOnly) isUnlocked.SetValue(true);
  return isUnlocked;
}

bool ZTL_Key_Asset::IsEquipped() const { return Data_Zoomtile::KeyEquipped().Value() == _type; }

void ZTL_Key_Asset::Unlock() {
  // Keeps the purchase sound from playing again, as Equip comes through here each time.
  if (IsUnlocked()) return;
  Data().SetValue(true);
  Parlex::Audio::AudioManager::Play(Factory_Audio::SfxItemPurchased());
}

void ZTL_Key_Asset::Equip() {
  Unlock();
  // Saved before the event goes out, so listeners that ask IsEquipped get the new answer.
  Data_Zoomtile::KeyEquipped().SetValue(_type);
  Parlex::StaticBus<Event_ZTL_Key_Equip>::Post({.key = Factory_Keyboard::GetKey(_type)});
}

}  // namespace Game
