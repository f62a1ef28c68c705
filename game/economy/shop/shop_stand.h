#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"
#include "game/character/item/item_events.h"
#include "game/economy/economy_events.h"
#include "game/economy/shop/shop_stand_asset.h"
#include "game/npc/battle/area_battle.h"

class Text;

namespace Game {

// A place in a world that offers an item or a skin to a player who steps on it. Some offers are
// free for a few seconds now and then; these stands show a countdown.
class Shop_Stand : public Parlex::OptCollisionRegister<ICharacterCollidable>, public IGuarded {
 public:
  bool IsFreeAvailable() const override;
  float GetSecondsUntilNextFree() const;  // infinite when it never is
  float GetCurrentFreeWindowRemainingSeconds() const;
  bool IsInStock() const;
  bool IsVisibleForInteraction() const { return !_hideWhenOutOfStock || _cachedVisible; }

  void StopClaimState();  // ends the free seconds
  void TickUpdate(float deltaSeconds);
  void Generate();  // makes the model of what it offers
  void Clear();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;

 private:
  void OnItemUnlocked(const Event_Item_Unlocked* event);
  void OnSkinUnlocked(const Event_Character_Skin_Unlocked* event);
  void OnTimeup(const Event_Shop_Stand_Timeup* event);
  void UpdateActive();
  void ShowTime(const std::string& text);
  Ref<SceneObject> MakeSkin() const;
  Ref<SceneObject> MakeItem() const;
  void OpenOffer();

  Ref<Transform> _renderer;  // the model stands below it
  Ref<SceneObject> _fx, _viewPrefab, _canvas;
  Ref<::Text> _txtTime;
  Ref<SceneObject> _goTextFree;
  Shared<Shop_Stand_Asset> _config;
  bool _hideWhenOutOfStock = false;

  bool _freeWithTimeUp = false;
  float _freeWithTimeUpElapsedTime = 0;
  bool _cachedVisible = false, _cachedCanvasVisible = false, _hasCachedActiveState = false;
};

}  // namespace Game
