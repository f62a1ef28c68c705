#include "engine/core/commit.h"

#include <algorithm>
#include <filesystem>
#include <future>
#include <map>
#include <nlohmann/json.hpp>

#include "engine/core/clock.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"

namespace {

constexpr char kCommonFile[] = "commit.json";
constexpr double kLongestPause = 10;  // seconds between two commits

using Contents = std::map<std::string, std::string>;  // by name
struct Failures {
  std::string common;  // why the common file failed; then the others are unchanged
  std::map<std::string, std::string> own;
};

struct Commits {
  std::map<std::string, uint64_t> known;  // what each file holds
  Contents owed;                          // of a run that was cut off, not yet in their files
  bool isAsked = false, isFailing = false;
  double begun = 0;
  Contents contents;              // the writer reads them until it is done
  std::future<Failures> writing;  // its destructor waits for the writer
};
RunStatic<Commits> s_commits;

const Commit::Part* firstPart = nullptr;

std::string CommonPath() { return Files::PersistentPath(kCommonFile); }

std::vector<std::string> NamesOfAllParts() {
  std::vector<std::string> all;
  for (const Commit::Part* part = firstPart; part; part = part->next)
    std::ranges::copy(part->names(), std::back_inserter(all));
  return all;
}

// The user's folder may be a link, perhaps to another disk. A link inside it could lead the game to
// read and change files anywhere.
FileResult CheckLinks(const std::string& name) {
  namespace fs = std::filesystem;
  std::error_code ignored;
  for (fs::path at = name; !at.empty(); at = at.parent_path())
    if (std::string path = Files::PersistentPath(at.string()); fs::is_symlink(path, ignored))
      return {path + " is a link; only " + Files::PersistentFolder() + " itself may be one"};
  return {};
}

Failures WriteOwnFiles(const Contents& contents) {
  Failures failures;
  for (const auto& [name, content] : contents) {
    FileResult written =
        Files::Write(Files::PersistentPath(name), content, Files::Readers::OnlyTheUser);
    if (!written) failures.own[name] = written.error;
  }
  if (failures.own.empty()) Files::Delete(CommonPath());
  return failures;
}

Failures WriteFiles(const Contents& contents) {
  try {
    using Json = nlohmann::json;
    const std::string text = Json(contents).dump(-1, ' ', false, Json::error_handler_t::replace);
    FileResult written = Files::Write(CommonPath(), text, Files::Readers::OnlyTheUser);
    return written ? WriteOwnFiles(contents) : Failures{written.error, {}};
  } catch (const std::exception& error) {  // out of memory
    return {error.what(), {}};
  }
}

void LogFailures(const Failures& failures) {
  if (!failures.common.empty()) Log::Error("nothing is saved: " + failures.common);
  for (const auto& [name, error] : failures.own) Log::Error(name + " is not saved: " + error);
}

// Waits for the writer. Only what it has written counts as known, so the next commit has the rest.
void AwaitWriter() {
  if (!s_commits->writing.valid()) return;
  Failures failures = s_commits->writing.get();
  LogFailures(failures);
  s_commits->isFailing = !failures.common.empty();
  if (s_commits->isFailing) return;
  for (const auto& [name, content] : s_commits->contents) {
    if (failures.own.contains(name)) continue;
    Commit::SetKnown(name, content);
    s_commits->owed.erase(name);
  }
}

void Begin() {
  AwaitWriter();
  s_commits->isAsked = false;
  s_commits->begun = Clock::RealTime();
  s_commits->contents = s_commits->owed;
  for (const Commit::Part* part = firstPart; part; part = part->next) part->handIn();
  if (s_commits->contents.empty()) {
    s_commits->isFailing = false;  // the files hold everything again
    Files::Delete(CommonPath());   // it may hold a change that was taken back
    return;
  }
  // If no thread can be started, the files are written when the next commit begins.
  s_commits->writing = std::async(std::launch::async | std::launch::deferred, &WriteFiles,
                                  std::cref(s_commits->contents));
}

// Writes what a run that was cut off has left. A player may have got the save folder from somebody
// else, and its names could lead to any of the player's files: only those of the game are written.
void Apply(Contents contents) {
  const std::vector<std::string> own = NamesOfAllParts();
  std::erase_if(contents, [&own](const auto& entry) {
    if (std::ranges::find(own, entry.first) != own.end()) return false;
    Log::Error(CommonPath() + " names a file that the game doesn't have: " + entry.first);
    return true;
  });
  const Failures failures = WriteOwnFiles(contents);
  LogFailures(failures);
  for (const auto& [name, reason] : failures.own) s_commits->owed[name] = contents.at(name);
}

}  // namespace

