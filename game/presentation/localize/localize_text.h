#pragma once

#include "engine/scene/component.h"
#include "engine/text/text.h"

namespace Game {

// Shows the text of one key in the player's language.
class Localize_Text : public Component {
 public:
  const std::string& Key() const { return _key; }
  void SetKey(std::string key);

  Ref<::Text> Text() const;  // the first one on the object or below it, unless set
  void Apply();
  void Refresh() { Apply(); }
  static std::vector<std::string> GetAllKeys();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  mutable Ref<::Text> _text;
  std::string _key;
};

}  // namespace Game
