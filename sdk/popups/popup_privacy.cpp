/*
 * Wires the buttons of the privacy panel and chooses which page to open, but lets callers go on
 * without asking for consent.
 */
#include "sdk/popups/popup_privacy.h"

#include "engine/core/preferences.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "sdk/services/welkor_config.h"

namespace Welkor {

REGISTER_TYPE(PopupPrivacy, "Welkor.PopupPrivacy", Component);

void PopupPrivacy::Describe(Fields& fields) {
  PopupBase::Describe(fields);
  fields("btnContinue", _btnContinue);
  fields("btnOpenPrivacy", _btnOpenPrivacy);
  fields("studioPage", _studioPage);
  fields("publisherPage", _publisherPage);
}

void PopupPrivacy::OnCreate() {
  PopupBase::OnCreate();
  _btnOpenPrivacy->clicked.Add(this, &PopupPrivacy::OpenPrivacy);
  _btnContinue->clicked.Add(this, &PopupPrivacy::Continue);
}

// Runs the action immediately and doesn't open the panel. The action is also kept for the continue
// button, which would run it again.
void PopupPrivacy::Show(std::function<void()> actionContinue) {
  _actionContinue = std::move(actionContinue);
  if (_actionContinue) _actionContinue();
}

void PopupPrivacy::OpenPrivacy() {
  Shared<WelkorConfig> config = WelkorConfig::CONFIG();
  // Without a config the publisher's page is opened.
  bool isStudio = config && config->studio == GameStudio::Orvane;
  Application::OpenAddress(isStudio ? _studioPage : _publisherPage);
}

void PopupPrivacy::Continue() {
  // Remembers the consent before the action runs.
  Preferences::SetInt("show_privacy_popup", 1);
  if (_actionContinue) _actionContinue();
}

}  // namespace Welkor
