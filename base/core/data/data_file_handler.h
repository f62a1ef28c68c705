#pragma once

#include <span>

#include "base/core/data/block_folder.h"
#include "engine/core/commit.h"

namespace Parlex {

// The files of the save blocks, in the folder "Parlex.Data".
class DataFileHandler {
 public:
  static BlockFolder& Folder();

  static std::string GetDevicePath(const std::string& fileName) {
    return Folder().PathOf(fileName);
  }
  static uint64_t ComputeHash(std::span<const uint8_t> bytes) {
    return Commit::HashOf({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  }
  // Nothing more is saved from then on until the game has ended.
  static void DeleteAllInDevice();
};

}  // namespace Parlex
