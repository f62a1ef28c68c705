#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// How an operation on a file went: true, or false with the reason.
struct FileResult {
  std::string error;
  explicit operator bool() const { return error.empty(); }
};

// Whole files at a time. Nothing here throws. Can be called from any thread.
class Files {
 public:
  // Returns none when the file is absent or unreadable; only an unreadable one fills the error.
  // Pipes, devices and files of more than 64 MB count as unreadable.
  static std::optional<std::string> ReadText(const std::string& path, std::string* error = nullptr);
  static std::optional<std::vector<uint8_t>> ReadBytes(const std::string& path,
                                                       std::string* error = nullptr);

  enum class Readers { Everybody, OnlyTheUser };
  // Whatever happens meanwhile, the path holds the old content or the new one, always whole.
  // Missing folders are made.
  static FileResult Write(const std::string& path, std::string_view content,
                          Readers readers = Readers::Everybody);
  static FileResult Write(const std::string& path, const std::vector<uint8_t>& content,
                          Readers readers = Readers::Everybody);

  static bool Exists(const std::string& path);  // a file
  static bool FolderExists(const std::string& path);
  static FileResult MakeFolders(const std::string& path);
  static std::vector<std::string> List(const std::string& folder);         // names, sorted
  static std::vector<std::string> ListFolders(const std::string& folder);  // names, sorted
  // Whether this user may read the file and replace it. That can be true on a full disk, too. A
  // folder or a huge file in its place passes, since it can be set aside.
  static FileResult CheckRights(const std::string& path);
  static FileResult Delete(const std::string& path);  // an absent file is no failure
  static FileResult Move(const std::string& from, const std::string& to);  // replaces
  // Renames a damaged file so that nothing overwrites it, and returns its new path.
  static std::optional<std::string> SetAside(const std::string& path);

  // Where the game keeps what belongs to the user, and where its own content lies.
  static std::string PersistentFolder();
  static std::string ContentFolder();
  static void SetPersistentFolder(std::string folder);  // empty: the user's data folder
  static void SetContentFolder(std::string folder);
  // Locks the folder for this process until it ends, however it ends. False when another process
  // has it. A folder that can't be created or locked at all counts as free.
  static bool LockPersistentFolder();
  static std::string PersistentPath(std::string_view name);
  static std::string ContentPath(std::string_view name);
};
