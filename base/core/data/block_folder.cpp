/*
 * Moves save blocks between memory and their JSON files, by way of the commits. Load reads a
 * block, reports what is wrong with it and sets damaged content aside. A file that could not be
 * set aside is remembered, and HandIn then skips that block so that the damaged file is not
 * overwritten.
 */
#include "base/core/data/block_folder.h"

#include "engine/core/commit.h"
#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"

namespace Parlex {

std::string BlockFolder::PathOf(const std::string& fileName) const {
  return Files::PersistentPath(NameOf(fileName));
}

void BlockFolder::HandIn(const std::string& fileName, const Describe& block) {
  if (!_isClosed && !_unwritable.contains(fileName))
    Commit::HandIn(NameOf(fileName), JsonFields::WriteText(block));
}

bool BlockFolder::Load(const std::string& fileName, const Describe& block) {
  std::string path = PathOf(fileName), error;
  std::optional<std::string> text = Commit::Read(NameOf(fileName), &error);
  // If the second file was left behind, it is complete.
  bool isRecovered = !text && error.empty();
  if (isRecovered) text = Files::ReadText(path + kUnfinished);
  if (!text && error.empty()) return false;

  std::vector<JsonFields::Problem> problems;
  if (!text)
    problems = {{"", error}};
  else if (text->size() > _largestFile)
    problems = {{"", "the file is larger than " + std::to_string(_largestFile >> 20) + " MB"}};
  else
    problems = JsonFields::ReadText(*text, block, JsonFields::Unknown::Skip);
  if (problems.empty()) {
    // Recovered text came from the second file, so it is not reported as the content of the
    // block's own file.
    if (!isRecovered) Commit::SetKnown(NameOf(fileName), *text);
    return true;
  }
  for (const auto& problem : problems)
    Log::Error(fileName + ": " + problem.field + " " + problem.message);
  // If only some fields are bad, the file stays until the next save and a copy of it is set aside.
  bool isReadable = !problems.front().field.empty();
  // A problem without a field name concerns the whole file.
  std::string damaged = isReadable ? path + ".copy" : path;
  if (isReadable) Files::Write(damaged, *text);
  // After a recovery there may be no file at the path, and then nothing needs protecting from the
  // next save.
  if (!Files::SetAside(damaged) && Files::Exists(path)) {
    Log::Error(fileName + " is damaged and cannot be set aside, so it is not saved in this run");
    _unwritable.insert(fileName);
  }
  return isReadable;
}

void BlockFolder::Delete(const std::string& fileName) {
  std::string name = NameOf(fileName);
  // Both names go, or Load would bring the block back from a leftover second file.
  Commit::Delete({name, name + kUnfinished});
}

void BlockFolder::DeleteAll() { Commit::DeleteAllIn(_name); }

}  // namespace Parlex
