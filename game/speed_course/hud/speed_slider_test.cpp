/*
 * Checks the conversion to displayed speed, then plays on the course to test the slider. Clicks at
 * its middle and its end have to change the runner's limit and show the readout, which must vanish
 * again by itself. Last, a limit set from outside has to reach the slider.
 */
#include "game/speed_course/hud/speed_slider.h"

#include "game/character/motor/character_kc.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(SpeedSliderTest, LimitsTheRunnerAndShowsTheNewSpeed) {
  EXPECT_FLOAT_EQ(Player_SpeedSliderFeedback::ToDisplaySpeed(3), 1);
  EXPECT_FLOAT_EQ(Player_SpeedSliderFeedback::ToDisplaySpeed(10.3f), 35.5f);

  Road game;
  ASSERT_TRUE(game.GoHome() && game.GoToCourse());
  Data_Zoomtile::Level().SetValue(60);
  game.Seconds(0.5);
  const Ref<CharacterKC>& controller = Road::Runner()->Controller();
  const float full = controller->StableMoveSpeedMax();
  Ref<Player_SpeedSliderFeedback> slider = Scenes::FindFirst<Player_SpeedSliderFeedback>();
  ASSERT_TRUE(slider);
  auto readout = [&] { return slider->Owner().GetInChildren<CanvasGroup>()->Alpha(); };
  EXPECT_EQ(readout(), 0);

  const Vec3 middle = slider->GetTransform().Position();
  InputScript::Click({middle.x, middle.y});
  game.Frames(3);
  game.Keep("speed_slider");
  EXPECT_NEAR(controller->SpeedLimitFactor(), 0.5f, 0.02f);
  EXPECT_LT(controller->StableMoveSpeedMax(), full);
  EXPECT_EQ(readout(), 1);
  const RectTransform& rect = *slider->Owner().GetRect();
  // One unit inside the upper corner, so that the click still hits the slider; the limit is then
  // only almost 1, hence the tolerance below.
  InputScript::Click(Vec2(rect.PointToWorld(Vec3(rect.LocalRect().Max() - Vec2(1), 0))));
  game.Frames(3);
  EXPECT_NEAR(controller->StableMoveSpeedMax(), full, 0.1f);
  // Longer than the default second of display plus 0.15 seconds of fading.
  game.Seconds(1.3);
  EXPECT_EQ(readout(), 0);
  controller->SetSpeedLimitFactor(1);  // changed by something else
  game.Frames(2);
  EXPECT_EQ(slider->Get<Slider>()->Value(), 1);
}

}  // namespace
}  // namespace Game
