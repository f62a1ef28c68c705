#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/presentation/ui/bound_call.h"
#include "game/speed_course/course_assets.h"

namespace Game {

// One stage of the popup. The way there costs cups or an ad.
class ZTL_Teleport_Popup_Item : public Component {
 public:
  const Shared<ZTL_Teleport_Asset>& Asset() const { return _asset; }
  void Init(const Shared<ZTL_Teleport_Asset>& stage);
  void ShowInLesson();  // paying then also gives the cups that are missing

  bool TriggerEntrophyClick();  // false without the cups, or when it was never reached
  RectTransform* EntrophyButtonRect() const;
  void FocusEntrophyButton(const std::string& message, const BoundCall& onCompleted,
                           const Vec2& extraSize = {0, 0});

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void UpdateTexts();
  bool IsOpen() const;  // else it says what is missing
  void OnAdsClicked();

  Ref<::Text> _txtStage, _txtEntrophy;
  Ref<Button> _btnTeleportEntrophy, _btnTeleportAds;
  Ref<SceneObject> _goReached, _goLock;
  std::vector<Ref<Image>> _grayscaleImages;  // grey while it is locked
  Color _notEnoughEntrophyColor = Color::Red, _defaultEntrophyColor;
  bool _isInLesson = false;
  Shared<ZTL_Teleport_Asset> _asset;
};

// The stages that the player can go back to: those reached, and the first one in any case.
class ZTL_Teleport_Popup : public Parlex::MonoSingleton<ZTL_Teleport_Popup> {
 public:
  void CloseAds();  // leaves without a choice, perhaps past an ad

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void FocusTutorialItem();
  void OnTutorialFocusClicked();

  Ref<ScrollView> _scrollRect;
  Ref<ZTL_Teleport_Popup_Item> _itemPrefab;
  std::vector<Ref<ZTL_Teleport_Popup_Item>> _items;
  Ref<ZTL_Teleport_Popup_Item> _tutorialFocusItem;
};

}  // namespace Game
