/*
 * Finds minigames by type and decides which ones the hub shows, and in what order. Loading the
 * asset builds the index by type and saves the authored order; a remote list can then replace that
 * order, and GetActiveListMinigame turns the saved names back into assets. The saved order is thus
 * the link between the two sides, and the last one to write it decides.
 */
#include "game/hub/factory_minigame.h"

#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/loading/scene_loader_plus.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/save/data_minigame.h"
#include "sdk/services/remote_config.h"

namespace Game {

REGISTER_TYPE(Factory_Minigame, "Game.Factory_Minigame", Asset);

namespace {

// Spaces inside the name stay, so " Monster Tower " becomes "monster tower" and does not match
// "monstertower". That is why both spellings are entered as aliases.
std::string Normalized(std::string_view name) { return Utf8::ToLower(Utf8::Trimmed(name)); }

// "MonsterTower" -> "Monster Tower"
std::string Spaced(std::string_view name) {
  std::string spaced;
  for (char letter : name) {
    // Each capital after the first letter gets a space, also in a row of them: "ABC" becomes "A B
    // C".
    if (letter >= 'A' && letter <= 'Z' && !spaced.empty()) spaced += ' ';
    spaced += letter;
  }
  return spaced;
}

}  // namespace

void Factory_Minigame::OnInitialize() {
  _byType.clear();
  // The first minigame of a type stays in the index; a later one is only logged, though it remains
  // in _minigames.
  for (const auto& minigame : _minigames)
    if (minigame && !_byType.try_emplace(minigame->Type(), minigame).second)
      Log::Warning("Duplicate Minigame Type: " + std::string(EnumText(minigame->Type())));
  // Replaces whatever order was saved before, so a remote order counts only when it is saved after
  // this.
  StoreAuthoredOrder();
}

Shared<Minigame_Selection_Asset> Factory_Minigame::Get(Minigame_Type type) {
  const auto& all = Loaded()._byType;
  if (auto found = all.find(type); found != all.end()) return found->second;
  Log::Error("Minigame Type " + std::string(EnumText(type)) + " not found!");
  return {};
}

Factory_Minigame::List Factory_Minigame::GetActiveListMinigame() {
  const Factory_Minigame& settings = Loaded();
  List shown;
  for (const std::string& name : Data_Minigame::ActivedSortOrder()) {
    // A saved name that is no type, or whose type has no asset here, is skipped.
    std::optional<Minigame_Type> type = ParseEnum<Minigame_Type>(name);
    auto found = type ? settings._byType.find(*type) : settings._byType.end();
    if (found != settings._byType.end() && std::ranges::find(shown, found->second) == shown.end())
      shown.push_back(found->second);
  }
  // With nothing usable saved, all minigames are shown in the authored order.
  if (shown.empty())
    std::ranges::copy_if(settings._minigames, std::back_inserter(shown),
                         [](const auto& minigame) { return static_cast<bool>(minigame); });
  return shown;
}

void Factory_Minigame::OnRemoteConfigLoaded() {
  std::vector<Minigame_Type> order =
      ParseTypesFromRemoteOrder(Welkor::RemoteConfig::CONFIG()->minigameSortOrder);
  // An empty setting, or one with unknown names only, leaves the saved order as it is.
  if (!order.empty()) SaveSortOrder(order);
}

std::vector<Minigame_Type> Factory_Minigame::ParseTypesFromRemoteOrder(
    const std::string& rawOrder) {
  std::map<std::string, Minigame_Type> aliases;  // a name belongs to the first minigame that has it
  for (const auto& minigame : Minigames()) {
    if (!minigame) continue;
    std::string_view name = EnumText(minigame->Type());
    for (const std::string& alias :
         {Normalized(name), Normalized(Spaced(name)), Normalized(minigame->Title())})
      if (!alias.empty()) aliases.try_emplace(alias, minigame->Type());
  }
  std::vector<Minigame_Type> types;
  // The remote order is kept and a repeated minigame counts once, at its first place: "Monster
  // Tower, monstertower" gives one entry.
  for (std::string_view name : Utf8::Split(rawOrder, ',')) {
    auto found = aliases.find(Normalized(name));
    if (found != aliases.end() && std::ranges::find(types, found->second) == types.end())
      types.push_back(found->second);
  }
  return types;
}

void Factory_Minigame::SaveSortOrder(const std::vector<Minigame_Type>& types) {
  std::vector<std::string> names;
  for (Minigame_Type type : types)
    if (std::string name(EnumText(type)); std::ranges::find(names, name) == names.end())
      names.push_back(std::move(name));
  Data_Minigame::SetActivedSortOrder(names);
}

void Factory_Minigame::StoreAuthoredOrder() const {
  std::vector<Minigame_Type> types;
  for (const auto& minigame : _minigames)
    if (minigame) types.push_back(minigame->Type());
  SaveSortOrder(types);
}

void Factory_Minigame::Reload() {
  if (auto minigame = Get(Minigame_Static::Type().Value())) minigame->Switch();
}

void Factory_Minigame::BackHome() { SceneLoaderPlus::Load(GameConstants::SCENE_HOME); }

}  // namespace Game
