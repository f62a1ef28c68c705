#pragma once

#include <functional>
#include <set>
#include <string>

class Fields;

namespace Parlex {

// A folder of save blocks, each one JSON object in a file of its own.
class BlockFolder {
 public:
  using Describe = std::function<void(Fields&)>;
  // Ending of a second file. Older versions wrote a block to it first.
  static constexpr char kUnfinished[] = ".tmp";

  // The game's own blocks take some KB.
  explicit BlockFolder(std::string name, size_t largestFile = 1 << 20)
      : _name(std::move(name)), _largestFile(largestFile) {}

  std::string PathOf(const std::string& fileName) const;
  // Below the user's folder, as commits name it.
  std::string NameOf(const std::string& fileName) const { return _name + "/" + fileName; }

  // Passes a block's content to the commit that is starting.
  void HandIn(const std::string& fileName, const Describe& block);
  // False when there is nothing to read. A file that cannot be read at all, or is too large, is set
  // aside under another name; a bad field keeps its default, and a copy of the file is set aside.
  bool Load(const std::string& fileName, const Describe& block);
  void Delete(const std::string& fileName);
  void DeleteAll();                   // including files that were set aside
  void Close() { _isClosed = true; }  // nothing is saved any more

 private:
  std::string _name;
  size_t _largestFile;                // bytes
  std::set<std::string> _unwritable;  // a damaged file that could not be set aside
  bool _isClosed = false;
};

}  // namespace Parlex
