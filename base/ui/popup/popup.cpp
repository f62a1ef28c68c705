/*
 * Connects the shared course of a popup to this library: its stack is the one in PopupManager, and
 * its sounds go through the AudioManager.
 */
#include "base/ui/popup/popup.h"

#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(PopupAnimation, "Parlex.UIPopup.PopupAnimation");
REGISTER_TYPE(Popup, "Parlex.UIPopup.Popup", MonoCached)
    .Callable("Close", &Popup::Close)
    .Callable("CloseForced", &Popup::CloseForced)
    .Callable("SetEnabled", &Popup::SetEnabled);

void Popup::Describe(Fields& fields) {
  BasicPopup::Describe(fields);
  // The field belongs to BasicPopup, whose Describe doesn't read it.
  fields("_ignoreTimeScale", _ignoreTimeScale);
  fields("_sfxOpen", _sfxOpen);
  fields("_sfxClose", _sfxClose);
}

void Popup::JoinStack() { PopupManager::PushToStack(this); }
// Runs before OnCloseEnd is raised, so handlers no longer find this popup on the stack.
void Popup::LeaveStack() { PopupManager::PopFromStack(this); }

void Popup::PlaySound(bool isOpening) {
  const Shared<Audio::AudioConfig>& sound = isOpening ? _sfxOpen : _sfxClose;
  if (sound) Audio::AudioManager::Play(sound);
}

}  // namespace Parlex
