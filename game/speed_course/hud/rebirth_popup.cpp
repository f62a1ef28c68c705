/*
 * Shows what the next rebirth brings and what level it needs, and carries it out. A rebirth comes
 * either from the button, which resets level and points, or from a rewarded ad, which keeps them.
 * Both ways end in the same grant, which raises two saved counters: one sets the speed multiplier,
 * the other the level needed and the end of the rebirths. Changes of level, points or language
 * redraw the whole popup.
 */
#include "game/speed_course/hud/rebirth_popup.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/scene/rect_transform.h"
#include "engine/text/locales.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"

namespace Game {

REGISTER_TYPE(ZTL_Rebirth_Popup, "Game.ZTL_Rebirth_Popup", Component);

using Parlex::UINotificationText;

constexpr int kFreeSkips = 7;  // rebirths that an ad may grant without the level

void ZTL_Rebirth_Popup::Describe(Fields& fields) {
  fields("_txtSpeedBefore", _txtSpeedBefore);
  fields("_txtSpeedAfter", _txtSpeedAfter);
  fields("_before", _before);
  fields("_swap", _swap);
  fields("_after", _after);
  fields("_progressFill", _progressFill);
  fields("_progressText", _progressText);
  fields("_txtRebirth", _txtRebirth);
  fields("_btnRebirth", _btnRebirth);
  fields("_btnSkipRebirthReward", _btnSkipRebirthReward);
  fields("_levelLost", _levelLost);
}

void ZTL_Rebirth_Popup::OnCreate() {
  // The authored places and scale are stored before the first redraw, because redrawing moves
  // these objects and later needs the originals to put them back.
  if (_before && _before->GetRect()) _beforePlace = _before->GetRect()->AnchoredPosition();
  if (_before) _beforeScale = _before->GetTransform().LocalScale();
  if (_btnRebirth) {
    _btnRebirth->OnClick.Add(this, &ZTL_Rebirth_Popup::OnRebirth);
    _rebirthPlace = _btnRebirth->GetRect()->AnchoredPosition();
    if (!_txtRebirth) _txtRebirth = _btnRebirth->GetInChildren<::Text>(true);
  }
  if (_btnSkipRebirthReward) _btnSkipRebirthReward->OnClick.Add(this, &ZTL_Rebirth_Popup::OnSkip);
  Data_Zoomtile::Level().OnValueChanged.Add(this, &ZTL_Rebirth_Popup::OnLevelChanged);
  Data_Zoomtile::LevelPoint().OnValueChanged.Add(this, &ZTL_Rebirth_Popup::OnPointsChanged);
  Locales::SelectedChanged().Add(this, &ZTL_Rebirth_Popup::UpdateUI);
}

// Each rebirth counted so far moves one entry on in the list, and past its end the last entry
// stays in use. With the single entry 15 the answer is 15 for any count; an empty list gives 1.
int ZTL_Rebirth_Popup::LevelToBeAllowedRebirth() {
  const std::vector<int>& levels = Factory_Zoomtile::LevelNeededToBeAllowedRebirth();
  if (levels.empty()) return 1;
  int last = static_cast<int>(levels.size()) - 1;
  return levels[static_cast<size_t>(
      std::clamp(Data_Zoomtile::RebirthPoorCount().Value(), 0, last))];
}

// The length of the list is also the number of rebirths possible: with one entry, the first
// rebirth is the last.
bool ZTL_Rebirth_Popup::IsMaxRebirth() {
  return Data_Zoomtile::RebirthPoorCount().Value() >=
         static_cast<int>(Factory_Zoomtile::LevelNeededToBeAllowedRebirth().size());
}

void ZTL_Rebirth_Popup::UpdateUI() {
  auto show = [](const Ref<::Text>& text, const std::string& content) {
    if (text) text->SetContent(content);
  };
  int rebirths = Data_Zoomtile::RebirthLevel().Value();
  auto speed = [](int count) {
    return GameConstants::MsgZtlSpeedBoost(Factory_Zoomtile::GetRebirthMultiplierAtLevel(count));
  };
  show(_txtSpeedBefore, speed(rebirths));
  show(_txtSpeedAfter, speed(rebirths + 1));

  bool isMax = IsMaxRebirth();
  if (_swap) _swap->SetActive(!isMax);
  if (_after) _after->SetActive(!isMax);
  if (_before && _before->GetRect()) {  // without a next multiplier it is large and in the middle
    _before->GetRect()->SetAnchoredPosition({isMax ? 0 : _beforePlace.x, _beforePlace.y});
    _before->GetTransform().SetLocalScale(isMax ? Vec3(1.25f) : _beforeScale);
  }

  int needed = LevelToBeAllowedRebirth();
  // At the maximum the bar is shown full, whatever the player's level is.
  int level = isMax ? needed : Data_Zoomtile::Level().Value();
  if (_progressFill)
    _progressFill->SetFillAmount(Clamp01(static_cast<float>(level) / static_cast<float>(needed)));
  show(_progressText, GameConstants::MsgZtlRebirthProgress(level, needed));
  show(_txtRebirth, isMax ? GameConstants::MsgZtlRebirthMax()
                          : Factory_Localize::Get(LocalizeKey::ButtonRebirth));
  if (_levelLost) _levelLost->SetActive(!isMax);
  // The counter also includes rebirths earned by level, so those use up the free skips too.
  const bool canSkip = !isMax && Data_Zoomtile::RebirthPoorCount().Value() < kFreeSkips;
  if (_btnSkipRebirthReward) _btnSkipRebirthReward->Owner().SetActive(canSkip);
  if (_btnRebirth) {  // without the button beside it, it is in the middle
    _btnRebirth->SetInteractable(!isMax && level >= needed);
    _btnRebirth->GetRect()->SetAnchoredPosition({canSkip ? _rebirthPlace.x : 0, _rebirthPlace.y});
  }
}

// Static, so that it also works after an ad has outlasted the popup. The message is built after
// the counter has been raised and so names the new multiplier, not the one before.
void ZTL_Rebirth_Popup::Grant() {
  Parlex::DataValue<int>&rebirths = Data_Zoomtile::RebirthLevel(),
  &counted = Data_Zoomtile::RebirthPoorCount();
  rebirths.SetValue(rebirths.Value() + 1);
  counted.SetValue(counted.Value() + 1);
  Data_Zoomtile::Save();
  UINotificationText::Push(GameConstants::MsgRebirthSuccess(
      Factory_Zoomtile::GetRebirthMultiplierAtLevel(rebirths.Value())));
}

void ZTL_Rebirth_Popup::OnRebirth() {
  // Checked here again, so that the rule doesn't depend on the button's state at the last redraw.
  if (IsMaxRebirth() || Data_Zoomtile::Level().Value() < LevelToBeAllowedRebirth()) return;
  // The level goes first: whoever hears the change of points and looks up the cost then finds that
  // of level 1.
  Data_Zoomtile::Level().SetValue(1);
  Data_Zoomtile::LevelPoint().SetValue(0);
  Grant();
  UpdateUI();
}

// Level and points stay as they are; only the counters go up.
void ZTL_Rebirth_Popup::OnSkip() {
  if (Data_Zoomtile::RebirthPoorCount().Value() >= kFreeSkips) return;
  AdsHelper::ShowRewarded(
      [popup = Ref(this)](bool isEarned) {
        // The reply comes after the ad, when the count may have changed, so the maximum is tested
        // now and not only before the ad.
        if (!isEarned)
          UINotificationText::Push(GameConstants::MsgWatchAdsFail());
        else if (!IsMaxRebirth())
          Grant();
        // The popup may be gone by now; the rebirth has been granted regardless.
        if (popup) popup->UpdateUI();
      },
      AdsPlacement::Zoomtile_Rebirth_Skip_Reward);
}

}  // namespace Game
