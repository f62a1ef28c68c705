#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/data/data_value.h"
#include "base/core/events/static_bus.h"
#include "engine/render/sprite.h"
#include "game/shell/save/zoomtile_key_type.h"

namespace Game {

// A key sound that can be bought: the clicks that keys make under the player.
class ZTL_Key_Asset : public Asset {
 public:
  using Sound = Shared<Parlex::Audio::AudioConfig>;

  const std::string& KeyName() const { return _name; }
  ZTL_Key_Type Type() const { return _type; }  // is in the saves
  double Price() const { return _price; }      // cups; free ones need no buying
  bool IsDailyLoginOnly() const { return _dailyLoginOnly; }
  const Shared<Sprite>& Frame() const { return _frame; }
  const Shared<Sprite>& Thumbnail() const { return _thumbnail; }
  const std::vector<Sound>& Sfx() const { return _sfx; }
  ZTL_Key_SfxMode SfxMode() const { return _sfxMode; }
  Sound NextSfx(int& lastIndex) const;  // `lastIndex`: the previous one, or -1

  // ---- The player's own
  Parlex::DataValue<bool>& Data() const;  // whether it is unlocked
  bool IsUnlocked() const { return Data().Value(); }
  bool IsEquipped() const;
  void Unlock();
  void Equip();  // unlocks it, too

  void Describe(Fields& fields) override;

 private:
  std::string _name;
  ZTL_Key_Type _type = ZTL_Key_Type::Creamy;
  double _price = 0;
  bool _dailyLoginOnly = false;
  Shared<Sprite> _frame, _thumbnail;
  std::vector<Sound> _sfx;
  ZTL_Key_SfxMode _sfxMode = ZTL_Key_SfxMode::Random;
};

struct Event_ZTL_Key_Equip : Parlex::IEvent {
  const Shared<ZTL_Key_Asset> key;
};

}  // namespace Game
