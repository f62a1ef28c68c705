/*
 * Checks the Files functions, and the preferences stored through them, against the real file
 * system. The fixture gives every test a fresh temporary folder as the persistent folder and
 * removes it afterwards. Two tests fork a second process, since neither a lock held elsewhere nor
 * a writer killed halfway can be shown within one. Preferences are written out with Commit::Finish
 * before a test resets the state of the run or looks at the saved file.
 */
#include "engine/core/files.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/core/commit.h"
#include "engine/core/preferences.h"
#include "engine/core/run_static.h"

namespace {

class FilesTest : public testing::Test {
 protected:
  FilesTest() {
    // An array and not a pointer to a literal, because mkdtemp writes the final name into it.
    char name[] = "/tmp/keyfield_files_XXXXXX";
    folder = ::mkdtemp(name);
    Files::SetPersistentFolder(folder);
  }
  // ResetAll makes the preferences be read anew, so values from one test don't reach the next in
  // the same process.
  ~FilesTest() override {
    std::filesystem::remove_all(folder);
    Files::SetPersistentFolder({});
    RunStaticBase::ResetAll();
  }
  std::string folder;
};

TEST_F(FilesTest, WritesAndReads) {
  std::string path = folder + "/a/b/save";
  // The length is given because the text would otherwise end at the zero byte and hold only "x".
  std::string content("x\0y", 3);
  ASSERT_TRUE(Files::Write(path, content));
  EXPECT_EQ(Files::ReadText(path), content);
  ASSERT_TRUE(Files::Write(path, ""));
  EXPECT_EQ(Files::ReadText(path), "");
  // The exact list also shows that two writes have left no temporary file beside the real one.
  EXPECT_EQ(Files::List(folder + "/a/b"), std::vector<std::string>{"save"});
  EXPECT_EQ(Files::ListFolders(folder), std::vector<std::string>{"a"});
  EXPECT_TRUE(Files::Delete(path));
  EXPECT_TRUE(Files::Delete(path));
  EXPECT_FALSE(Files::Exists(path));
}

TEST_F(FilesTest, SavesStayWhereEarlierVersionsHavePutThem) {
  ::setenv("HOME", "/home/anna", 1);
  ::unsetenv("XDG_DATA_HOME");
  // Repeated after each change of the environment, so the result doesn't depend on when the
  // variables are read.
  Files::SetPersistentFolder({});
  EXPECT_EQ(Files::PersistentFolder(), "/home/anna/.local/share/Keyfield");
  ::setenv("XDG_DATA_HOME", "/data", 1);
  Files::SetPersistentFolder({});
  EXPECT_EQ(Files::PersistentFolder(), "/data/Keyfield");
}

TEST_F(FilesTest, OneProcessAtATimeHasTheFolder) {
  int ready[2];
  ASSERT_EQ(::pipe(ready), 0);
  pid_t other = ::fork();
  if (other == 0) {
    char isFree = Files::LockPersistentFolder();
    // The byte tells the parent that the attempt is over. The child then sleeps, because the lock
    // lasts only as long as its process.
    if (::write(ready[1], &isFree, 1) == 1) ::pause();
    ::_exit(1);
  }
  char isFree = 0;
  // Blocks until the child has tried, so the parent can't get to the lock first.
  ASSERT_EQ(::read(ready[0], &isFree, 1), 1);
  EXPECT_TRUE(isFree);
  EXPECT_FALSE(Files::LockPersistentFolder());
  ::kill(other, SIGKILL);
  ::waitpid(other, nullptr, 0);
  // Comes after waitpid, when the killed process is certainly gone and its lock with it.
  EXPECT_TRUE(Files::LockPersistentFolder());
  ::close(ready[0]);
  ::close(ready[1]);
}

TEST_F(FilesTest, ALinkInPlaceOfTheLockIsNotFollowed) {
  // The target doesn't exist, so opening the lock through the link would create it, and the last
  // check would notice.
  std::filesystem::create_symlink(folder + "/outside", folder + "/lock");
  EXPECT_TRUE(Commit::CheckRights());
  EXPECT_TRUE(Files::LockPersistentFolder());
  // A refusal here proves that the call before took a real lock and didn't just count the folder
  // as free.
  EXPECT_FALSE(Files::LockPersistentFolder());
  EXPECT_FALSE(Files::Exists(folder + "/outside"));
}

TEST_F(FilesTest, SaysWhyItFails) {
  // Starts filled, to show that reading an absent file empties it.
  std::string error = "left over";
  EXPECT_FALSE(Files::ReadText(folder + "/none", &error));
  EXPECT_EQ(error, "");
  EXPECT_FALSE(Files::ReadText(folder, &error));
  EXPECT_NE(error, "");
  ASSERT_TRUE(Files::Write(folder + "/file", "x"));
  EXPECT_FALSE(Files::Write(folder + "/file/below", "x"));
  EXPECT_FALSE(Files::Write(folder, "x"));
  EXPECT_EQ(Files::List(folder), std::vector<std::string>{"file"});
}

TEST_F(FilesTest, SetsAsideWithoutOverwriting) {
  std::string path = folder + "/save";
  ASSERT_TRUE(Files::Write(path, "1"));
  EXPECT_EQ(Files::SetAside(path), path + ".damaged");
  ASSERT_TRUE(Files::Write(path, "2"));
  EXPECT_EQ(Files::SetAside(path), path + ".damaged-2");
  EXPECT_EQ(Files::ReadText(path + ".damaged"), "1");
  EXPECT_EQ(Files::SetAside(path), std::nullopt);
}

TEST_F(FilesTest, AKilledWriterLeavesTheFileWhole) {
  std::string path = folder + "/save";
  std::string contents[2] = {std::string(300000, 'a'), std::string(200000, 'b')};
  const std::string unfinished = path + ".writing-2147483647-0";  // no process has this number
  std::ofstream(unfinished) << "a";
  ASSERT_TRUE(Files::Write(path, contents[0]));
  EXPECT_FALSE(Files::Exists(unfinished));
  // The waits grow from 500 to 2313 microseconds, so the kills hit different moments of a write.
  for (int run = 0; run < 50; ++run) {
    pid_t child = ::fork();
    // The child never leaves this loop, so it can't run on into the rest of the test.
    if (child == 0)
      for (int i = 0;; ++i) Files::Write(path, contents[i % 2]);
    ::usleep(static_cast<useconds_t>(500 + run * 37));
    ::kill(child, SIGKILL);
    ::waitpid(child, nullptr, 0);
    std::optional<std::string> read = Files::ReadText(path);
    ASSERT_TRUE(read == contents[0] || read == contents[1]);
  }
}

TEST_F(FilesTest, PreferencesOutliveARun) {
  EXPECT_EQ(Preferences::GetInt("sound", 1), 1);
  Preferences::SetInt("sound", 0);
  Preferences::SetText("language", "vi");
  Preferences::SetInt("gone", 1);
  Preferences::Delete("gone");
  Commit::Finish();

  RunStaticBase::ResetAll();
  EXPECT_EQ(Preferences::GetInt("sound", 1), 0);
  EXPECT_EQ(Preferences::GetText("language"), "vi");
  // The stored value is the text "vi", which is no number, so the fallback comes back.
  EXPECT_EQ(Preferences::GetInt("language", 5), 5);
  EXPECT_FALSE(Preferences::Has("gone"));
  struct stat facts;
  ASSERT_EQ(::stat((folder + "/preferences.json").c_str(), &facts), 0);
  EXPECT_EQ(facts.st_mode & 0777, 0600u);
}

TEST_F(FilesTest, AnOddPreferenceCostsNoOther) {
  const std::string path = folder + "/preferences.json";
  ASSERT_TRUE(Files::Write(path, R"({"language": "vi", "loud": 0.5, "sound": 0})"));
  EXPECT_EQ(Preferences::GetInt("sound", 1), 0);
  // 0.5 is not whole, so the caller gets the fallback, yet the saved file below must still hold
  // 0.5.
  EXPECT_EQ(Preferences::GetInt("loud", 7), 7);
  Preferences::SetInt("sound", 2);
  Commit::Finish();
  EXPECT_EQ(Files::ReadText(path),
            "{\n  \"language\": \"vi\",\n  \"loud\": 0.5,\n  \"sound\": 2\n}\n");
}

TEST_F(FilesTest, DamagedPreferencesAreKeptAside) {
  ASSERT_TRUE(Files::Write(folder + "/preferences.json", "{\"sound\": 1"));
  EXPECT_EQ(Preferences::GetInt("sound", 7), 7);
  EXPECT_EQ(Files::ReadText(folder + "/preferences.json.damaged"), "{\"sound\": 1");
  Preferences::SetInt("sound", 2);
  Commit::Finish();
  RunStaticBase::ResetAll();
  EXPECT_EQ(Preferences::GetInt("sound", 7), 2);
}

}  // namespace
