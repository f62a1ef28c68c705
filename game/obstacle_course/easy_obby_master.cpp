/*
 * Prepares the scene for the course and shows the player's progress in it. The master hides the
 * usual gameplay interface, switches items off and limits the skins, then pushes its own view and
 * posts Event_EasyObby_Constructed. The interface in that view follows the stored checkpoint index
 * and raises EventSkip after a rewarded ad, leaving the move itself to its listeners.
 */
#include "game/obstacle_course/easy_obby_master.h"

#include "base/ui/view/view_container.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "game/character/item/item_static.h"
#include "game/character/player/gameplay_ui.h"
#include "game/character/skin/factory_character.h"
#include "game/obstacle_course/obby_data.h"
#include "game/obstacle_course/obby_events.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/minigame/minigame_static.h"

namespace Obby {

REGISTER_TYPE(UIProgressBar, "Obby.UIProgressBar", Component);
REGISTER_TYPE(EasyObby_GUI, "Obby.EasyObby_GUI", Component);
REGISTER_TYPE(EasyObby_Master, "Obby.EasyObby_Master", Component);

// ---- The bar

void UIProgressBar::Describe(Fields& fields) {
  fields("_image", _image);
  fields("_text", _text);
}

void UIProgressBar::UpdateProgress(const std::string& text, float fill) {
  _image->SetFillAmount(fill);
  _text->SetContent(text);
}

void UIProgressBar::UpdateProgress(float progress, int decimals) {
  // With one decimal the scale is 10: a progress of 0.1256 becomes 125.6, rounds to 126 and is
  // shown as 12.6. The bar itself is filled with the unrounded progress.
  double scale = std::pow(10.0, decimals);
  double percent = RoundToEven(static_cast<double>(progress) * 100 * scale) / scale;
  UpdateProgress(Game::Factory_Localize::Get("Progress: {0}%", {NumberText::Shortest(percent)}),
                 progress);
}

// ---- The interface

void EasyObby_GUI::Describe(Fields& fields) {
  fields("_progressBar", _progressBar);
  fields("_btnSkipStage", _btnSkipStage);
}

void EasyObby_GUI::OnEnable() {
  // The pointer is kept so that OnDisable unsubscribes from the same value.
  _checkpoint = &EasyObby_Static::CheckpointIndex();
  _checkpoint->OnValueChanged.Add(this, &EasyObby_GUI::OnIndexChanged);
}
void EasyObby_GUI::OnDisable() {
  _checkpoint->OnValueChanged.Remove(this, &EasyObby_GUI::OnIndexChanged);
}

void EasyObby_GUI::OnStart() {
  _btnSkipStage->clicked.Add(this, &EasyObby_GUI::OnSkipClicked);
  Refresh();
}

void EasyObby_GUI::Refresh() {
  int last = EasyObby_Static::CheckpointCount() - 1;
  int index = _checkpoint->Value();
  // A completed course that has not been begun again shows as full: with 10 checkpoints the text
  // is 9/9, the fill is 1 and the skip button is hidden.
  if (index == Game::ObbyData::kNotStarted && EasyObby_Static::Data().IsCompleted()) index = last;
  // With a single checkpoint last is 0, and the fill stays 0 instead of dividing by it.
  _progressBar->UpdateProgress(std::to_string(std::max(index, 0)) + "/" + std::to_string(last),
                               last > 0 ? static_cast<float>(index) / static_cast<float>(last) : 0);
  _btnSkipStage->Owner().SetActive(index < last);
}

void EasyObby_GUI::OnSkipClicked() {
  auto onReward = [gui = Ref(this)](bool isEarned) {
    // The ad may end after this interface is gone, so the reference is tested before use.
    if (gui && isEarned) gui->EventSkip.Raise();
  };
  std::string minigame(EnumText(Game::Minigame_Static::Type().Value()));
  Game::AdsHelper::ShowRewarded(onReward, minigame + "_Skip_Stage");
}

// ---- Setting up

void EasyObby_Master::OnCreate() { Game::Gameplay_UI::SetForceHide(true); }

void EasyObby_Master::OnStart() {
  using Skin = Game::Character_Skin_Type;
  Game::Item_Static::IsItemAvailable().SetValue(false);
  Game::Factory_Character::SetAllowedSkinType(Skin::Normal);
  Game::Factory_Character::SetAllowedSkinTypes({Skin::Normal, Skin::VIP});
  Construct();
}

void EasyObby_Master::OnDestroy() {
  Game::Item_Static::IsItemAvailable().SetValue(true);
  Game::Gameplay_UI::SetForceHide(false);
}

Task<> EasyObby_Master::Construct() {
  // GUI() stays empty until the push has finished.
  Ref<Parlex::View> view = co_await Parlex::ParlexViewHelper::PushAsync(_viewGUI);
  _gui = view->Get<EasyObby_GUI>();
  // Posted last, because handlers reach for GUI() at once.
  Parlex::StaticBus<Event_EasyObby_Constructed>::Post();
}

}  // namespace Obby
