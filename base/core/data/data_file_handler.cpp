#include "base/core/data/data_file_handler.h"

#include <map>
#include <set>

#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"

namespace Parlex {
namespace {

constexpr char kRootFolderName[] = "Parlex.Data";
constexpr char kUnfinished[] = ".tmp";

struct State {
  std::map<std::string, uint64_t> lastWrittenHash;  // by path
  std::set<std::string> unwritable;                 // a damaged file that could not be set aside
  bool allDeleted = false;
};
RunStatic<State> s_files;

uint64_t HashOf(const std::string& text) {
  return DataFileHandler::ComputeHash(
      {reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

}  // namespace

std::string DataFileHandler::GetDevicePath(const std::string& fileName) {
  return Files::PersistentPath(std::string(kRootFolderName) + "/" + fileName);
}

uint64_t DataFileHandler::ComputeHash(std::span<const uint8_t> bytes) {
  uint64_t hash = 0xcbf29ce484222325;
  for (uint8_t byte : bytes) hash = (hash ^ byte) * 0x100000001b3;
  return hash ^ bytes.size();
}

void DataFileHandler::SaveToDevice(const std::string& fileName, const Describe& block) {
  std::string path = GetDevicePath(fileName);
  if (s_files->allDeleted || s_files->unwritable.contains(path)) return;
  std::string text = JsonFields::WriteText(block);
  uint64_t hash = HashOf(text);
  auto last = s_files->lastWrittenHash.find(path);
  if (last != s_files->lastWrittenHash.end() && last->second == hash) return;
  if (FileResult written = Files::Write(path, text); !written) {
    Log::Error(fileName + " is not saved: " + written.error);
    return;
  }
  s_files->lastWrittenHash[path] = hash;
}

bool DataFileHandler::LoadFromDevice(const std::string& fileName, const Describe& block) {
  std::string path = GetDevicePath(fileName), error;
  std::optional<std::string> text = Files::ReadText(path, &error);
  // A save that ended between its two steps has left the whole content beside its place.
  bool isRecovered = !text && error.empty();
  if (isRecovered) text = Files::ReadText(path + kUnfinished);
  if (!text && error.empty()) return false;

  std::vector<JsonFields::Problem> problems;
  if (text)
    problems = JsonFields::ReadText(*text, block, JsonFields::Unknown::Skip);
  else
    problems = {{"", error}};
  if (problems.empty()) {
    if (!isRecovered) s_files->lastWrittenHash[path] = HashOf(*text);
    return true;
  }
  for (const auto& problem : problems)
    Log::Error(fileName + ": " + problem.field + " " + problem.message);
  // A file that is good but for some fields stays until the next save, and so does a copy.
  bool isReadable = !problems.front().field.empty();
  std::string damaged = isReadable ? path + ".copy" : path;
  if (isReadable) Files::Write(damaged, *text);
  if (!Files::SetAside(damaged) && Files::Exists(path)) {
    Log::Error(fileName + " cannot be set aside, so it is not written in this run");
    s_files->unwritable.insert(path);
  }
  return isReadable;
}

void DataFileHandler::DeleteInDevice(const std::string& fileName) {
  std::string path = GetDevicePath(fileName);
  s_files->lastWrittenHash.erase(path);
  for (const std::string& file : {path, path + kUnfinished})
    if (FileResult deleted = Files::Delete(file); !deleted) Log::Error(deleted.error);
}

void DataFileHandler::DeleteAllInDevice() {
  std::string folder = Files::PersistentPath(kRootFolderName);
  for (const std::string& file : Files::List(folder))
    if (FileResult deleted = Files::Delete(folder + "/" + file); !deleted)
      Log::Error(deleted.error);
  s_files->lastWrittenHash.clear();
  s_files->allDeleted = true;
}

}  // namespace Parlex
