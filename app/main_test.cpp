#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <thread>

#include <gtest/gtest.h>

#include "engine/core/commit.h"
#include "engine/core/files.h"
#include "engine/core/preferences.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "game/testing/own_content.h"

namespace {

// Plays a few frames and returns the exit code. The graphics driver may leak memory of its own,
// which must not count as a failure.
int Play(const std::string& dataFolder) {
  const std::filesystem::path tests = std::filesystem::read_symlink("/proc/self/exe");
  setenv("GAME", (tests.parent_path() / "keyfield").c_str(), 1);
  setenv("DATA", dataFolder.c_str(), 1);
  return WEXITSTATUS(
      std::system("env -u DISPLAY -u WAYLAND_DISPLAY ASAN_OPTIONS=\"$ASAN_OPTIONS:detect_leaks=0\""
                  " \"$GAME\" --frames 3 --data \"$DATA\" > /dev/null 2>&1"));
}

TEST(MainTest, StartsOnlyIfItCanSaveAndIsAloneWithItsSaves) {
  TestGame first(Game::OwnContent());
  EXPECT_EQ(Play(first.DataFolder()), 0);
  ASSERT_TRUE(Files::LockPersistentFolder());
  EXPECT_EQ(Play(first.DataFolder()), 1);

  const std::string link = first.DataFolder() + "/link";
  std::filesystem::create_symlink("missing disk", link);
  EXPECT_EQ(Play(link), 1);
}

// Xlib ends the program like this when the screen goes before the game.
TEST(MainTest, AnExitFromWithinSavesUnlessATradeMayBeHalfDone) {
  struct Case {
    FrameSlot slot;
    bool isOnMainThread, isSaved;
  };
  for (auto [slot, isOnMainThread, isSaved] :
       {Case{FrameSlot::Input, true, true}, Case{FrameSlot::Draw, true, true},
        Case{FrameSlot::Draw, false, false}, Case{FrameSlot::HttpAnswers, true, false}}) {
    TestGame game(Game::OwnContent());
    Commit::Finish();  // a process of its own has no thread that could still write
    const pid_t child = ::fork();
    if (child == 0) {
      FrameLoop::Add(slot, [isOnMainThread] {
        Preferences::SetInt("steps", 7);
        Application::Quit();  // a logout asks for it, too
        if (isOnMainThread) std::exit(1);
        std::thread([] { std::exit(1); }).join();
      });
      game.Frame();
      ::_exit(2);
    }
    int status = 0;
    ::waitpid(child, &status, 0);
    EXPECT_EQ(WEXITSTATUS(status), 1);
    const auto saved = Files::ReadText(game.DataFolder() + "/preferences.json");
    EXPECT_EQ(saved && saved->find("\"steps\": 7") != std::string::npos, isSaved)
        << EnumText(slot) << isOnMainThread;
  }
}

}  // namespace
