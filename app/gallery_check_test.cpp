#include <gtest/gtest.h>

#include <cstdlib>

#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "base/ui/view/view_container.h"
#include "engine/input/input_script.h"
#include "engine/render/capture.h"
#include "engine/testing/test_game.h"
#include "engine/text/text.h"

namespace {

using namespace Parlex;

TEST(GalleryTest, EveryWidgetAnswersAPerson) {
  TestGame game({.gameContent = true,
                 .scene = "scenes/dev_gallery.scene.json",
                 .drawsOnlyKept = true,
                 .developer = true});
  game.Frames(20, 0.05);
  Ref<SceneObject> panel = game.Find("Canvas/Safe area/Group fade/Panel");
  InputScript::Click({194, 518});  // hides it
  game.Frames(10, 0.05);
  EXPECT_FALSE(panel->ActiveSelf());
  InputScript::Click({85, 518});
  game.Frames(10, 0.05);
  EXPECT_TRUE(panel->ActiveSelf());

  InputScript::Click({1140, 90});
  game.Frames(12, 0.05);
  game.Keep("gallery_toast");
  ASSERT_TRUE(Scenes::FindFirst<UINotificationText>());

  InputScript::Click({1140, 160});
  game.Frames(12, 0.05);
  game.Keep("gallery_popup");
  ASSERT_EQ(PopupManager::Count(), 1);
  InputScript::Click({640, 210});  // its button
  game.Frames(10, 0.05);
  EXPECT_EQ(PopupManager::Count(), 0);

  InputScript::Click({612, 605});
  game.Frames(12, 0.05);
  game.Keep("gallery_view");
  ASSERT_TRUE(ViewContainer::Instance()->GetTopView());
  InputScript::Click({640, 120});  // beside it
  game.Frames(10, 0.05);
  EXPECT_FALSE(ViewContainer::Instance()->GetTopView());

  float before = game.Find("Canvas/Safe area")->GetRect()->AnchorMin().x;
  InputScript::Tap(KeyCode::N);
  game.Frames(2);
  EXPECT_GT(game.Find("Canvas/Safe area")->GetRect()->AnchorMin().x, before);
  game.Keep("gallery_notch");
}

}  // namespace
