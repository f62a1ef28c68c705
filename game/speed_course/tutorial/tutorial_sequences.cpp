/*
 * Runs two steps of the tutorial as coroutines, each started when the stored phase equals the
 * step's TARGET_PHASE. Both classes listen to the phase from OnCreate and check it once more in
 * OnStart, and a running _sequence keeps a second one from starting. A step hides the gameplay
 * screen, shows its hint, waits for the hint's callback to set a flag, then stores the progress
 * and brings the screen back. A popup that closes meanwhile can bring the controls back, so the
 * screen is hidden again along the way.
 */
#include "game/speed_course/tutorial/tutorial_sequences.h"

#include "base/ui/extensions/extensions_camera.h"
#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "base/ui/view/view_container.h"
#include "engine/camera/camera_driver.h"
#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/character/player/popup_shelter.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/ui/quest_focus_msg.h"
#include "game/presentation/ui/quest_target_arrow_guide.h"
#include "game/presentation/ui/ui_events.h"
#include "game/shell/rating/rating.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/tutorial/quest_zoom.h"

namespace Game {

REGISTER_TYPE(ZTL_Tutorial_LevelRecommended, "Game.ZTL_Tutorial_LevelRecommended",
              Parlex::MonoBase);
REGISTER_TYPE(ZTL_Tutorial_Zoom, "Game.ZTL_Tutorial_Zoom", Parlex::MonoBase);

namespace {

constexpr float kBreath = 0.3f;  // seconds before the camera leaves the player

Parlex::DataValue<int>& Phase() { return Data_Zoomtile::TutorialPhase(); }

bool IsViewShown() {
  return Parlex::ViewContainer::HasInstance() &&
         Parlex::ViewContainer::Instance()->Owner().ActiveSelf();
}

// Callers pass what IsViewShown returned before the step, so a view container that was already
// hidden isn't switched on at the end.
void ShowScreen(bool isShown, bool withView) {
  Parlex::StaticBus<Event_Gameplay_UI_SetActive>::Post(
      {.isActive = isShown, .includePlayerGUI = true});
  if (withView && Parlex::ViewContainer::HasInstance())
    Parlex::ViewContainer::Instance()->Owner().SetActive(isShown);
}

// Gives 0 without a main camera or a driver on it; the callers then skip their wait.
float CameraBlendTime() {
  Ref<Camera> camera = CameraManager::Main();
  Ref<CameraDriver> driver = camera ? camera->Get<CameraDriver>() : nullptr;
  return driver ? driver->BlendTime() : 0;
}

}  // namespace

// ---- The recommended level

void ZTL_Tutorial_LevelRecommended::Describe(Fields& fields) {
  fields("_goCamera", _goCamera);
  fields("_recommendedTrans", _recommendedTrans);
  fields("_focusSize", _focusSize);
  fields("_focusHoldDuration", _focusHoldDuration);
}

void ZTL_Tutorial_LevelRecommended::OnCreate() {
  MonoSingleton::OnCreate();
  if (_goCamera) _view = _goCamera->Get<CameraView>();
  // Kept before OnUpdate starts to change the view, so each frame computes from the original angle
  // and not from its own last result.
  if (_view) _fieldOfView = _view->FieldOfView();
  if (IsTheInstance()) Phase().OnValueChanged.Add(this, &ZTL_Tutorial_LevelRecommended::OnPhase);
}

// Begins the step again if the game was closed in the middle of it, because nothing else would end
// it.
void ZTL_Tutorial_LevelRecommended::OnStart() {
  MonoSingleton::OnStart();
  OnPhase(0);
}

// The hint's frame shrinks in a window narrower than 16:9, so the camera has to see more there.
void ZTL_Tutorial_LevelRecommended::OnUpdate() {
  const Ref<Camera> camera = CameraManager::Main();
  if (!camera || !_view || !_view->IsActiveAndEnabled()) return;
  // At 60 degrees this is 2 * tan(30 degrees), about 1.155, which makes the rectangle below about
  // 2.053 wide.
  const float height = 2 * std::tan(_fieldOfView / 2 * kDegreesToRadians);  // seen 1 m away
  _view->SetFieldOfView(
      ExtensionsCameraPerspective::FOVFitRectAtDistance(*camera, {height * 16 / 9, height}, 1));
}

// The argument is ignored and the phase read anew, which is why OnStart can pass 0.
void ZTL_Tutorial_LevelRecommended::OnPhase(const int&) {
  if (Phase().Value() == TARGET_PHASE && !_sequence.IsRunning()) _sequence = RunPhase3();
}

Task<> ZTL_Tutorial_LevelRecommended::RunPhase3() {
  // Read before ShowScreen hides the view, or the end of the step would leave it off.
  bool withView = IsViewShown();
  Ref<Character> character = GameStatic::PlayersCharacter();
  QuestTargetArrowGuide::Hide();
  ShowScreen(false, withView);
  if (character) character->LockControl(true);
  co_await WaitSeconds(kBreath, TaskClock::Unscaled);
  ShowScreen(false, withView);  // the controls came back when the popup closed

  if (_goCamera) _goCamera->SetActive(true);
  if (float blend = CameraBlendTime(); blend > 0) co_await WaitSeconds(blend, TaskClock::Unscaled);

  _isHintClosed = false;
  Quest_Focus_Msg::FocusWorld(_recommendedTrans ? _recommendedTrans->Position() : Vec3(0),
                              _focusSize, Factory_Localize::Get(LocalizeKey::Level5ChallengeHint),
                              {this, [this] { _isHintClosed = true; }});
  // A hint closed after 0.4 s sets the flag during this wait, so with the default of 1 the step
  // still goes on at 1 s.
  if (_focusHoldDuration > 0) co_await WaitSeconds(_focusHoldDuration, TaskClock::Unscaled);
  auto isClosed = [this] { return _isHintClosed; };
  co_await WaitUntil(isClosed);

  // Moves the phase to 4 while this coroutine still runs; OnPhase then sees a value other than 3
  // and starts nothing.
  Phase().SetValue(TARGET_PHASE + 1);
  if (_goCamera) _goCamera->SetActive(false);
  if (float blend = CameraBlendTime(); blend > 0) co_await WaitSeconds(blend, TaskClock::Unscaled);
  ShowScreen(true, withView);
  if (character) character->LockControl(false);
  PopupShelter::GiveRespite();
}

// ---- The zoom

void ZTL_Tutorial_Zoom::OnCreate() {
  MonoSingleton::OnCreate();
  if (IsTheInstance()) Phase().OnValueChanged.Add(this, &ZTL_Tutorial_Zoom::OnPhase);
}

void ZTL_Tutorial_Zoom::OnStart() {
  MonoSingleton::OnStart();
  OnPhase(0);
}

void ZTL_Tutorial_Zoom::OnDestroy() {
  MonoSingleton::OnDestroy();
  // Ends the hint without its callback, which would write to this object.
  if (_sequence.IsRunning()) Quest_Zoom::Hide();
}

void ZTL_Tutorial_Zoom::OnPhase(const int&) {
  // This step doesn't move the phase on from 5, so the completed flag is what keeps OnStart from
  // running it again.
  if (Phase().Value() == TARGET_PHASE && !_sequence.IsRunning() &&
      !Data_Zoomtile::IsTutorialCompleted().Value())
    _sequence = RunPhase5();
}

Task<> ZTL_Tutorial_Zoom::RunPhase5() {
  bool withView = IsViewShown();
  if (_hideUIDelay > 0) co_await WaitSeconds(_hideUIDelay, TaskClock::Unscaled);
  ShowScreen(false, withView);
  _isZoomed = false;
  // Only this callback sets _isZoomed and ends the loop below, so the scene needs a Quest_Zoom.
  Quest_Zoom::Show({this, [this] { _isZoomed = true; }});
  for (bool wasCovered = false; !_isZoomed; co_await WaitNextFrame()) {
    const bool isCovered = Parlex::PopupManager::Count() > 0;
    // Holds just in the frame where the popups are gone: after two covered frames, the third finds
    // wasCovered true and isCovered false.
    if (std::exchange(wasCovered, isCovered) && !isCovered)
      ShowScreen(false, withView);  // the controls came back when the popup closed
  }

  Data_Zoomtile::IsTutorialCompleted().SetValue(true);
  ShowScreen(true, withView);
  RatingHelper::Show();
  // Waits until the question about the rating is closed, which would cover the message.
  co_await WaitUntil([] { return Parlex::PopupManager::Count() == 0; });
  Parlex::UINotificationText::Push(GameConstants::MsgTutorialComplete());
}

}  // namespace Game
