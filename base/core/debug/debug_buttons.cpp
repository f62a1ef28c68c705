/*
 * Clicks on developer-panel buttons pass through one gate here: the base click runs for everyone,
 * and OnDeveloperClick follows only when the application reports a developer. One button deletes
 * the stored files and quits. The toggles invert their switch through the virtual IsOn and SetOn,
 * then repaint from the value they read back. The four concrete toggles keep no state of their own
 * but read and write shared DataMaster values.
 */
#include "base/core/debug/debug_buttons.h"

#include "base/core/data/data_master.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "engine/text/graphic.h"

namespace Parlex::Debug {

using Data::DataMaster;

REGISTER_TYPE(DebugButton, "Parlex.Debug.DebugButton", UIButtonBase);
REGISTER_TYPE(DebugButtonClearData, "Parlex.Debug.DebugButtonClearData", DebugButton);
REGISTER_TYPE(DebugToggle, "Parlex.Debug.DebugToggle", DebugButton);
REGISTER_TYPE(DebugToggleUIHidden, "Parlex.Debug.DebugToggleUIHidden", DebugToggle);
REGISTER_TYPE(DebugToggleAdsRewardSkip, "Parlex.Debug.DebugToggleAdsRewardSkip", DebugToggle);
REGISTER_TYPE(DebugToggleAdsInterSkip, "Parlex.Debug.DebugToggleAdsInterSkip", DebugToggle);
REGISTER_TYPE(DebugToggleAdsBannerSkip, "Parlex.Debug.DebugToggleAdsBannerSkip", DebugToggle);

// Final in the class, so a derived button can't get round the developer check; it overrides
// OnDeveloperClick instead.
void DebugButton::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  if (Application::IsDeveloper()) OnDeveloperClick();
}

void DebugButtonClearData::OnDeveloperClick() {
  DataFileHandler::DeleteAllInDevice();
  Application::Quit();
}

void DebugToggle::OnCreate() {
  DebugButton::OnCreate();
  UpdateColor();
}

// A stored false is written back as true, and the repaint then turns red to green.
void DebugToggle::OnDeveloperClick() {
  SetOn(!IsOn());
  UpdateColor();
}

// Without a button or target graphic nothing is painted, but the switch still works.
void DebugToggle::UpdateColor() {
  Ref<::Button> button = Button();
  Ref<Graphic> image = button ? button->TargetGraphic() : nullptr;
  if (image) image->SetColor(IsOn() ? Color::Green : Color::Red);
}

bool DebugToggleUIHidden::IsOn() const { return DataMaster::UIHidden().Value(); }
void DebugToggleUIHidden::SetOn(bool isOn) { DataMaster::UIHidden().SetValue(isOn); }

bool DebugToggleAdsRewardSkip::IsOn() const { return DataMaster::AdsRewardSkip().Value(); }
void DebugToggleAdsRewardSkip::SetOn(bool isOn) { DataMaster::AdsRewardSkip().SetValue(isOn); }

bool DebugToggleAdsInterSkip::IsOn() const { return DataMaster::AdsInterSkip().Value(); }
void DebugToggleAdsInterSkip::SetOn(bool isOn) { DataMaster::AdsInterSkip().SetValue(isOn); }

bool DebugToggleAdsBannerSkip::IsOn() const { return DataMaster::AdsBannerSkip().Value(); }
void DebugToggleAdsBannerSkip::SetOn(bool isOn) { DataMaster::AdsBannerSkip().SetValue(isOn); }

}  // namespace Parlex::Debug
