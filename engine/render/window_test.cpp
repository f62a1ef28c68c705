/*
 * Checks that destroying an SDL mutex waits for the thread that holds it. The holder sets
 * isReleased just before it unlocks, so finding it true after SDL_DestroyMutex shows the wait.
 */
#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

namespace {

TEST(WindowTest, ALibraryThatDestroysAMutexWaitsForItsHolder) {
  SDL_mutex* mutex = SDL_CreateMutex();
  std::atomic<bool> isHeld = false, isReleased = false;
  std::thread holder([&] {
    SDL_LockMutex(mutex);
    isHeld = true;
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    isReleased = true;
    SDL_UnlockMutex(mutex);
  });
  while (!isHeld) std::this_thread::yield();
  SDL_DestroyMutex(mutex);
  EXPECT_TRUE(isReleased);
  holder.join();
}

}  // namespace
