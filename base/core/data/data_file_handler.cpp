/*
 * Connects the save blocks to the commits. Both functions walk the list of block classes, one for
 * the file names and one for the contents.
 */
#include "base/core/data/data_file_handler.h"

#include "base/core/data/data_block.h"

namespace Parlex {

// One block's failure must not cost the others their save.
static void HandInBlocks() {
  for (const DataBlockType* type = DataBlockType::first; type; type = type->next) {
    try {
      type->handIn();
    } catch (const std::exception& error) {
      Log::Error(type->name() + " is not saved: " + error.what());
    }
  }
}
// Two names for a class, such as "Parlex.Data/Game.Data_Currency" and the same with ".tmp".
static std::vector<std::string> BlockNames() {
  std::vector<std::string> names;
  for (const DataBlockType* type = DataBlockType::first; type; type = type->next)
    for (const char* ending : {"", BlockFolder::kUnfinished})
      names.push_back(type->file() + ending);
  return names;
}
static const Commit::Part s_blocks(&BlockNames, &HandInBlocks);

BlockFolder& DataFileHandler::Folder() {
  static RunStatic<BlockFolder> s_folder{[] { return BlockFolder("Parlex.Data"); }};
  return *s_folder;
}

void DataFileHandler::DeleteAllInDevice() {
  // Blocks still in memory would be written again at the next commit if the folder stayed open.
  Folder().DeleteAll();
  Folder().Close();
}

}  // namespace Parlex
