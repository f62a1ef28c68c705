#pragma once

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "engine/render/sprite.h"
#include "game/key_field/index_texture.h"

namespace Game {

// A paint to buy: what it looks like on keys and what every freshly painted key pays.
class PKB_Ink_Asset : public Asset {
 public:
  const std::string& Key() const { return Name(); }  // its key in the save
  const std::string& DisplayName() const { return _displayName; }
  const Shared<Sprite>& Frame() const { return _frame; }  // in the shop; may be none
  const Shared<Sprite>& Thumbnail() const { return _thumbnail; }
  int MoneyPerStep() const { return _moneyPerStep; }
  const Color& GetColor() const { return _color; }
  Rgba8 Color32() const { return Rgba8::From(_color); }
  const Shared<Texture>& Pattern() const { return _pattern; }  // on painted keys; may be none
  double UnlockPrice() const;

  bool IsUnlocked() const;
  bool IsEquipped() const;
  void Unlock();  // for money; a message says when there is too little
  void Equip();   // only when unlocked

  void Describe(Fields& fields) override;

 private:
  std::string _displayName;
  Shared<Sprite> _frame, _thumbnail;
  int _moneyPerStep = 3;
  Color _color = Color::White;
  Shared<Texture> _pattern;
  std::string _unlockPriceStr = "0";  // compact notation
};

}  // namespace Game
