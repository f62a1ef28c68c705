/*
 * Taps through the gallery in one session and checks that each widget answers: hiding and showing,
 * toast, popup, view and safe area. What a step opens is closed again before the next where it
 * would lie in the way, so the order matters.
 */
#include <gtest/gtest.h>

#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "base/ui/view/view_container.h"
#include "engine/input/input_script.h"
#include "engine/testing/test_game.h"
#include "engine/text/text.h"

namespace {

using namespace Parlex;

TEST(GalleryTest, EveryWidgetReactsToInput) {
  TestGame game({.gameContent = true,
                 .scene = "scenes/dev_gallery.scene.json",
                 .drawsOnlyKept = true,
                 .developer = true});
  // Twenty steps of 0.05 seconds give the gallery a second to build up.
  game.Frames(20, 0.05);
  Ref<SceneObject> panel = game.Find("Canvas/Safe area/Group fade/Panel");
  game.Tap("Canvas/Safe area/Group fade/Hide");
  EXPECT_FALSE(panel->ActiveSelf());
  game.Tap("Canvas/Safe area/Group fade/Show");
  EXPECT_TRUE(panel->ActiveSelf());

  game.Tap("Canvas/Safe area/Popup and toast/Toast");
  game.Keep("gallery_toast");
  ASSERT_TRUE(Scenes::FindFirst<UINotificationText>());

  game.Tap("Canvas/Safe area/Popup and toast/Popup");
  game.Keep("gallery_popup");
  ASSERT_EQ(PopupManager::Count(), 1);
  game.Tap("Popups/Root/Hello/Board/OK");
  EXPECT_EQ(PopupManager::Count(), 0);

  game.Tap("Canvas/Safe area/Buttons/View");
  game.Keep("gallery_view");
  ASSERT_TRUE(ViewContainer::Instance()->GetTopView());
  InputScript::Click({640, 120});  // beside it
  // Half a second for the view to close after the click outside it.
  game.Frames(10, 0.05);
  EXPECT_FALSE(ViewContainer::Instance()->GetTopView());

  float before = game.Find("Canvas/Safe area")->GetRect()->AnchorMin().x;
  InputScript::Tap(KeyCode::N);
  game.Frames(2);
  // DeviceKeysCheck moves the left edge only in orientation 3; in another one the notch would cut
  // the height and leave x unchanged.
  EXPECT_GT(game.Find("Canvas/Safe area")->GetRect()->AnchorMin().x, before);
  game.Keep("gallery_notch");
}

}  // namespace
