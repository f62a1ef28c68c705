#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/files.h"

// How what belongs to the player reaches the disk: all that has changed together, or nothing of it,
// however the game ends. A writer works beside the game, so no frame waits for the disk.
//
// It first puts all changed contents into one common file, then each into its own, and removes the
// common one. A common file that is still there at a start is applied before anything is read; what
// can't be written then, as on a full disk, belongs to the next commit.
class Commit {
 public:
  // Whoever keeps such files. One static object joins it in.
  struct Part {
    Part(std::vector<std::string> (*fileNames)(), void (*handInFiles)());
    std::vector<std::string> (*names)();  // of all files that it may have
    void (*handIn)();                     // what belongs into them, whenever a commit begins
    const Part* next;
  };
  // Names are paths below the user's folder. What its file holds already is left out.
  static void HandIn(const std::string& name, std::string content);
  // What belongs into a file, also when a start could not write it. None as with Files::ReadText.
  static std::optional<std::string> Read(const std::string& name, std::string* error = nullptr);
  static void SetKnown(const std::string& name, std::string_view content);  // its file holds this

  static void Ask();       // for one at the end of this frame, or as soon as the writer is free
  static void EndFrame();  // there is one every ten seconds, too
  static void Finish();    // one now; waits until all is written
  static void Recover();   // applies the common file of a run that was cut off
  // Whether this user may read and replace all these files. To be asked before anything is written:
  // a game without its saves would begin anew and, sooner or later, overwrite them.
  static FileResult CheckRights();

  // At once, with what the writer still has of them.
  static void Delete(const std::vector<std::string>& names);
  static void DeleteAllIn(const std::string& folder);

  static uint64_t HashOf(std::string_view content);
};
