#pragma once

#include <string>
#include <string_view>

// Small values by key that belong to the user and to no save: settings, marks of what was seen.
// Kept in memory and written with the saves.
class Preferences {
 public:
  static int GetInt(std::string_view key, int otherwise = 0);
  static std::string GetText(std::string_view key, std::string_view otherwise = {});
  static void SetInt(std::string_view key, int value);
  static void SetText(std::string_view key, std::string_view value);

  static bool Has(std::string_view key);
  static void Delete(std::string_view key);
  static void DeleteAll();

  static void Flush();  // asks for a commit at the end of the frame
};
