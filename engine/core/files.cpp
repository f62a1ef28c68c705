/*
 * Reads and writes whole files on Linux and keeps the paths of the content folder and the user's
 * data folder. Write doesn't change a file in place: it fills a temporary file beside it, flushes
 * that and renames it over the old one, so a reader finds either the old content or the new.
 * Leftovers of writers that died are removed on the first write to a folder. The two folder paths
 * are shared by all threads behind one mutex. LockPersistentFolder locks whichever folder is set
 * at that moment, so SetPersistentFolder has to come before it.
 */
#include "engine/core/files.h"

#include <errno.h>
#include <fcntl.h>
#include <pwd.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <mutex>
#include <set>
#include <utility>

namespace fs = std::filesystem;

namespace {

// Temporary files are named FILE.writing-PROCESS-NUMBER.
constexpr std::string_view kWriting = ".writing-";

constexpr int64_t kMostBytes = 64 << 20;  // in a file
constexpr int kNotAFile = -1;             // beside the system's error codes

// The mutex guards the other members. The persistent folder stays empty until it is set or first
// asked for; the content folder starts out relative to the working directory.
struct Folders {
  std::mutex mutex;
  std::string persistent, content = "content";
  std::set<std::string> tidied;
};
Folders& TheFolders() {
  static Folders& folders = *new Folders;  // outlives static destructors
  return folders;
}

FileResult Failure(const std::string& what, const std::string& path, int code) {
  return {what + " " + path + ": " +
          (code == kNotAFile ? "it is no ordinary file" : std::strerror(code))};
}

class Descriptor {
 public:
  explicit Descriptor(int number) : _number(number) {}
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;
  ~Descriptor() { Close(); }
  int Number() const { return _number; }
  bool IsOpen() const { return _number >= 0; }
  // The number is dropped as it is closed, so the destructor can't close it again when it may
  // belong to another file. The result is passed on because close can be the first to report a
  // failed write.
  int Close() { return _number < 0 ? 0 : ::close(std::exchange(_number, -1)); }

 private:
  int _number;
};

// Returns why a file can't be read whole, or 0. It isn't opened yet: that alone can wait for ever
// when a pipe is in its place.
int CheckFile(const std::string& path, off_t& size) {
  struct stat facts;
  if (::stat(path.c_str(), &facts) != 0) return errno;
  size = facts.st_size;
  if (S_ISDIR(facts.st_mode)) return EISDIR;
  if (!S_ISREG(facts.st_mode)) return kNotAFile;
  return size > kMostBytes ? EFBIG : 0;
}

template <class Content>
std::optional<Content> Read(const std::string& path, std::string* error) {
  auto fail = [&](int code) -> std::optional<Content> {
    // A missing file returns nothing and an empty error, so callers can tell it from one that is
    // there but can't be read. ENOTDIR counts as missing too: part of the path is a file.
    if (error && code != ENOENT && code != ENOTDIR)
      *error = Failure("can't read", path, code).error;
    return std::nullopt;
  };
  if (error) error->clear();
  off_t expected = 0;
  if (int fault = CheckFile(path, expected)) return fail(fault);
  Descriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC));
  if (!file.IsOpen()) return fail(errno);

  Content content;
  size_t size = 0;
  // One byte more than expected lets the end show without growing: 10 bytes go into a buffer of
  // 11, and the next read returns 0. A file that reports size 0 but has content starts with 1 byte
  // and doubles.
  content.resize(static_cast<size_t>(expected) + 1);
  while (true) {
    ssize_t got = ::read(file.Number(), content.data() + size, content.size() - size);
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) return fail(errno);
    if (got == 0) break;
    size += static_cast<size_t>(got);
    if (size > kMostBytes) return fail(EFBIG);  // some files of the system have no end
    if (size == content.size()) content.resize(size * 2);
  }
  content.resize(size);
  return content;
}

int WriteAll(int file, std::string_view content) {
  while (!content.empty()) {
    ssize_t written = ::write(file, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) return errno;
    content.remove_prefix(static_cast<size_t>(written));
  }
  return 0;
}

// The parent of "a.txt" is "." and that of "/" is "/" itself. Both exist, which ends the recursion
// in MakeFolders and the climb in CheckRights.
std::string FolderOf(const std::string& path) {
  std::string folder = fs::path(path).parent_path();
  return folder.empty() ? "." : folder;
}

