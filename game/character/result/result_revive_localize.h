#pragma once

#include "engine/text/locales.h"
#include "engine/text/text.h"

class Material;

namespace Game {

// Puts the texts of the revive popups into the player's language. A text is first found by
// its authored English words, and by its key from then on.
class Result_Revive_Localize {
 public:
  static void ApplyText(const Ref<::Text>& text, const std::string& key,
                        std::vector<TextArgument> arguments = {});
  static void ApplyByCurrentText(const SceneObject& root, std::string_view currentText,
                                 const std::string& key);
  static void RefreshKnown(const SceneObject& root);
  static void ApplyCommon(const SceneObject& root);
};

}  // namespace Game
