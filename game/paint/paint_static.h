#pragma once

#include "base/core/data/data_value.h"

namespace Game {

class PKB_Field_Expand;
class PKB_Item_RNG_Lever;

// What the player stands at in the painting game. Both are none outside of it.
class PKB_Static {
 public:
  template <class T>
  using Selection = Parlex::DataValue<Ref<T>>;

  static Selection<PKB_Field_Expand>* SelectedExpand();
  static Selection<PKB_Item_RNG_Lever>* SelectedRngLever();

  static void InitSession();
  static void CleanSession();

  // Called by things when the player comes to them and leaves them.
  template <class T>
  static void Select(Selection<T>* selection, T* thing) {
    if (selection) selection->SetValue(thing);
  }
  template <class T>
  static void Unselect(Selection<T>* selection, T* thing) {
    if (selection && selection->Value() == thing) selection->SetValue({});
  }
};

}  // namespace Game