// Makes sure that new, changed and removed names in the folder reach the disk. Some file systems
// can't do this; the names are in place either way.
void FlushNames(const std::string& folder) {
  Descriptor names(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  if (names.IsOpen()) ::fsync(names.Number());
}

// Removes what processes that were killed while writing have left behind.
void Tidy(const std::string& folder) {
  {
    std::lock_guard lock(TheFolders().mutex);
    // Each folder is looked through once per process. The lock is let go before the scan, so other
    // threads needn't wait for it.
    if (!TheFolders().tidied.insert(folder).second) return;
  }
  std::error_code ignored;
  for (fs::directory_iterator at(folder, ignored), end; !ignored && at != end;
       at.increment(ignored)) {
    std::string name = at->path().filename();
    size_t mark = name.rfind(kWriting);
    if (mark == name.npos) continue;
    pid_t writer = 0;
    std::from_chars(name.data() + mark + kWriting.size(), name.data() + name.size(), writer);
    // From "a.json.writing-4711-3" the number read is 4711, up to the dash. Signal 0 only asks
    // whether that process exists; ESRCH says that it doesn't, and any other answer keeps the
    // file. Numbers below 1 would address process groups, so they are passed over.
    if (writer > 0 && ::kill(writer, 0) != 0 && errno == ESRCH) ::unlink(at->path().c_str());
  }
}

std::vector<std::string> Names(const std::string& folder, bool folders) {
  std::vector<std::string> names;
  std::error_code error;
  for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
    std::error_code ignored;
    std::string name = at->path().filename();
    bool wanted = folders ? at->is_directory(ignored) : at->is_regular_file(ignored);
    if (wanted && name.find(kWriting) == name.npos) names.push_back(std::move(name));
  }
  std::sort(names.begin(), names.end());
  return names;
}

std::string UserDataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  if (data && data[0] == '/') return std::string(data) + "/Keyfield";
  const char* home = std::getenv("HOME");
  if (!home || !*home) {
    const passwd* user = ::getpwuid(::getuid());
    home = user ? user->pw_dir : ".";
  }
  return std::string(home) + "/.local/share/Keyfield";
}

// An absolute name replaces the folder altogether, so names have to be relative to end up inside
// it.
std::string Joined(const std::string& folder, std::string_view name) {
  return (fs::path(folder) / name).string();
}

}  // namespace

std::optional<std::string> Files::ReadText(const std::string& path, std::string* error) {
  return Read<std::string>(path, error);
}

std::optional<std::vector<uint8_t>> Files::ReadBytes(const std::string& path, std::string* error) {
  return Read<std::vector<uint8_t>>(path, error);
}

FileResult Files::Write(const std::string& path, std::string_view content, Readers readers) {
  std::string folder = FolderOf(path);
  if (FileResult made = MakeFolders(folder); !made) return made;
  Tidy(folder);

  static std::atomic<unsigned> number{0};
  // In the same folder, because rename can't cross file systems. Process and counter keep the name
  // apart from those of other processes and threads, and Tidy reads the process number from it.
  std::string temporary =
      path + std::string(kWriting) + std::to_string(::getpid()) + "-" + std::to_string(number++);
  // The rename puts a new file in the old one's place, so this mode, less what the umask takes
  // away, also replaces the earlier one.
  mode_t mode = readers == Readers::OnlyTheUser ? 0600 : 0644;
  Descriptor file(::open(temporary.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode));
  if (!file.IsOpen()) return Failure("can't write", path, errno);

  int error = WriteAll(file.Number(), content);
  // Flushed before the rename: otherwise a power cut could leave the final name with content that
  // never reached the disk. The first error is the one kept.
  if (error == 0 && ::fsync(file.Number()) != 0) error = errno;
  if (file.Close() != 0 && error == 0) error = errno;
  if (error == 0 && ::rename(temporary.c_str(), path.c_str()) != 0) error = errno;
  if (error != 0) {
    ::unlink(temporary.c_str());
    return Failure("can't write", path, error);
  }
  FlushNames(folder);
  return {};
}

FileResult Files::Write(const std::string& path, const std::vector<uint8_t>& content,
                        Readers readers) {
  return Write(path, {reinterpret_cast<const char*>(content.data()), content.size()}, readers);
}

bool Files::Exists(const std::string& path) {
  std::error_code ignored;
  return fs::is_regular_file(path, ignored);
}

bool Files::FolderExists(const std::string& path) {
  std::error_code ignored;
  return fs::is_directory(path, ignored);
}

// Works from the top down: for "a/b/c" with only "a" there, "a/b" is made first. It is no error if
// another process makes the folder in between.
FileResult Files::MakeFolders(const std::string& path) {
  if (FolderExists(path)) return {};
  std::string parent = FolderOf(path);
  if (FileResult made = MakeFolders(parent); !made) return made;
  std::error_code error;
  fs::create_directory(path, error);
  if (error) return {"can't make the folder " + path + ": " + error.message()};
  FlushNames(parent);
  return {};
}

