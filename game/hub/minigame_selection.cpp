/*
 * Fills the hub's list once, at the start. The first active minigame gets the large template above
 * the grid, and the others get the small one inside it.
 */
#include "game/hub/minigame_selection.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "game/hub/factory_minigame.h"
#include "game/shell/save/data_minigame.h"

namespace Game {

REGISTER_TYPE(Minigame_Selection, "Game.Minigame_Selection", Component);

void Minigame_Selection::Describe(Fields& fields) {
  fields("_scrollRect", _scrollRect);
  fields("_selectionItemSmall", _selectionItemSmall);
  fields("_selectionItemLarge", _selectionItemLarge);
  fields("_contentOdd", _contentOdd);
  fields("_contentOddGrid", _contentOddGrid);
}

void Minigame_Selection::OnStart() {
  Data_Minigame::ResetComplete();
  _contentOdd->Owner().SetActive(true);
  _scrollRect->SetContent(_contentOdd);

  bool isFirst = true;
  for (const auto& minigame : Factory_Minigame::GetActiveListMinigame()) {
    const Ref<Transform> place = isFirst ? _contentOdd : _contentOddGrid;
    Ref<Minigame_Selection_Item> item =
        ExtensionsGameObject::Create(isFirst ? _selectionItemLarge : _selectionItemSmall, place);
    // Comes before Init, because the item's OnCreate locks its button and Init unlocks it again
    // unless a scene is loading. If OnCreate ran last, the button would stay locked.
    item->Owner().SetActive(true);
    item->Init(minigame);
    if (isFirst) {
      // Moves the large item ahead of what the content already holds.
      item->GetTransform().SetAsFirstSibling();
      _contentOddGrid->SetSize({_contentOddGrid->Size().x, 747});
      if (item->Status()) item->Status()->ForceLayoutIconPercent(0.3f);
    }
    isFirst = false;
  }
}

}  // namespace Game
