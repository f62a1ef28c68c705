/*
 * Decides when the interface of a minigame is seen. Events from popups, cut scenes and the way
 * home end in SetActive, where the force flag beats any wish to show. The view further down obeys
 * only requests that are posted to it, without that flag.
 */
#include "game/character/player/gameplay_ui.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "game/character/player/game_static.h"
#include "game/presentation/localize/game_constants.h"

namespace Game {

REGISTER_TYPE(Gameplay_UI, "Game.Gameplay_UI", Parlex::MonoBase);
REGISTER_TYPE(Gameplay_UI_View, "Game.Gameplay_UI_View", Component);

using Parlex::PopupManager;
using Parlex::StaticBus;

void Gameplay_UI::OnCreate() {
  MonoSingleton::OnCreate();
  // A second instance leaves before it subscribes, so that it never answers events.
  if (!IsTheInstance()) return;
  StaticBus<Event_Gameplay_UI_SetActive>::Subscribe(this, &Gameplay_UI::OnRequest);
  StaticBus<Event_CutScene_Start>::Subscribe(this, &Gameplay_UI::OnCutSceneStart);
  StaticBus<Event_CutScene_Complete>::Subscribe(this, &Gameplay_UI::OnCutSceneComplete);
  StaticBus<Event_Home_Return>::Subscribe(this, &Gameplay_UI::OnHomeReturn);
  PopupManager::EventPopupOpened().Add(this, &Gameplay_UI::OnPopupOpened);
  PopupManager::EventPopupClosed().Add(this, &Gameplay_UI::OnPopupClosed);
}

void Gameplay_UI::SetActive(bool active) {
  if (_root) _root->SetActive(active && !ForceHide());
}

// A finished cut scene or a request may show the interface without asking which scene runs, so
// home is checked again here.
void Gameplay_UI::OnLateUpdate() {
  if (_root && _root->ActiveSelf() && GameStatic::IsSceneHome()) SetActive(false);
}

void Gameplay_UI::OnHomeReturn(const Event_Home_Return*) {
  SetForceHide(false);
  SetActive(false);
}

void Gameplay_UI::OnPopupOpened(const Ref<Parlex::Popup>&) { SetActive(false); }

void Gameplay_UI::OnPopupClosed(const Ref<Parlex::Popup>&) {
  // With two popups open, closing one leaves a count of 1 and the interface stays hidden.
  if (PopupManager::Count() > 0 || Scenes::IsTearingDown()) return;
  if (Scenes::Active()->Name() != GameConstants::SCENE_HOME) SetActive(true);
}

void Gameplay_UI_View::OnCreate() {
  StaticBus<Event_Gameplay_UI_SetActive>::Subscribe(this, &Gameplay_UI_View::OnRequest);
}

}  // namespace Game
