/*
 * Loads two scenes in turn, twelve times over, and prints the GPU objects, bytes and draw calls
 * after each load. No check compares the numbers; growth from one round to the next has to be read
 * from the output.
 */
#include <gtest/gtest.h>
#include "engine/render/gpu.h"
#include "engine/render/window.h"
#include "engine/scene/scenes.h"
#include "game/testing/road.h"
namespace Game {
TEST(ThrowawayGame, ScenesLeaveNothing) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  for (int i = 0; i < 12; ++i) {
    const char* to = i % 2 ? "Home" : "World1";
    Scenes::Load(to);
    ASSERT_TRUE(road.Reaches([&] { return road.IsIn(to) && !Scenes::IsLoading(); }));
    road.Seconds(0.3);
    if (Window::HasDevice()) { Window::SetDraws(true); road.Frames(2); Window::SetDraws(false); road.Frame(); }
    printf("%s objects %d bytes %lld calls %d\n", to, DrawStatistics::Last().gpuObjects, static_cast<long long>(DrawStatistics::Last().gpuBytes), DrawStatistics::Last().drawCalls);
  }
}
}  // namespace Game
