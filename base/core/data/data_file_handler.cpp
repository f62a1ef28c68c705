#include "base/core/data/data_file_handler.h"

#include "engine/core/run_static.h"

namespace Parlex {

BlockFolder& DataFileHandler::Folder() {
  static RunStatic<BlockFolder> s_folder{[] { return BlockFolder("Parlex.Data"); }};
  return *s_folder;
}

void DataFileHandler::DeleteAllInDevice() {
  Folder().DeleteAll();
  Folder().Close();
}

}  // namespace Parlex
