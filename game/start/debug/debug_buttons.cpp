/*
 * Developer buttons and toggles that give currency, levels and unlocks, move the player between
 * checkpoints and switch banner ads off. Most change a saved value or call the system concerned
 * directly. The checkpoint ones first ask whether the obstacle course is being played, because it
 * keeps its checkpoint on the runner, while elsewhere the progress is a stored number. In both
 * cases the new checkpoint is set first and the player revived afterwards.
 */
#include "game/start/debug/debug_buttons.h"

#include "base/ui/numbers/utils_number.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/item/factory_item.h"
#include "game/character/player/game_static.h"
#include "game/character/skin/factory_character.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/key_field/factory_keyboard.h"
#include "game/key_field/zoomtile_key_asset.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/easy_obby_character.h"
#include "game/obstacle_course/obby_checkpoint.h"
#include "game/obstacle_course/player_obby.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_currency.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/start/debug/data_debug.h"

namespace Game {

REGISTER_TYPE(DebugButtonJackpotFreeSpins, "Game.DebugButtonJackpotFreeSpins", DebugButton);
REGISTER_TYPE(DebugButtonZTLLevel, "Game.DebugButtonZTLLevel", DebugButton);
REGISTER_TYPE(DebugCurrencyGem, "Game.DebugCurrencyGem", DebugButton);
REGISTER_TYPE(DebugCurrenyCup, "Game.DebugCurrenyCup", DebugButton);
REGISTER_TYPE(DebugUnlockAllKey, "Game.DebugUnlockAllKey", DebugButton);
REGISTER_TYPE(DebugUnlockAllTrail, "Game.DebugUnlockAllTrail", DebugButton);
REGISTER_TYPE(DebugUnlockAllSkin, "Game.DebugUnlockAllSkin", DebugToggle);
REGISTER_TYPE(DebugUnlockAllWeapon, "Game.DebugUnlockAllWeapon", DebugToggle);
REGISTER_TYPE(DebugCheckpointNext, "Game.DebugCheckpointNext", DebugButton);
REGISTER_TYPE(DebugCheckpointPrev, "Game.DebugCheckpointPrev", DebugButton);
// A plain Component, without the OnDeveloperClick of the buttons, so GoTo checks for a developer
// itself.
REGISTER_TYPE(DebugCheckpointGoTo, "Game.DebugCheckpointGoTo", Component);
REGISTER_TYPE(DebugToggleAdBannerSkip, "Game.DebugToggleAdBannerSkip", DebugToggle);

void Data_Debug::Describe(Fields& fields) {
  fields("_unlockAllSkin", _unlockAllSkin);
  fields("_unlockAllWeapon", _unlockAllWeapon);
}
// The accessors dereference these cells, so both must exist before anyone reads them.
void Data_Debug::Init() {
  DataBlock::Init();
  EnsureCell(_unlockAllSkin, false);
  EnsureCell(_unlockAllWeapon, false);
}

// ---- Gifts

template <class T>
static void Add(Parlex::DataValue<T>& value, T amount) {
  // Goes through SetValue with the sum, and sets no upper limit, so repeated clicks keep adding.
  value.SetValue(value.Value() + amount);
}

void DebugButtonJackpotFreeSpins::OnDeveloperClick() {
  Data_Jackpot::DebugGrantFreeSpins(_amount);
  Log::Info("[Debug Jackpot] Granted " + std::to_string(_amount) +
            " free spins. Remaining: " + std::to_string(Data_Jackpot::FreeSpinRemaining()));
}

void DebugButtonZTLLevel::OnDeveloperClick() { Add(Data_Zoomtile::Level(), 10); }
// The amount has to be written as a double: Add takes T from both arguments, and an int wouldn't
// match the currency's type.
void DebugCurrencyGem::OnDeveloperClick() { Add(Data_Currency::Get(Currency_Type::Gem), 99999.0); }
void DebugCurrenyCup::OnDeveloperClick() {
  // Cups and money get the same amount, parsed from the game's short notation.
  const double amount = UtilsNumber::ParseCompactNumber("1aa");
  Add(Data_Currency::Cup(), amount);
  Add(Data_Currency::Get(Currency_Type::Money), amount);
}

void DebugUnlockAllKey::OnDeveloperClick() {
  for (const Shared<ZTL_Key_Asset>& key : Factory_Keyboard::Keys())
    if (key) key->Unlock();
}
void DebugUnlockAllTrail::OnDeveloperClick() {
  for (const Shared<ZTL_Trail_Asset>& trail : Factory_Zoomtile::AllTrails())
    if (trail) trail->UnlockByDebug();
}

bool DebugUnlockAllSkin::IsOn() const { return Data_Debug::UnlockAllSkin().Value(); }
// Works one way: switching off clears the flag but locks nothing again. Switching on once more
// repeats the unlocking.
void DebugUnlockAllSkin::SetOn(bool isOn) {
  Data_Debug::UnlockAllSkin().SetValue(isOn);
  if (isOn) Factory_Character::UnlockAllSkin();
}
bool DebugUnlockAllWeapon::IsOn() const { return Data_Debug::UnlockAllWeapon().Value(); }
// As with the skins, only switching on touches the items.
void DebugUnlockAllWeapon::SetOn(bool isOn) {
  Data_Debug::UnlockAllWeapon().SetValue(isOn);
  if (isOn) Factory_Item::UnlockAll();
}

// ---- From checkpoint to checkpoint

static bool IsObstacleCourse() {
  // Picks between the two checkpoint systems for all the buttons below.
  return Minigame_Static::Type().Value() == Minigame_Type::EasyObby;
}

// Null when there is no character, or when it has no EasyObby_Character; callers must check.
static Ref<Obby::EasyObby_Character> ObbyRunner() {
  Ref<Obby::Character> character = Obby::Player_Obby::Character();
  return character ? character->Get<Obby::EasyObby_Character>() : nullptr;
}

// Does nothing without a runner or when no checkpoint is found for the index. The checkpoint is
// set before the revival, so that the runner comes back with the new one.
static void GoToObbyCheckpoint(int index) {
  Ref<Obby::EasyObby_Character> runner = ObbyRunner();
  if (!runner) return;
  Ref<Obby::Obby_Checkpoint> checkpoint = Obby::EasyObby_StageManager::Checkpoint(index);
  if (!checkpoint) return;
  runner->SetCheckpointCurrent(checkpoint);
  runner->Revive();
}

// Moves this many checkpoints forwards, or back.
static void StepInObby(int steps) {
  // Counts from the runner's current checkpoint; without one there is nothing to step from, and
  // the click has no effect.
  Ref<Obby::EasyObby_Character> runner = ObbyRunner();
  if (runner && runner->CheckpointCurrent())
    GoToObbyCheckpoint(runner->CheckpointCurrent()->Index() + steps);
}

void DebugCheckpointNext::OnDeveloperClick() {
  if (IsObstacleCourse()) return StepInObby(1);
  Checkpoint_Static::SkipToNextCheckpoint();
  GameStatic::RevivePlayer();
}

void DebugCheckpointPrev::OnDeveloperClick() {
  if (IsObstacleCourse()) return StepInObby(-1);
  Parlex::DataValue<int>& reached = Data_Checkpoint::Get();
  // Progress stops at 0: from 3 it goes to 2, from 0 it stays at 0, and the player is revived
  // either way.
  reached.SetValue(std::max(0, reached.Value() - 1));
  GameStatic::RevivePlayer();
}

void DebugCheckpointGoTo::Describe(Fields& fields) {
  fields("_inputField", _inputField);
  fields("_btnGoTo", _btnGoTo);
}

void DebugCheckpointGoTo::OnCreate() {
  // Both references come from the described fields and may be empty. Without a button, GoTo is
  // never hooked up.
  if (_btnGoTo) _btnGoTo->clicked.Add(this, &DebugCheckpointGoTo::GoTo);
}

void DebugCheckpointGoTo::GoTo() {
  std::optional<int64_t> number;
  if (_inputField) number = NumberText::ParseWhole(_inputField->Content());
  if (!number || !Application::IsDeveloper()) return;
  // People count from 1, the game from 0: 5 becomes 4, and 0 stays 0. Clamping comes before the
  // cast because a huge number, such as 5,000,000,000, doesn't fit an int; it becomes 1,000,000.
  const int index = static_cast<int>(std::clamp<int64_t>(*number - 1, 0, 1'000'000));
  if (IsObstacleCourse()) return GoToObbyCheckpoint(index);
  // With 12 checkpoints, an entry of 50 becomes index 49 and then 11, the last one. With none,
  // count - 1 would store -1, hence the return. The obstacle course is left out of this limit and
  // relies on its own lookup.
  const int count = Checkpoint_Static::CheckpointCount().Value();
  if (count <= 0) return;
  Data_Checkpoint::Get().SetValue(std::min(index, count - 1));
  GameStatic::RevivePlayer();
}

// ---- Ads

void DebugToggleAdBannerSkip::SetOn(bool isOn) {
  // The base class, whose name differs only by an "s", has to store the choice first, since
  // ShowBanner below depends on it.
  DebugToggleAdsBannerSkip::SetOn(isOn);
  if (isOn)
    AdsHelper::ShowBanner();  // which hides it, as banners are skipped
  else
    AdsHelper::HideBanner();
}

}  // namespace Game
