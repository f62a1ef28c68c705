/*
 * Runs the course's win popup and its offer to skip a checkpoint. A static show method creates the
 * popup from a template held by a config asset, then Construct hands the caller's callbacks to the
 * component found inside. The buttons don't report a choice themselves: they close the popup, and
 * the handler for the start of closing calls back. A flag set before closing tells that handler
 * which way the player chose.
 */
#include "game/obstacle_course/result_win.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "game/character/skin/factory_character.h"
#include "game/hub/factory_minigame.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/ads/minigame_helper.h"
#include "game/shell/minigame/minigame_static.h"

namespace Obby {

REGISTER_TYPE(ResultWin, "Obby.ResultWin", Parlex::MonoBase);
REGISTER_TYPE(ResultSos, "Obby.ResultSos", Asset);
REGISTER_TYPE(Checkpoint_Skip_Popup, "Obby.Checkpoint_Skip_Popup", Component);
REGISTER_TYPE(Factory_Prefab_Obby, "Obby.Factory_Prefab_Obby", Asset);

using Game::AdsHelper, Game::Minigame_Helper;

namespace {

// Callers test the result: on null they drop the callbacks they were given without calling them.
template <class T>
Ref<T> Open(const Ref<SceneObject>& popupTemplate) {
  Ref<Parlex::Popup> popup = Parlex::PopupManager::Create(popupTemplate);
  return popup ? popup->GetInChildren<T>(true) : nullptr;
}

}  // namespace

// ---- The end of a course

void ResultSos::ShowWin(std::function<void()> onContinue, std::function<void()> onHome) {
  if (Ref<ResultWin> win = Open<ResultWin>(Loaded()._resultWin))
    win->Construct(std::move(onContinue), std::move(onHome));
}

void ResultWin::Describe(Fields& fields) {
  fields("_btnContinue", _btnContinue);
  fields("_btnHome", _btnHome);
  fields("_imgCharacter", _imgCharacter);
  fields("_sfxAppear", _sfxAppear);
}

void ResultWin::Construct(std::function<void()> onContinue, std::function<void()> onHome) {
  _onContinue = std::move(onContinue);
  _onHome = std::move(onHome);
}

Ref<Parlex::Popup> ResultWin::Popup() { return GetInParents<Parlex::Popup>(true); }

void ResultWin::Close() {
  // Without a live win popup the call does nothing, so callers need not know whether one is open.
  if (HasInstance()) Instance()->Popup()->Close();
}

void ResultWin::OnStart() {
  MonoBase::OnStart();
  _btnContinue->clicked.Add(this, &ResultWin::OnContinueClicked);
  _btnHome->clicked.Add(this, &ResultWin::OnHomeClicked);
  Popup()->OnCloseStart.Add(this, &ResultWin::OnCloseStart);
  // With no skin equipped, or one without a thumbnail, the image keeps the sprite it already has.
  if (Shared<Game::Character_Skin_Asset> skin = Game::Factory_Character::GetEquipped())
    if (_imgCharacter && skin->Thumbnail()) _imgCharacter->SetSprite(skin->Thumbnail());
  Parlex::Audio::AudioManager::Play(_sfxAppear);
}

void ResultWin::OnContinueClicked() {
  AdsHelper::ShowInterstitial(
      Minigame_Helper::ToWinContinue(Game::Minigame_Static::Type().Value()));
  // Closing reaches OnCloseStart, which runs _onContinue; calling it here as well would run it
  // twice.
  Close();
}

void ResultWin::OnCloseStart() {
  if (!_goesHome && _onContinue) _onContinue();
}

void ResultWin::OnHomeClicked() {
  // Must be set before Close: OnCloseStart reads it and would otherwise start another run on the
  // way home. The trip itself waits in GoHome for the end of the closing.
  _goesHome = true;
  Popup()->OnCloseEnd.Add(this, &ResultWin::GoHome);
  Close();
}

void ResultWin::GoHome() {
  if (_onHome) _onHome();
  AdsHelper::ShowInterstitial(Minigame_Helper::ToWinHome(Game::Minigame_Static::Type().Value()));
  Game::Factory_Minigame::BackHome();
}

// ---- On the way

void Factory_Prefab_Obby::ShowCheckpointSkip(std::function<void(bool)> onSkip) {
  if (auto popup = Open<Checkpoint_Skip_Popup>(Loaded()._checkpointSkipPopup))
    popup->Construct(std::move(onSkip));
}

void Checkpoint_Skip_Popup::Describe(Fields& fields) {
  fields("_btnSkip", _btnSkip);
  fields("_btnNoThank", _btnNoThank);
}

void Checkpoint_Skip_Popup::OnStart() {
  _popup = GetInParents<Parlex::Popup>(true);
  _popup->OnCloseStart.Add(this, &Checkpoint_Skip_Popup::OnCloseStart);
  _btnSkip->clicked.Add(this, &Checkpoint_Skip_Popup::OnSkipClicked);
  _btnNoThank->clicked.Add(this, [this] { _popup->Close(); });
}

void Checkpoint_Skip_Popup::OnSkipClicked() {
  // The ad reports back later, when the popup may be gone, so the reference is tested first. An ad
  // that earns nothing leaves the popup open, and the player can try again or decline.
  auto onReward = [popup = Ref(this)](bool isEarned) {
    if (!popup || !isEarned) return;
    popup->_isSkip = true;
    popup->_popup->Close();
  };
  AdsHelper::ShowRewarded(onReward,
                          Minigame_Helper::ToCheckpointSkip(Game::Minigame_Static::Type().Value()));
}

// Reports true after an earned reward and false for any other closing, such as the button that
// declines.
void Checkpoint_Skip_Popup::OnCloseStart() {
  if (_onSkip) _onSkip(_isSkip);
}

}  // namespace Obby
