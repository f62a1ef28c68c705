#pragma once

#include "base/core/components/ui_button_base.h"
#include "engine/ui/layout_group.h"
#include "game/hub/minigame_selection_asset.h"
#include "game/shell/shell_events.h"

class Image;

namespace Game {

// The status row of a hub entry.
class Minigame_Selection_Item_Status : public Component {
 public:
  void ForceLayoutIconPercent(float percent);  // the icon's share of the row

  void Describe(Fields& fields) override { fields("_layoutIcon", _layoutIcon); }

 private:
  Ref<LayoutElement> _layoutIcon;
};

// One minigame in the hub. Picking one disables all of them until another can be picked.
class Minigame_Selection_Item : public Parlex::UIButtonBase {
 public:
  void Init(const Shared<Minigame_Selection_Asset>& config);
  const Shared<Minigame_Selection_Asset>& Config() const { return _config; }
  void SetInteractable(bool interactable);
  const Ref<Minigame_Selection_Item_Status>& Status() const { return _status; }

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Button_OnClick() override;

 private:
  void OnPicked(const Event_Minigame_Selection*) { SetInteractable(false); }
  void OnBusyChanged(bool);
  void ShowTexts();

  Ref<::Text> _txtTitle, _txtOnline;
  Ref<Image> _imgThumbnail;
  Ref<SceneObject> _commingSoon;
  Ref<Minigame_Selection_Item_Status> _status;
  Shared<Minigame_Selection_Asset> _config;
  int _online = 0;
};

}  // namespace Game
