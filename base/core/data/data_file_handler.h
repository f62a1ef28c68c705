#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>

class Fields;

namespace Parlex {

// The files of the save blocks, each one JSON object in the folder "Parlex.Data". A write that
// would change nothing is left out. A failure is logged, and the next save tries again.
class DataFileHandler {
 public:
  using Describe = std::function<void(Fields&)>;

  static std::string GetDevicePath(const std::string& fileName);

  // Content that was written or read last is not written again.
  static void SaveToDevice(const std::string& fileName, const Describe& block);
  // False when there is nothing to read. A file that cannot be read at all is set aside under
  // another name; a bad field keeps its default, and a copy of the file is set aside, too.
  static bool LoadFromDevice(const std::string& fileName, const Describe& block);
  static void DeleteInDevice(const std::string& fileName);
  // Also what was set aside. From then on nothing is saved until the game has ended.
  static void DeleteAllInDevice();

  static uint64_t ComputeHash(std::span<const uint8_t> bytes);
};

}  // namespace Parlex
