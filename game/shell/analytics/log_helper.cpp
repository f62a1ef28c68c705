#include "game/shell/analytics/log_helper.h"

#include "game/shell/minigame/minigame_static.h"
#include "sdk/services/welkor_sdk.h"

namespace Game {

using Welkor::WelkorSdk;

static std::pair<std::string, std::string> Title(Minigame_Type type) {
  return {"minigame_title", std::string(EnumText(type))};
}

void LogHelper::EnterMiniGame(Minigame_Type type) {
  WelkorSdk::LogEvent("enter_minigame", {Title(type)});
}
void LogHelper::FirstEnterMiniGame(Minigame_Type type) {
  WelkorSdk::LogEvent("firstenter_minigame", {Title(type)});
}
void LogHelper::ExitMiniGame(Minigame_Type type) {
  WelkorSdk::LogEvent("exit_minigame", {Title(type)});
}
void LogHelper::LogTutorialStep(int step) {
  WelkorSdk::LogEvent("tutorial_step", {{"step_index", std::to_string(step)},
                                        Title(Minigame_Static::Type().Value())});
}
void LogHelper::LogTutorialCompleted() {
  WelkorSdk::LogEvent("tutorial_complete", {Title(Minigame_Static::Type().Value())});
}

}  // namespace Game