std::vector<std::string> Files::List(const std::string& folder) { return Names(folder, false); }

std::vector<std::string> Files::ListFolders(const std::string& folder) {
  return Names(folder, true);
}

// A file that isn't there yet passes, and a folder or an oversized file in its place isn't
// reported here either.
FileResult Files::CheckRights(const std::string& path) {
  off_t size = 0;
  int fault = CheckFile(path, size);
  if (fault == 0 && ::access(path.c_str(), R_OK) != 0) fault = errno;
  if (fault != 0 && fault != ENOENT && fault != EISDIR && fault != EFBIG)
    return Failure("can't read", path, fault);
  std::string folder = FolderOf(path);
  // A link to a disk that is missing can't be replaced by a folder, so links aren't followed here.
  while (::faccessat(AT_FDCWD, folder.c_str(), F_OK, AT_SYMLINK_NOFOLLOW) != 0 && errno == ENOENT)
    folder = FolderOf(folder);
  // Making and renaming files needs the right to write in a folder and to pass through it. For
  // "saves/1/a.json" with no saves folder, "." is tested.
  if (::access(folder.c_str(), W_OK | X_OK) != 0) return Failure("can't write in", folder, errno);
  return {};
}

FileResult Files::Delete(const std::string& path) {
  if (::unlink(path.c_str()) == 0)
    FlushNames(FolderOf(path));
  else if (errno != ENOENT)
    return Failure("can't delete", path, errno);
  return {};
}

FileResult Files::Move(const std::string& from, const std::string& to) {
  // Replaces a file that has the new name, but fails across file systems. Unlike Write, it doesn't
  // flush the names.
  if (::rename(from.c_str(), to.c_str()) != 0) return Failure("can't write", to, errno);
  return {};
}

// Tries "x.damaged", then "x.damaged-2" and so on up to "x.damaged-9999" while names are taken.
// Returns the new name, or nothing if the file couldn't be renamed.
std::optional<std::string> Files::SetAside(const std::string& path) {
  for (int number = 1; number < 10000; ++number) {
    std::string name = path + ".damaged" + (number > 1 ? "-" + std::to_string(number) : "");
    if (::renameat2(AT_FDCWD, path.c_str(), AT_FDCWD, name.c_str(), RENAME_NOREPLACE) == 0)
      return name;
    if (errno == EEXIST) continue;
    // Not every file system supports renaming without replacing.
    if (errno != EINVAL || ::access(name.c_str(), F_OK) == 0) return std::nullopt;
    if (::rename(path.c_str(), name.c_str()) == 0) return name;
    return std::nullopt;
  }
  return std::nullopt;
}

std::string Files::PersistentFolder() {
  std::lock_guard lock(TheFolders().mutex);
  // Worked out on first use and then kept. Setting an empty folder brings this default back.
  if (TheFolders().persistent.empty()) TheFolders().persistent = UserDataFolder();
  return TheFolders().persistent;
}

std::string Files::ContentFolder() {
  std::lock_guard lock(TheFolders().mutex);
  return TheFolders().content;
}

void Files::SetPersistentFolder(std::string folder) {
  std::lock_guard lock(TheFolders().mutex);
  TheFolders().persistent = std::move(folder);
}

// False means that the lock is held elsewhere; any other trouble returns true. The lock belongs to
// the opened file and not to the process, so a second call in the same process also finds it held
// and returns false.
bool Files::LockPersistentFolder() {
  if (!MakeFolders(PersistentFolder())) return true;
  // Never closed: the lock lives as long as the descriptor. Programs that the game starts do not
  // inherit it.
  const std::string path = PersistentPath("lock");
  auto open = [&path] {
    return ::open(path.c_str(), O_RDWR | O_CREAT | O_NOFOLLOW | O_CLOEXEC, 0600);
  };
  int file = open();
  if (file < 0 && SetAside(path)) file = open();  // a link or a folder had its name
  if (file < 0 || ::flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return true;
  ::close(file);
  return false;
}

void Files::SetContentFolder(std::string folder) {
  std::lock_guard lock(TheFolders().mutex);
  TheFolders().content = std::move(folder);
}

// Takes the mutex by way of PersistentFolder, so it must not be called with that mutex held.
std::string Files::PersistentPath(std::string_view name) {
  return Joined(PersistentFolder(), name);
}

std::string Files::ContentPath(std::string_view name) { return Joined(ContentFolder(), name); }
