#pragma once

#include <string>
#include <string_view>

// Small values by key that belong to the user and to no save: settings, marks of what was seen.
// Kept in memory; Flush writes them, and the engine does so at pause and at quit.
class Preferences {
 public:
  static int GetInt(std::string_view key, int otherwise = 0);
  static std::string GetText(std::string_view key, std::string_view otherwise = {});
  static void SetInt(std::string_view key, int value);
  static void SetText(std::string_view key, std::string_view value);

  static bool Has(std::string_view key);
  static void Delete(std::string_view key);
  static void DeleteAll();

  // False when the disk refuses; the values stay in memory and the next call tries again.
  static bool Flush();
};
