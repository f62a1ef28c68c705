#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/files.h"

// Writes the player's data to disk: everything that has changed or nothing of it, however the game
// ends. A writer thread does the work, so no frame waits for the disk.
//
// The writer first puts all changed contents into one common file, then each into its own, and
// removes the common one. A common file that is still there at a start is applied before anything
// is read; what can't be written then, as on a full disk, is left to the next commit.
class Commit {
 public:
  // A module that keeps such files. It joins through one static object.
  struct Part {
    Part(std::vector<std::string> (*fileNames)(), void (*handInFiles)());
    std::vector<std::string> (*names)();  // of all files that it may have
    void (*handIn)();                     // hands in their contents when a commit begins
    const Part* next;
  };
  // Names are paths below the user's folder. Content that its file already holds is skipped.
  static void HandIn(const std::string& name, std::string content);
  // What a file should hold, even if it could not be written at the start. None as with
  // Files::ReadText.
  static std::optional<std::string> Read(const std::string& name, std::string* error = nullptr);
  static void SetKnown(const std::string& name, std::string_view content);  // its file holds this

  static void Ask();       // commits at this frame's end, or as soon as the writer is free
  static void EndFrame();  // commits every ten seconds, too
  static void Finish();    // commits now and waits until all is written
  static void Recover();   // applies the common file of a run that was cut off
  // Whether the last commit could save nothing, as on a full disk. The next one has all of it.
  static bool IsFailing();
  // Whether this user may read and replace all these files. Ask before anything is written: a game
  // that can't read its saves would start from scratch and sooner or later overwrite them.
  static FileResult CheckRights();

  // Deletes the files at once, including what the writer has not written yet.
  static void Delete(const std::vector<std::string>& names);
  static void DeleteAllIn(const std::string& folder);

  static uint64_t HashOf(std::string_view content);
};
