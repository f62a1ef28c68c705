#pragma once

#include <map>

#include "base/core/components/config_asset.h"
#include "game/hub/minigame_selection_asset.h"

namespace Game {

// All minigames. The hub shows them in the authored order until the maker's settings name another
// one; minigames missing there are not shown.
class Factory_Minigame : public Parlex::ConfigAssetSingleton<Factory_Minigame> {
 public:
  using List = std::vector<Shared<Minigame_Selection_Asset>>;

  static const List& Minigames() { return Loaded()._minigames; }
  static Shared<Minigame_Selection_Asset> Get(Minigame_Type type);
  static List GetActiveListMinigame();

  static void OnRemoteConfigLoaded();
  // "snake tower, EASYOBBY": by type or title, unknown names left out.
  static std::vector<Minigame_Type> ParseTypesFromRemoteOrder(const std::string& rawOrder);
  static void SaveSortOrder(const std::vector<Minigame_Type>& types);
  static void SaveDefaultSortOrder() { Loaded().StoreAuthoredOrder(); }

  static void Reload();    // starts the current minigame again
  static void BackHome();  // only changes the scene; Event_Home_Return is not posted

  void Describe(Fields& fields) override { fields("_minigames", _minigames); }

 protected:
  void OnInitialize() override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Minigame>;
  void StoreAuthoredOrder() const;

  List _minigames;
  std::map<Minigame_Type, Shared<Minigame_Selection_Asset>> _byType;
};

}  // namespace Game
