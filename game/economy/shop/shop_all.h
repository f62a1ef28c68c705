#pragma once

#include "base/core/components/mono_singleton.h"
#include "base/core/components/ui_button_base.h"
#include "engine/render/sprite.h"
#include "game/economy/economy_events.h"
#include "game/economy/shop/shop_types.h"

namespace Game {

// The shop hub: one popup with a row of tabs and a panel for each. It is open while this exists.
// Event_Shop_All_TabSelected changes the tab.
class Shop_All : public Parlex::MonoSingleton<Shop_All> {
 public:
  bool PersistAcrossScenes() const override { return false; }
};

// Opens the hub.
class Shop_All_Button : public Parlex::UIButtonBase {
 public:
  void Describe(Fields& fields) override;

 protected:
  void Button_OnClick() override;

 private:
  Shop_All_Type _type = Shop_All_Type::Cup;
  Ref<SceneObject> _popup;
};

class Shop_All_Tab : public Parlex::UIButtonBase {
 public:
  void UpdateName();  // for authors: names the object after its tab

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Button_OnClick() override;

 private:
  void OnTabSelected(const Event_Shop_All_TabSelected* event);

  Shop_All_Type _type = Shop_All_Type::Cup;
  Shared<Sprite> _frameOff, _frameOn;
};

// One panel.
class Shop_All_Content : public Component {
 public:
  static Event<Shop_All_Type>& ContentActivated();  // raised by a panel when it is shown

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnTabSelected(const Event_Shop_All_TabSelected* event);

  Ref<SceneObject> _root;
  Shop_All_Type _type = Shop_All_Type::Cup;
};

}  // namespace Game
