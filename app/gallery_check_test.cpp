#include <gtest/gtest.h>

#include <cstdlib>

#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/input/input_script.h"
#include "engine/render/capture.h"
#include "engine/testing/test_game.h"
#include "engine/text/text.h"

namespace {

using namespace Parlex;

// A picture to look at, when KEYFIELD_PICTURES names a folder.
void Keep(const char* name) {
  if (const char* folder = std::getenv("KEYFIELD_PICTURES"))
    Capture::Frame().SavePng(std::string(folder) + "/" + name + ".png");
}

TEST(GalleryTest, EveryWidgetAnswersAPerson) {
  TestGame game({.gameContent = true,
                 .scene = "scenes/dev_gallery.scene.json",
                 .screen = ScreenMode::OffScreen,
                 .developer = true});
  game.Seconds(1);
  Ref<SceneObject> panel = game.Find("Canvas/Safe area/Group fade/Panel");
  InputScript::Click({194, 518});  // hides it
  game.Seconds(0.5);
  EXPECT_FALSE(panel->ActiveSelf());
  InputScript::Click({85, 518});
  game.Seconds(0.5);
  EXPECT_TRUE(panel->ActiveSelf());

  InputScript::Click({1140, 90});
  game.Seconds(0.6);
  Keep("gallery_toast");
  ASSERT_TRUE(Scenes::FindFirst<UINotificationText>());

  InputScript::Click({1140, 160});
  game.Seconds(0.6);
  Keep("gallery_popup");
  ASSERT_EQ(PopupManager::Count(), 1);
  InputScript::Click({640, 210});  // its button
  game.Seconds(0.5);
  EXPECT_EQ(PopupManager::Count(), 0);

  float before = game.Find("Canvas/Safe area")->GetRect()->AnchorMin().x;
  InputScript::Tap(KeyCode::N);
  game.Frames(2);
  EXPECT_GT(game.Find("Canvas/Safe area")->GetRect()->AnchorMin().x, before);
  Keep("gallery_notch");
}

}  // namespace
