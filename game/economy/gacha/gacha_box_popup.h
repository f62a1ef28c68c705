#pragma once

#include "base/core/components/config_asset.h"
#include "base/core/components/mono_singleton.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/character/character_events.h"
#include "game/character/item/item_events.h"
#include "game/economy/gacha/gacha_box_asset.h"

class Text;

namespace Parlex {
class Popup;
}

namespace Game {

class Gacha_Box_Popup;

class Factory_Gacha : public Parlex::ConfigAssetSingleton<Factory_Gacha> {
 public:
  // Returns none while another one is open.
  static Ref<Gacha_Box_Popup> OpenGachaBox(const Shared<Gacha_Box_Asset>& config);

  void Describe(Fields& fields) override { fields("_popup", _popup); }

 private:
  Ref<SceneObject> _popup;
};

// Shows what a box may hold and sells it. It is hidden while the box opens.
class Gacha_Box_Popup : public Parlex::MonoSingleton<Gacha_Box_Popup> {
 public:
  void Init(const Shared<Gacha_Box_Asset>& config);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnOpen(const Event_Gacha_Box_Open*) { SetWaiting(true); }
  void OnOpenEnd(const Event_Gacha_Box_Open_End*) { SetWaiting(false); }
  void SetWaiting(bool isWaiting);
  void OnGemsChanged(const double&) { UpdateGachaButton(); }
  void OnItemUnlocked(const Event_Item_Unlocked*) { UpdateGachaButton(); }
  void UpdateGachaButton();
  void OnGachaClick();
  void OnCloseClick();

  Ref<SceneObject> _root;
  Ref<ScrollView> _scrollRect;
  Ref<class Gacha_Box_Popup_Item> _itemPrefab;
  Ref<::Button> _btnGacha;
  Ref<::Text> _txtName, _txtPrice;
  Ref<::Button> _btnClose;
  Shared<Gacha_Box_Asset> _config;
  Ref<Parlex::Popup> _popup;
};

// An item that the box may hold. Shown as a shadow until the player owns it.
class Gacha_Box_Popup_Item : public Component {
 public:
  void Init(const Shared<Item_Asset>& item, double percent);

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnItemUnlocked(const Event_Item_Unlocked* event);
  void UpdateLock();

  Ref<Image> _thumbAnonymous, _thumbnail;
  Ref<::Text> _txtPercent;
  Ref<SceneObject> _goAnonymous;
  Shared<Item_Asset> _config;
};

}  // namespace Game
