#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/speed_course/world_asset.h"

namespace Game {

// One world of the popup: its number, the level it asks for, and the button that goes there.
class ZTL_World_Popup_Item : public Component {
 public:
  const Shared<ZTL_World_Asset>& Asset() const { return _asset; }
  void Init(const Shared<ZTL_World_Asset>& world);
  void PlayGoToAttentionPulse();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void UpdateTexts();
  void BtnGoTo_OnClick();

  Ref<Image> _frame;
  std::vector<Shared<Sprite>> _frameSprites;  // the rows take them in turn
  Ref<::Text> _txtStage, _txtLevelRequired, _txtBtnGoTo;
  Ref<Button> _btnGoTo;
  std::vector<Ref<Image>> _grayscaleImages;  // grey while it is locked
  Color _lockedTextColor = Color::Red, _unlockedTextColor;

  Shared<ZTL_World_Asset> _asset;
  bool _isUnlocked = false, _isCurrentWorld = false;
};

// All worlds of the course. When it first offers the second world, the button that goes there
// pulses, and the guide to the gate ends.
class ZTL_World_Popup : public Parlex::MonoSingleton<ZTL_World_Popup> {
 public:
  static constexpr int GateGuideTargetWorldID = 2;

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void CompleteGuide();

  Ref<ScrollView> _scrollRect;
  Ref<ZTL_World_Popup_Item> _itemPrefab;
};

}  // namespace Game
