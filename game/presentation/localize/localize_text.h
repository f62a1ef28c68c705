#pragma once

#include "game/presentation/localize/localize_component.h"

namespace Game {

// Shows the text of one key in the player's language.
class Localize_Text : public Localize_Component {
 public:
  const std::string& Key() const { return _key; }
  void SetKey(std::string key);

  void Apply();
  void Refresh() { Apply(); }
  static std::vector<std::string> GetAllKeys();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  std::string _key;
};

}  // namespace Game
