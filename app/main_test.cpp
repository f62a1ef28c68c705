#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "game/testing/own_content.h"

namespace {

// Plays a few frames and returns the exit code.
int Play(const std::string& dataFolder) {
  const std::filesystem::path tests = std::filesystem::read_symlink("/proc/self/exe");
  const std::string game = tests.parent_path() / "keyfield";
  const std::string command = "env -u DISPLAY -u WAYLAND_DISPLAY '" + game +
                              "' --frames 3 --data '" + dataFolder + "' > /dev/null 2>&1";
  return WEXITSTATUS(std::system(command.c_str()));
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

}  // namespace
