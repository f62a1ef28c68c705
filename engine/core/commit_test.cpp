/*
 * Runs commits on real files in a temporary folder of its own for each test. The binary brings its
 * own fsync, unlink and rename, so a test can end a child process just before a chosen one of
 * these calls, slow the flushes down or let them fail. One static part hands in the same content
 * for three files, so a half-done commit shows as a difference between them. Tests that play a new
 * start call ResetAll and then Recover, in this order.
 */
#include "engine/core/commit.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>

#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/core/run_static.h"

namespace {

const std::string kNames[] = {"a", "saves/b", "saves/c"};
std::string s_content;  // of all three files; empty: none is handed in
const Commit::Part s_threeFiles(
    [] { return std::vector<std::string>(std::begin(kNames), std::end(kNames)); },
    [] {
      if (s_content.empty()) return;
      for (const std::string& name : kNames) Commit::HandIn(name, s_content);
    });

int s_operationsLeft = -1;  // until this process is cut off; below 0: never
bool s_isFlushingInVain = false;
// Atomic because a test sets it back while the writer thread may still be flushing.
std::atomic<unsigned> s_flushMilliseconds = 0;
template <class... Arguments>
int Operate(long number, Arguments... arguments) {
  // With 2 left, two calls run and the third ends the process before it reaches the disk. _exit
  // runs no destructors, so nothing is tidied up. From -1 the count only moves further from 0.
  if (s_operationsLeft-- == 0) ::_exit(0);
  return static_cast<int>(::syscall(number, arguments...));
}

}  // namespace

// Replace the system's functions, each of which changes what the disk holds.
extern "C" int fsync(int file) {
  if (s_flushMilliseconds > 0) ::usleep(s_flushMilliseconds * 1000);
  if (!s_isFlushingInVain) return Operate(SYS_fsync, file);
  // Reports a full disk only after the bytes were accepted, so the writer must heed this result as
  // well as that of writing.
  errno = ENOSPC;
  return -1;
}
extern "C" int unlink(const char* path) noexcept { return Operate(SYS_unlink, path); }
extern "C" int rename(const char* from, const char* to) noexcept {
  return Operate(SYS_rename, from, to);
}