Commit::Part::Part(std::vector<std::string> (*fileNames)(), void (*handInFiles)())
    : names(fileNames), handIn(handInFiles), next(std::exchange(firstPart, this)) {}

FileResult Commit::CheckRights() {
  std::vector<std::string> all = NamesOfAllParts();
  all.push_back(kCommonFile);
  for (const std::string& name : all) {
    FileResult checked = CheckLinks(name);
    if (checked) checked = Files::CheckRights(Files::PersistentPath(name));
    if (!checked) return checked;
  }
  return {};
}

void Commit::HandIn(const std::string& name, std::string content) {
  auto known = s_commits->known.find(name);
  if (known == s_commits->known.end() || known->second != HashOf(content))
    s_commits->contents[name] = std::move(content);
}

std::optional<std::string> Commit::Read(const std::string& name, std::string* error) {
  auto owed = s_commits->owed.find(name);
  if (owed == s_commits->owed.end()) return Files::ReadText(Files::PersistentPath(name), error);
  if (error) error->clear();
  return owed->second;
}

void Commit::SetKnown(const std::string& name, std::string_view content) {
  s_commits->known[name] = HashOf(content);
}

bool Commit::IsFailing() { return s_commits->isFailing; }

void Commit::Ask() { s_commits->isAsked = true; }

void Commit::EndFrame() {
  Commits& commits = *s_commits;
  if (!commits.isAsked && Clock::RealTime() - commits.begun < kLongestPause) return;
  bool isWriting = commits.writing.valid() &&
                   commits.writing.wait_for(std::chrono::seconds(0)) == std::future_status::timeout;
  if (!isWriting) Begin();
}

void Commit::Finish() {
  Begin();
  AwaitWriter();
}

void Commit::Recover() {
  std::string error;
  std::optional<std::string> text = Files::ReadText(CommonPath(), &error);
  const nlohmann::json json = text ? JsonFields::ParseSorted(*text, error) : nullptr;
  try {
    if (text && error.empty()) Apply(json.get<Contents>());
  } catch (const nlohmann::json::exception& damage) {
    error = damage.what();
  }
  if (error.empty()) return;
  Log::Error(CommonPath() + " can't be used: " + error);
  Files::SetAside(CommonPath());
}

void Commit::Delete(const std::vector<std::string>& names) {
  AwaitWriter();
  std::vector<std::string> all = names;
  all.insert(all.begin(), kCommonFile);  // it could bring the others back
  for (const std::string& name : all) {
    s_commits->known.erase(name);
    s_commits->owed.erase(name);
    FileResult deleted = Files::Delete(Files::PersistentPath(name));
    if (!deleted) Log::Error(deleted.error);
  }
}

void Commit::DeleteAllIn(const std::string& folder) {
  AwaitWriter();
  std::vector<std::string> names = Files::List(Files::PersistentPath(folder));
  for (std::string& name : names) name = folder + "/" + name;
  for (const auto& [name, content] : s_commits->owed)
    if (name.starts_with(folder + "/")) names.push_back(name);
  Delete(names);
}

uint64_t Commit::HashOf(std::string_view content) {
  uint64_t hash = 0xcbf29ce484222325;
  for (char byte : content) hash = (hash ^ static_cast<uint8_t>(byte)) * 0x100000001b3;
  return hash ^ content.size();
}
