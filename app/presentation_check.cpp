/*
 * Lets a developer trigger presentation overlays by hand. A PresentationButton holds one Show
 * value from its scene data; a click looks for the PresentationCheck among its parents and hands
 * it that value, and Play turns it into one call. Warnings, letterboxes, tints and the focus are
 * reached through static calls, whereas the message, the countdown and the figure are references
 * that the scene has to fill in before their buttons are pressed.
 */
#include "base/core/components/ui_button_base.h"
#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/scene/device_info.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/ui/announcement.h"
#include "game/presentation/ui/announcement_coundown.h"
#include "game/presentation/ui/quest_focus_msg.h"
#include "game/presentation/ui/ui_internet_manager.h"
#include "game/presentation/ui/ui_notification_warning.h"
#include "game/presentation/ui/ui_overlay_cut_scene_focus.h"
#include "game/presentation/ui/ui_overlay_screen_color.h"
#include "sdk/services/remote_config.h"

// A developers' room with a button for each overlay.
namespace {

using namespace Game;

class PresentationCheck : public Component {
 public:
  enum class Show {
    Warning,
    WarningCountdown,
    LetterboxShort,
    LetterboxNormal,
    LetterboxLong,
    StartCountdown,
    Message,
    MessageFadeIn,
    MessageScale,
    NoInternet,
    Tint,
    NoTint,
    FocusScreen
  };

  void Describe(Fields& fields) override {
    fields("message", _message);
    fields("countdown", _countdown);
    fields("figure", _figure);
  }

  void Play(Show what) {
    using Letterbox = UI_Overlay_CutSceneFocus;
    // Used by the three message cases and by the focus; the other cases ignore it.
    std::string text = GameConstants::MsgTutorialComplete();
    switch (what) {
      case Show::Warning:
        return UI_Notification_Warning::Show(GameConstants::MsgZtlMinigameEventAppeared("Boss"),
                                             2.5f);
      case Show::WarningCountdown:
        return UI_Notification_Warning::ShowCountdown(
            Factory_Localize::Get(LocalizeKey::BossIncoming), 5);
      case Show::LetterboxShort: return Letterbox::ShowPreset(Letterbox::Preset::Short);
      case Show::LetterboxNormal: return Letterbox::ShowPreset(Letterbox::Preset::Normal);
      case Show::LetterboxLong: return Letterbox::ShowPreset(Letterbox::Preset::Long);
      case Show::StartCountdown:
        // A press while the countdown still runs is ignored; otherwise a second task would take
        // the place of the first in _running.
        if (!_running.IsRunning()) _running = _countdown->Countdown();
        return;
      case Show::Message: return _message->PushMessage(text);
      case Show::MessageFadeIn: return _message->PushMessageFadeIn(text);
      case Show::MessageScale: return _message->PushMessageScale(text);
      case Show::NoInternet: return ShowNoInternet();
      case Show::Tint: return UI_Overlay_ScreenColor::SetTintStatic(Color::Red, 0.6f);
      case Show::NoTint: return UI_Overlay_ScreenColor::ClearStatic();
      case Show::FocusScreen:
        // The point 1.1 units above the figure's origin is converted to the screen once, at the
        // press, so it does not follow a camera that moves later.
        return Quest_Focus_Msg::FocusScreen(
            Camera::Main()->WorldToScreen(_figure->Position() + Vec3(0, 1.1f, 0)), {300, 480},
            text);
    }
  }

 private:
  // Acts as if the connection broke for a moment: Try Again finds it restored.
  static void ShowNoInternet() {
    Shared<Welkor::RemoteConfig> config = Welkor::RemoteConfig::CONFIG();
    bool& isReachable = DeviceInfo::Change().isNetworkReachable;
    bool wasRequired = std::exchange(config->isInternetRequiredEnabled, true);
    // isReachable refers to the device facts themselves, so this changes what the check reads; a
    // copy would not. Both old values go back right after RequestCheck, which means the check must
    // read them during that call.
    bool wasReachable = std::exchange(isReachable, false);
    UI_Internet_Manager::RequestCheck();
    config->isInternetRequiredEnabled = wasRequired;
    isReachable = wasReachable;
  }

  Ref<Announcement> _message;
  Ref<Announcement_Coundown> _countdown;
  Ref<Transform> _figure;
  Task<> _running;
};
// Has to name the same values as the enum: one added there needs its name here and a case in Play.
ENUM_NAMES_IN_CLASS(PresentationCheck::Show, Warning, WarningCountdown, LetterboxShort,
                    LetterboxNormal, LetterboxLong, StartCountdown, Message, MessageFadeIn,
                    MessageScale, NoInternet, Tint, NoTint, FocusScreen)
REGISTER_TYPE(PresentationCheck, "PresentationCheck", Component);

class PresentationButton : public Parlex::UIButtonBase {
 public:
  void Describe(Fields& fields) override {
    UIButtonBase::Describe(fields);
    fields("shows", _shows);
  }

 protected:
  void Button_OnClick() override { GetInParents<PresentationCheck>()->Play(_shows); }

 private:
  // A button whose data has no "shows" field brings up the warning.
  PresentationCheck::Show _shows = PresentationCheck::Show::Warning;
};
REGISTER_TYPE(PresentationButton, "PresentationButton", Parlex::UIButtonBase);

}  // namespace