namespace {

class CommitTest : public testing::Test {
 protected:
  CommitTest() {
    // An array, since mkdtemp writes the final name into it.
    char name[] = "/tmp/keyfield_commit_XXXXXX";
    folder = ::mkdtemp(name);
    Files::SetPersistentFolder(folder);
  }
  ~CommitTest() override {
    s_content.clear();
    RunStaticBase::ResetAll();
    Files::SetPersistentFolder({});
    std::filesystem::remove_all(folder);
  }
  static void CommitAll(const std::string& content) {
    s_content = content;
    // Finish waits for the writer, so a test may look at the files right after this.
    Commit::Finish();
  }
  std::string folder;
};

TEST_F(CommitTest, ACommitCutOffAtAnyStepIsWrittenWholeOrNotAtAll) {
  int oldOnes = 0, newOnes = 0;
  // The child ends with 0 while it is cut off and with 1 once its commit gets through, which makes
  // status nonzero and ends the loop. The last round is thus a whole commit.
  for (int operations = 0, status = 0; status == 0; ++operations) {
    CommitAll("old");
    pid_t child = ::fork();
    if (child == 0) {
      s_operationsLeft = operations;
      CommitAll("new");
      ::_exit(1);
    }
    ::waitpid(child, &status, 0);
    // The child has changed the files since this process wrote "old", so a new start must forget
    // what it knew before it recovers.
    RunStaticBase::ResetAll();
    Commit::Recover();
    std::optional<std::string> first = Files::ReadText(folder + "/" + kNames[0]);
    for (const std::string& name : kNames)
      EXPECT_EQ(Files::ReadText(folder + "/" + name), first) << "after " << operations;
    // Only the file directly in the folder is left: neither the common file nor a half-written one
    // may stay.
    EXPECT_EQ(Files::List(folder), std::vector<std::string>{"a"});
    ++(first == "new" ? newOnes : oldOnes);
  }
  EXPECT_EQ(oldOnes, 2);  // before the common file was whole and in its place
  EXPECT_GT(newOnes, 8);
}

TEST_F(CommitTest, AFullDiskKeepsTheOldFilesUntilThereIsRoomAgain) {
  ::signal(SIGXFSZ, SIG_IGN);
  rlimit usual;
  ::getrlimit(RLIMIT_FSIZE, &usual);
  // Works together with the ignored SIGXFSZ: a write beyond the limit then fails with an error and
  // doesn't end the process. The hard limit stays as it was, so that the soft one can be raised
  // again.
  const rlimit small{100, usual.rlim_max};  // bytes; what is longer is cut off there
  const std::string saves[] = {"old", std::string(1000, 'x'), std::string(1000, 'y')};
  CommitAll(saves[0]);
  for (int i : {1, 2}) {
    s_isFlushingInVain = i == 2;  // some disks only say then that they are full
    if (i == 1) ::setrlimit(RLIMIT_FSIZE, &small);
    CommitAll(saves[i]);
    ::setrlimit(RLIMIT_FSIZE, &usual);
    s_isFlushingInVain = false;
    EXPECT_TRUE(Commit::IsFailing());
    // In round 1 that is "old", in round 2 the x's, which the Finish at the end of round 1 has
    // written.
    for (const std::string& name : kNames)
      EXPECT_EQ(Files::ReadText(folder + "/" + name), saves[i - 1]);
    // The two entries are the file a and the folder saves.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 2)
        << "what was begun takes up room";
    Commit::Finish();
    EXPECT_FALSE(Commit::IsFailing());
    EXPECT_EQ(Files::ReadText(folder + "/a"), saves[i]);
  }
}

TEST_F(CommitTest, WhatIsAskedForDuringACommitFollowsAtOnce) {
  s_flushMilliseconds = 20;
  for (const char* content : {"first", "second"}) {
    s_content = content;
    Commit::Ask();
    Commit::EndFrame();  // the second time the writer is still busy
  }
  const Stopwatch watch;
  // The second commit starts from a frame's end once the writer is free, so the wait has to keep
  // ending frames.
  while (Files::ReadText(folder + "/a") != "second" && watch.Seconds() < 5) {
    ::usleep(1000);
    Commit::EndFrame();
  }
  s_flushMilliseconds = 0;
  EXPECT_EQ(Files::ReadText(folder + "/a"), "second");
}

TEST_F(CommitTest, FilesThatFailedAreWrittenByTheNextCommit) {
  // A folder with the file's name makes writing a fail, while the other two files succeed.
  std::filesystem::create_directories(folder + "/a");
  CommitAll("new");
  EXPECT_EQ(Files::ReadText(folder + "/saves/b"), "new");
  Commit::Delete({"saves/c"});
  // The common file is still needed for a, but it must no longer bring back saves/c.
  Commit::Recover();
  EXPECT_FALSE(Files::Exists(folder + "/saves/c")) << "a deleted file doesn't come back";
  std::filesystem::remove(folder + "/a");
  // The content is the same as before, yet it is written: a failed file doesn't count as holding
  // it.
  CommitAll("new");
  EXPECT_EQ(Files::ReadText(folder + "/a"), "new");
}

TEST_F(CommitTest, AFailedChangeThatWasTakenBackIsGoneAtTheNextStart) {
  CommitAll("old");
  for (const std::string& name : kNames) {
    std::filesystem::remove(folder + "/" + name);
    std::filesystem::create_directory(folder + "/" + name);  // where the file can't be written
  }
  CommitAll("new");
  // Equals what was last written with success, but can't just be skipped: the failed "new" has to
  // be withdrawn as well.
  CommitAll("old");
  for (const std::string& name : kNames) std::filesystem::remove(folder + "/" + name);
  // If "new" were still waiting in a common file, it would be written now that the folders are
  // gone.
  Commit::Recover();
  EXPECT_FALSE(Files::Exists(folder + "/a"));
}

TEST_F(CommitTest, FilesThatAStartCouldNotWriteCanBeReadAndAreWrittenLater) {
  std::filesystem::create_directories(folder + "/saves/c");  // a folder where the file belongs
  CommitAll("new");
  // Nothing is handed in from here on, so "new" can only come from the disk.
  s_content.clear();
  // The second start shows that neither the first one nor its Finish dropped what still can't be
  // written.
  for (int start = 0; start < 2; ++start) {
    RunStaticBase::ResetAll();
    Commit::Recover();
    EXPECT_EQ(Commit::Read("saves/b"), "new");
    EXPECT_EQ(Commit::Read("saves/c"), "new");
    Commit::Finish();
  }
  std::filesystem::remove(folder + "/saves/c");
  Commit::Finish();
  EXPECT_EQ(Files::ReadText(folder + "/saves/c"), "new");
  EXPECT_EQ(Files::List(folder), std::vector<std::string>{"a"});
}

TEST_F(CommitTest, BytesThatAreNoTextDoNotStopOtherSaves) {
  // This byte occurs in no valid UTF-8, while the common file is JSON.
  CommitAll("\xff");
  EXPECT_EQ(Files::ReadText(folder + "/a"), "\xff");
  CommitAll("new");
  EXPECT_EQ(Files::ReadText(folder + "/saves/c"), "new");
}

TEST_F(CommitTest, KnowsFilesThatThisUserMayNotReadOrReplace) {
  namespace fs = std::filesystem;
  auto hasRights = [] {
    int status = 0;
    // Giving up root can't be undone, so a child does it. It leaves by _exit, or it would go on
    // with the tests and remove the folder.
    pid_t child = ::fork();
    if (child == 0) {
      bool isOrdinary = ::getuid() != 0 || ::setuid(65534) == 0;  // root may do everything
      ::_exit(isOrdinary && Commit::CheckRights() ? 0 : 1);
    }
    ::waitpid(child, &status, 0);
    return status == 0;
  };
  CommitAll("new");
  // mkdtemp opens the folder to its owner only; the child may be another user.
  for (const char* name : {"", "saves", "a", "saves/b", "saves/c"})
    fs::permissions(folder + "/" + name, fs::perms::all);
  EXPECT_TRUE(hasRights());
  // Each is opened again before the next is closed, so every refusal has a single cause.
  for (const char* name : {"", "saves", "saves/c"}) {
    fs::permissions(folder + "/" + name, fs::perms::none);
    EXPECT_FALSE(hasRights()) << name;
    fs::permissions(folder + "/" + name, fs::perms::all);
  }
  // Folders that don't exist yet are fine as long as they could be created.
  Files::SetPersistentFolder(folder + "/new/one");
  EXPECT_TRUE(hasRights());
  fs::permissions(folder, fs::perms::owner_read | fs::perms::owner_exec);
  EXPECT_FALSE(hasRights());
  fs::permissions(folder, fs::perms::all);
  // The link leads nowhere, so no folder can be made below it.
  fs::create_symlink(folder + "/missing disk", folder + "/new");
  EXPECT_FALSE(hasRights());
  Files::SetPersistentFolder(folder);
}

TEST_F(CommitTest, ACommonFileFromSomebodyElseChangesOnlyFilesOfTheGame) {
  const std::string outside = folder + "-outside";
  // For a folder /tmp/x this is "../x-outside", the same place as the absolute path.
  const std::string above = "../" + outside.substr(outside.rfind('/') + 1);
  // Only "a" is a name that the part lists. "saves/../d" stays inside the folder but isn't listed
  // either, and the other three lead to the file outside.
  Files::Write(folder + "/commit.json", R"({"a": "new", "saves/../d": "x", "saves/../)" + above +
                                            R"(": "x", ")" + above + R"(": "x", ")" + outside +
                                            R"(": "x"})");
  Commit::Recover();
  EXPECT_EQ(Files::ReadText(folder + "/a"), "new");
  EXPECT_EQ(Files::List(folder), std::vector<std::string>{"a"});
  EXPECT_FALSE(Files::Exists(outside));
}

