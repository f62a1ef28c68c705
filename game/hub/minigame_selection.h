#pragma once

#include "game/hub/minigame_selection_item.h"

class ScrollView;

namespace Game {

// The hub's list: the first minigame large, the others in a grid below it.
class Minigame_Selection : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  Ref<ScrollView> _scrollRect;
  Ref<Minigame_Selection_Item> _selectionItemSmall, _selectionItemLarge;  // templates
  Ref<RectTransform> _contentOdd, _contentOddGrid;
};

}  // namespace Game
