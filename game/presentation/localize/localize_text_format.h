#pragma once

#include <optional>

#include "game/presentation/localize/localize_component.h"

namespace Game {

// Translates a text that code has already filled with values: "Level 3" becomes "Nivel 3".
// Write the text in the English wording of its key first, then set the key.
class Localize_Text_Format : public Localize_Component {
 public:
  const std::string& Key() const { return _key; }
  void SetKey(std::string key);

  void ExtractArgsFromCurrentText();
  void Apply();  // with the values found last; a text that did not match stays as it is
  void Refresh();
  static std::vector<std::string> GetAllKeys() { return {}; }

  // Returns the values in the places of {n} or {n:...}, by n. None when the wording differs in more
  // than white space.
  static std::optional<std::vector<std::string>> TryMatchFormat(std::string_view format,
                                                                std::string_view text);
  static std::string NormalizeWhitespace(std::string_view text);

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  std::string _key;
  std::optional<std::vector<std::string>> _args;  // none: not matched
};

}  // namespace Game
