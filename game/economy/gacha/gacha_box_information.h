#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "game/character/item/item_asset.h"
#include "game/economy/economy_events.h"

class Text;

namespace Game {

// Shows what was in a box. One button puts the item on, the other doesn't; both end the opening.
// The back key counts as the second one.
class Gacha_Box_UI_Information : public Parlex::MonoSingleton<Gacha_Box_UI_Information> {
 public:
  static bool IsShowing();

  void Init(const Shared<Item_Asset>& item, bool isDuplicate, float showDuration = 0.2f);
  void Init(const Shared<Item_Asset>& item, float showDuration = 0.2f) {
    Init(item, false, showDuration);
  }
  void Show(float duration);
  void Hide(float duration);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnInformation(const Event_Gacha_Box_Information* event);
  void PlayIntro();
  Vec2 PlaceAboveScreen(const RectTransform& rect) const;
  void OnEquipClick();
  void OnNoThankClick();

  Ref<SceneObject> _root;
  Ref<CanvasGroup> _canvasGroup;
  Ref<::Text> _txtTitle, _txtName;
  Ref<::Button> _btnEquip, _btnNoThank;

  Shared<Item_Asset> _config;
  std::optional<Vec2> _titlePlace, _namePlace;  // as authored
  Sequence _introSequence;
  Tween _visibilityTween, _tweenDelay;
};

}  // namespace Game
