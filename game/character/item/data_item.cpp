#include "game/character/item/data_item.h"

namespace Game {

void Data_Item::Describe(Fields& fields) {
  fields("_data", _data);
  fields("_equipped", _equipped);
  fields("_equippedBuff", _equippedBuff);
}

void Data_Item::Init() {
  DataBlock::Init();
  Parlex::EnsureCell(_equipped, "");
  Parlex::EnsureCell(_equippedBuff, "");
  _equippedBuff->SetValue("");
  // Nothing is on loan when the game starts.
  for (auto& [id, item] : _data) item.isUnlockThisSession = false;
}

}  // namespace Game