TEST_F(CommitTest, AFolderOrAHugeFileInPlaceOfTheCommonFileIsSetAside) {
  const std::string path = folder + "/commit.json";
  std::filesystem::create_directory(path);
  Commit::Recover();
  Files::Write(path, "");
  // One byte more than 64 MiB, without writing them. This would throw if the folder had not been
  // set aside.
  std::filesystem::resize_file(path, (64 << 20) + 1);
  EXPECT_TRUE(Commit::CheckRights());
  Commit::Recover();
  EXPECT_FALSE(Files::Exists(path));
  CommitAll("new");
  EXPECT_EQ(Files::ReadText(folder + "/a"), "new");
}

TEST_F(CommitTest, KnowsWhatWouldLeadItOutOfItsFolderOrKeepItWaiting) {
  namespace fs = std::filesystem;
  struct {
    const char* name;
    std::function<void(const std::string& path)> make;
  } cases[] = {
      {"saves", [](const std::string& path) { fs::create_directory_symlink("/tmp", path); }},
      {"saves", [](const std::string& path) { fs::create_symlink("/tmp/nothing", path); }},
      {"a", [](const std::string& path) { ::mkfifo(path.c_str(), 0600); }},
      {"a", [](const std::string& path) { fs::create_symlink("/dev/zero", path); }},
      {"a", [](const std::string& path) { fs::create_directory_symlink("/tmp", path); }},
      {"commit.json", [](const std::string& path) { ::mkfifo(path.c_str(), 0600); }},
  };
  // A pipe would keep a reader waiting for a writer, and /dev/zero never ends. The check has to
  // name the path, and reading has to give up with none.
  for (const auto& [name, make] : cases) {
    EXPECT_TRUE(Commit::CheckRights());
    make(folder + "/" + name);
    const FileResult checked = Commit::CheckRights();
    EXPECT_NE(checked.error.find(folder + "/" + name), std::string::npos) << checked.error;
    std::string error;
    EXPECT_FALSE(Files::ReadText(folder + "/" + name, &error));
    // Removes the link itself, not what it points to; the check at the top of the next round
    // relies on it.
    fs::remove(folder + "/" + name);
  }
}

TEST_F(CommitTest, UnchangedFilesAreLeftAlone) {
  CommitAll("same");
  // The commit goes by what it knows of the file and doesn't look at the disk, so the file stays
  // away.
  std::filesystem::remove(folder + "/a");
  CommitAll("same");
  EXPECT_FALSE(Files::Exists(folder + "/a"));
}

}  // namespace
