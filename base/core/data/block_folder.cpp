#include "base/core/data/block_folder.h"

#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"

namespace Parlex {
namespace {

constexpr char kUnfinished[] = ".tmp";

uint64_t HashOf(const std::string& text) {
  return BlockFolder::ComputeHash({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

}  // namespace

std::string BlockFolder::PathOf(const std::string& fileName) const {
  return Files::PersistentPath(_name + "/" + fileName);
}

uint64_t BlockFolder::ComputeHash(std::span<const uint8_t> bytes) {
  uint64_t hash = 0xcbf29ce484222325;
  for (uint8_t byte : bytes) hash = (hash ^ byte) * 0x100000001b3;
  return hash ^ bytes.size();
}

void BlockFolder::Save(const std::string& fileName, const Describe& block) {
  std::string path = PathOf(fileName);
  if (_isClosed || _unwritable.contains(path)) return;
  std::string text = JsonFields::WriteText(block);
  uint64_t hash = HashOf(text);
  auto last = _lastWrittenHash.find(path);
  if (_unchanged == Unchanged::Skip && last != _lastWrittenHash.end() && last->second == hash)
    return;
  // Load finds it beside its place when the game ends between the two steps.
  FileResult written = Files::Write(path + kUnfinished, text);
  if (written) written = Files::Move(path + kUnfinished, path);
  if (!written) {
    Log::Error(fileName + " is not saved: " + written.error);
    return;
  }
  _lastWrittenHash[path] = hash;
}

bool BlockFolder::Load(const std::string& fileName, const Describe& block) {
  std::string path = PathOf(fileName), error;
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
    if (!isRecovered) _lastWrittenHash[path] = HashOf(*text);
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
    _unwritable.insert(path);
  }
  return isReadable;
}

void BlockFolder::Delete(const std::string& fileName) {
  std::string path = PathOf(fileName);
  _lastWrittenHash.erase(path);
  for (const std::string& file : {path, path + kUnfinished})
    if (FileResult deleted = Files::Delete(file); !deleted) Log::Error(deleted.error);
}

void BlockFolder::DeleteAll() {
  std::string folder = Files::PersistentPath(_name);
  for (const std::string& file : Files::List(folder))
    if (FileResult deleted = Files::Delete(folder + "/" + file); !deleted)
      Log::Error(deleted.error);
  _lastWrittenHash.clear();
}

}  // namespace Parlex
