/*
 * Runs a small scene with one object that has an Image and a UIImageAnimated of three frames at 10
 * per second, and checks which picture shows as time passes. Start builds the game from JSON, the
 * test steps it by short frames, and Shown reads back the sprite in the Image. The checks fall in
 * the middle of a frame's tenth of a second, so rounding in the summed steps can't tip them.
 */
#include "base/ui/animation/frame_animations.h"

#include <gtest/gtest.h>

#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

// Sprites without a picture: only their identity counts here.
constexpr char kPage[] = R"({"type": "Sprite"})";

class FlipBookTest : public testing::Test {
 protected:
  TestGame Start(const std::string& fields) {
    // The extra fields are pasted in behind the frame list, so a string that isn't empty has to
    // begin with a comma.
    return TestGame(
        {.files = {{"a.scene.json", R"({"objects": [{"name": "Book", "rect": {}, "components": [
      {"type": "Image"}, {"type": "UIImageAnimated", "_fps": 10,
       "_frames": ["p0.sprite.json", "p1.sprite.json", "p2.sprite.json"])" +
                                        fields + "}]}]}"},
                   {"p0.sprite.json", kPage},
                   {"p1.sprite.json", kPage},
                   {"p2.sprite.json", kPage}}});
  }
  static std::string Shown(const TestGame& game) {
    Ref<Image> image = game.Get<Image>("Book");
    return image->GetSprite() ? image->GetSprite()->Name().substr(0, 2) : "nothing";
  }
};

TEST_F(FlipBookTest, ShowsEachFrameForItsTime) {
  TestGame game = Start("");
  Ref<UIImageAnimated> book = game.Get<UIImageAnimated>("Book");
  std::string heard;
  book->OnAnimated.Add(nullptr, [&](int frame, int count) {
    heard += std::to_string(frame) + "/" + std::to_string(count) + " ";
  });
  book->OnStop.Add(nullptr, [&] { heard += "stop"; });
  game.Frame(0.001);
  EXPECT_EQ(Shown(game), "p0");
  game.Frames(5, 0.01);
  EXPECT_EQ(Shown(game), "p0");
  game.Frames(10, 0.01);
  EXPECT_EQ(Shown(game), "p1");
  // About 0.28 s have passed, still short of 0.3, so the last picture shows but 3/3 has not been
  // reported. A frame is reported when its time is over, not when it appears.
  game.Frames(13, 0.01);
  EXPECT_EQ(Shown(game), "p2");
  EXPECT_EQ(heard, "1/3 2/3 ");
  game.Frames(10, 0.01);
  EXPECT_EQ(Shown(game), "p2");
  EXPECT_EQ(heard, "1/3 2/3 3/3 stop");
}

TEST_F(FlipBookTest, ReverseBeginsAtTheLastFrameAndHides) {
  for (const char* loops :
       {"", R"(, "_loopCount": -1)", R"(, "_loopCount": 4, "_loopType": "Yoyo")"}) {
    TestGame game = Start(loops);
    game.Frame(0.001);
    Ref<UIImageAnimated> book = game.Get<UIImageAnimated>("Book");
    int told = 0;
    book->OnStop.Add(nullptr, [&] { ++told; });
    // Backwards the pictures change at about 0.1 and 0.2 s, and at 0.3 s the object is switched
    // off. The loop settings change nothing in this, and OnStop stays silent.
    book->PlayReverse();
    EXPECT_EQ(Shown(game), "p2") << loops;
    game.Frames(5, 0.01);
    EXPECT_EQ(Shown(game), "p2") << loops;
    game.Frames(10, 0.01);
    EXPECT_EQ(Shown(game), "p1") << loops;
    game.Frames(10, 0.01);
    EXPECT_EQ(Shown(game), "p0") << loops;
    EXPECT_TRUE(book->Owner().ActiveSelf());
    game.Frames(10, 0.01);
    EXPECT_FALSE(book->Owner().ActiveSelf()) << loops;
    EXPECT_EQ(told, 0);
  }
}

TEST_F(FlipBookTest, WithoutAFrameRateItStandsStill) {
  // Start has already written this key, so the test relies on the later value being the one that
  // counts.
  TestGame game = Start(R"(, "_fps": 0)");
  game.Seconds(1);
  EXPECT_EQ(Shown(game), "p0");
}

}  // namespace
}  // namespace Parlex
