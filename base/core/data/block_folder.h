#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <span>
#include <string>

class Fields;

namespace Parlex {

// A folder of save blocks, each one JSON object in a file of its own. A failure is logged, and the
// next save tries again.
class BlockFolder {
 public:
  using Describe = std::function<void(Fields&)>;
  enum class Unchanged { Skip, Write };  // what was written or read last

  explicit BlockFolder(std::string name, Unchanged unchanged = Unchanged::Skip)
      : _name(std::move(name)), _unchanged(unchanged) {}

  std::string PathOf(const std::string& fileName) const;

  void Save(const std::string& fileName, const Describe& block);
  // False when there is nothing to read. A file that cannot be read at all is set aside under
  // another name; a bad field keeps its default, and a copy of the file is set aside.
  bool Load(const std::string& fileName, const Describe& block);
  void Delete(const std::string& fileName);
  void DeleteAll();                   // also what was set aside
  void Close() { _isClosed = true; }  // nothing is saved any more

  static uint64_t ComputeHash(std::span<const uint8_t> bytes);

 private:
  std::string _name;
  Unchanged _unchanged;
  std::map<std::string, uint64_t> _lastWrittenHash;  // by path
  std::set<std::string> _unwritable;                 // a damaged file that could not be set aside
  bool _isClosed = false;
};

}  // namespace Parlex
