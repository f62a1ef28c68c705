/*
 * Implements the save blocks for checkpoints, currencies, daily logins and minigames. In each,
 * Describe names the saved fields, Init adjusts what was loaded, and static accessors reach into
 * the one instance. Single cells are made in Init because their accessors dereference them, while
 * map entries are made when asked for. Checkpoints and money also depend on Minigame_Static, which
 * tells the current minigame.
 */
#include "engine/core/utf8.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_currency.h"
#include "game/shell/save/data_daily_login.h"
#include "game/shell/save/data_minigame.h"

namespace Game {

using Parlex::DataValue;
using Parlex::EnsureCell;

// ---- Checkpoints

void Data_Checkpoint::Describe(Fields& fields) {
  fields("_data", _data);
  fields("_maxCheckpointLogged", _maxCheckpointLogged);
  // Saved with the numbers, so that the shift in Init happens once per save.
  fields("_camoTowerHasLane", _camoTowerHasLane);
}

// Who has climbed that tower stays on his floor.
void Data_Checkpoint::Init() {
  DataBlock::Init();
  // exchange sets the flag and returns its old value in one step: a save that has it leaves here,
  // one without it is shifted and marked.
  if (std::exchange(_camoTowerHasLane, true)) return;
  for (auto* reached : {&_data, &_maxCheckpointLogged}) {
    DataValue<int>& index = EnsureCell(*reached, Minigame_Type::CamoTower, 0);
    // 0 means that no checkpoint was reached and stays 0, while 3 becomes 4. The logged maximum
    // moves too, so both keep the same numbering.
    if (index.Value() > 0) index.SetValue(index.Value() + 1);
  }
}

// Looks up the minigame at the moment of the call; a reference kept by the caller stays with that
// minigame after a change to another.
DataValue<int>& Data_Checkpoint::Get() { return Get(Minigame_Static::Type().Value()); }
DataValue<int>& Data_Checkpoint::Get(Minigame_Type type) {
  return EnsureCell(Instance()._data, type, 0);
}
DataValue<int>& Data_Checkpoint::GetMaxCheckpointLogged(Minigame_Type type) {
  return EnsureCell(Instance()._maxCheckpointLogged, type, 0);
}

// ---- Currencies

void Data_Currency::Describe(Fields& fields) {
  fields("_money", _money);
  fields("_moneyDefaultGranted", _moneyDefaultGranted);
  fields("_gem", _gem);
  fields("_entrophy", _entrophy);
  fields("_entrophyDefaultGranted", _entrophyDefaultGranted);
  fields("_gemWorldCollectedFirstTime", _gemWorldCollectedFirstTime);
}

// Both cells must exist before a handler can be attached. Money has no handler here, so its
// changes ask for no commit.
void Data_Currency::Init() {
  DataBlock::Init();
  // Whatever earns or takes gems or cups is worth a commit.
  for (DataValue<double>* value :
       {&EnsureCell(_gem, 0), &EnsureCell(_entrophy, Minigame_Type::Zoomtile, 0.0)})
    value->OnValueChanged.Add(this, [](const double&) { Save(); });
}

DataValue<double>& Data_Currency::Gem() { return *Instance()._gem; }

DataValue<double>& Data_Currency::Get(Currency_Type type) {
  Data_Currency& block = Instance();
  // Cups are kept per minigame, but this way in always leads to those of Zoomtile.
  if (type == Currency_Type::Cup) return EnsureCell(block._entrophy, Minigame_Type::Zoomtile, 0.0);
  if (type == Currency_Type::Money)
    return EnsureCell(block._money, Minigame_Static::Type().Value(), 0.0);
  return *block._gem;
}

void Data_Currency::TryGrantDefaultEntrophy(Minigame_Type type, double amount) {
  Data_Currency& block = Instance();
  // The flag is separate from the amount, so a player who has spent all the cups is not given them
  // again.
  DataValue<bool>& isGranted = EnsureCell(block._entrophyDefaultGranted, type, false);
  if (isGranted.Value()) return;
  DataValue<double>& cups = EnsureCell(block._entrophy, type, 0.0);
  cups.SetValue(cups.Value() + amount);
  isGranted.SetValue(true);
}

bool Data_Currency::IsGemWorldCollectedFirstTime(const std::string& guid) {
  // An unknown guid is stored as false, which the negation turns into true; after
  // SetGemWorldCollected the answer is false.
  return !Instance()._gemWorldCollectedFirstTime.try_emplace(guid, false).first->second;
}
void Data_Currency::SetGemWorldCollected(const std::string& guid) {
  Instance()._gemWorldCollectedFirstTime[guid] = true;
}

// ---- Daily login

void Data_DailyLogin::Describe(Fields& fields) {
  fields("_status", _status);
  fields("_startUtcDay", _startUtcDay);
}
void Data_DailyLogin::Init() {
  DataBlock::Init();
  EnsureCell(_startUtcDay, -1);
}
DataValue<int64_t>& Data_DailyLogin::StartUtcDay() { return *Instance()._startUtcDay; }
DataValue<bool>& Data_DailyLogin::Get(int day) {
  // Takes 0 and negative days as day 1, so they add no entries of their own.
  return EnsureCell(Instance()._status, std::max(1, day), false);
}

// ---- Minigames

void Data_Minigame::Describe(Fields& fields) {
  fields("_enter", _enter);
  fields("_completedThisSession", _completedThisSession);
  fields("_activedSortOrder", _activedSortOrder);
}
void Data_Minigame::Init() {
  DataBlock::Init();
  // Although Describe saves these flags, they count for one run, so the loaded ones are dropped.
  _completedThisSession.clear();
}

const std::vector<std::string>& Data_Minigame::ActivedSortOrder() {
  return Instance()._activedSortOrder;
}
void Data_Minigame::SetActivedSortOrder(const std::vector<std::string>& order) {
  // Decodes first, so that a white space of several bytes is judged as one character. An empty
  // name is blank too, since all_of holds for an empty range.
  auto isBlank = [](const std::string& text) {
    return std::ranges::all_of(Utf8::Decode(text), &Utf8::IsWhiteSpace);
  };
  // Filters into a new vector, so even the list returned by ActivedSortOrder may be passed in: it
  // is not changed while being read.
  std::vector<std::string> kept;
  std::ranges::copy_if(order, std::back_inserter(kept), std::not_fn(isBlank));
  Instance()._activedSortOrder = std::move(kept);
}
DataValue<int>& Data_Minigame::GetEnter(Minigame_Type type) {
  return EnsureCell(Instance()._enter, type, 0);
}
DataValue<bool>& Data_Minigame::GetCompletedThisSession(Minigame_Type type) {
  return EnsureCell(Instance()._completedThisSession, type, false);
}
void Data_Minigame::ResetComplete() {
  for (auto& [type, isCompleted] : Instance()._completedThisSession) isCompleted->SetValue(false);
}

}  // namespace Game
