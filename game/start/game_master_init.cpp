/*
 * Sets up frame rate, device policies, settings, the debug panel and the first shop stock. A start
 * hook runs it once the first scene exists, and the saved settings are passed on to sound and
 * haptics from then on.
 */
#include "game/start/game_master_init.h"

#include "base/core/audio/audio_manager.h"
#include "base/core/data/data_settings.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/input/haptics.h"
#include "engine/scene/application.h"
#include "engine/scene/device_info.h"
#include "engine/ui/debug_panel.h"
#include "game/economy/shop/data_shop.h"
#include "game/presentation/config/factory_prefab.h"
#include "game/shell/device/device_policy.h"

namespace Game {

using Parlex::Audio::AudioManager;
using Parlex::Settings::DataSettings;

static const StartHook s_start(StartMoment::AfterFirstScene, &GameMasterInit::RuntimeInit);

void GameMasterInit::RuntimeInit() {
  if (DeviceInfo::Facts().isMobile) {
    int rate = ToInt(DeviceInfo::Facts().refreshRate);
    // At most 60, and 60 if the rate is unknown: 120 gives 60, 50 stays 50, 0 gives 60.
    Application::SetTargetFrameRate(rate > 0 ? std::min(rate, 60) : 60);
    Application::SetVerticalSync(false);
  }
  DevicePolicy::ApplyRenderPolicy();
  DevicePolicy::ApplyPhysicsPolicy();
  InitSettings();
  InitDebugPanel();
  EnsureInitialBoostReward();
}

void GameMasterInit::InitSettings() {
  static auto music = [](const float& volume) { AudioManager::VolumnMusic().SetValue(volume); };
  static auto sound = [](const float& volume) { AudioManager::VolumeSound().SetValue(volume); };
  static auto vibration = [](const bool& on) { Haptics::SetOn(on); };
  // Applied once by hand, because the events below tell only of later changes.
  music(DataSettings::MusicVolume().Value());
  sound(DataSettings::SoundVolume().Value());
  vibration(DataSettings::Vibration().Value());
  DataSettings::MusicVolume().OnValueChanged.Add(music);
  DataSettings::SoundVolume().OnValueChanged.Add(sound);
  DataSettings::Vibration().OnValueChanged.Add(vibration);
}

void GameMasterInit::InitDebugPanel() {
  if (!DebugPanel::Initialise()) return;
  DebugPanel::ShownChanged().Add([](bool isVisible) {
    // The popup opens when the panel is closed, not when it appears, and only if there is a prefab
    // for it.
    if (!isVisible && Factory_Prefab::DebugPopup())
      Parlex::PopupManager::Create(Factory_Prefab::DebugPopup());
  });
}

void GameMasterInit::EnsureInitialBoostReward() {
  // Stocks boosts only for a player who owns none.
  if (Data_Shop::PurchasedBoosts().empty()) Data_Shop::EnsureBoostRestocked(true);
}

}  // namespace Game
