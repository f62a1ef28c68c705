/*
 * Runs the questions asked after a fall or a death, from opening to the carrying out of the
 * answer. A button stores its answer and starts the closing; when the popup has closed, OnCloseEnd
 * runs that answer, or OnUnanswered if there is none. RevivePopup adds the ways back into play,
 * and TimedRevivePopup closes without an answer when its time is up. Controls go off in OnStart,
 * so an ending that lets play go on has to turn them on again, as ReturnToCheckpoint and GiveUp do
 * at their end.
 */
#include "game/character/result/result_popup.h"

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/text/locales.h"
#include "game/character/character.h"
#include "game/character/character_events.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/character/result/result_revive_localize.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/ads/minigame_helper.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

using Parlex::UINotificationText;

// ---- Opening and closing

void ResultPopup::Open() {
  if (Ref<Parlex::Popup> popup = GetInParents<Parlex::Popup>(true)) {
    popup->OnCloseStart.Add(this, [this] { _isClosing = true; });
    popup->OnCloseEnd.Add(this, &ResultPopup::OnCloseEnd);
  }
  Localize();
  Locales::SelectedChanged().Add(this, [this] { Localize(); });
}

// A popup that ends with its scene carries out no answer.
void ResultPopup::OnCloseEnd() {
  // Only OnCloseStart sets the flag, so an end that no closing came before stops here. Clearing it
  // at once keeps a second end from running the answer again.
  if (!std::exchange(_isClosing, false)) return;
  if (_answer)
    _answer();
  else
    OnUnanswered();
}

void ResultPopup::Close() {
  if (Ref<Parlex::Popup> popup = GetInParents<Parlex::Popup>(true)) popup->Close();
}

void ResultPopup::CloseWith(std::function<void()> answer) {
  // The first answer stays: a second press before the popup has closed cannot replace it.
  if (!_answer) _answer = std::move(answer);
  Close();
}

bool ResultPopup::IsInFront() const {
  Ref<Parlex::Popup> top = Parlex::PopupManager::Top();
  return !_isAdAsked && top && top == GetInParents<Parlex::Popup>(true);
}

void ResultPopup::CloseForAd(AdsPlacement placement, std::function<void()> answer) {
  // Refuses a second ad while one is asked for. The flag also makes IsInFront false, which holds
  // the countdown of a timed popup until the ad reports back.
  if (std::exchange(_isAdAsked, true)) return;
  auto onReward = [popup = Ref(this), answer = std::move(answer)](bool isEarned) {
    // The popup may be gone by the time the ad reports, and then nothing is left to answer.
    if (!popup) return;
    popup->_isAdAsked = false;
    if (isEarned) return popup->CloseWith(answer);
    UINotificationText::Push(GameConstants::MsgWatchAdsFail());
  };
  AdsHelper::ShowRewarded(onReward, placement);
}

void ResultPopup::Localize() { Result_Revive_Localize::ApplyCommon(Owner()); }

// ---- Revive or give up

void RevivePopup::Describe(Fields& fields) {
  fields("_btnRevive", _btnRevive);
  fields("_btnGiveUp", _btnGiveUp);
  fields("_btnClose", _btnClose);
}

void RevivePopup::OnCreate() {
  if (_btnRevive) _btnRevive->clicked.Add(this, &RevivePopup::ReviveForAd);
  // Giving up stores no answer. The popup just closes, and OnUnanswered decides what follows,
  // which lets a derived popup end differently with the same buttons.
  for (const Ref<::Button>& button : {_btnGiveUp, _btnClose})
    if (button) button->clicked.Add(this, [this] { Close(); });
  Open();
}

void RevivePopup::OnStart() { EnableControls(false); }

void RevivePopup::SetDescription(const std::string& text, std::string message) {
  // Without a question text the message stays as it was, too.
  if (!_txtQuestion) return;
  _txtQuestion->SetContent(text);
  _msgRevived = std::move(message);
}

void RevivePopup::Question(const std::string& key, std::vector<TextArgument> arguments) {
  Result_Revive_Localize::ApplyText(_txtQuestion, key, std::move(arguments));
}

void RevivePopup::ReviveForAd() {
  CloseForAd(AdsPlacement::Result_Revive_Checkpoint_Reward, [this] {
    UINotificationText::Push(_msgRevived.empty() ? GameConstants::MsgReviveCheckpoint()
                                                 : _msgRevived);
    ReturnToCheckpoint();
  });
}

void RevivePopup::EnableControls(bool on) {
  if (Ref<Player> player = GameStatic::Player())
    Parlex::StaticBus<Event_Character_Control_Enable>::Post(
        {.character = player->Character(), .enable = on});
}

static void MoveToCheckpoint(const Ref<Character>& character) {
  Parlex::StaticBus<Event_Character_Revive_Checkpoint>::Post({.character = character});
}

void RevivePopup::ReturnToCheckpoint() {
  Ref<Player> player = GameStatic::Player();
  if (!player || !player->Character()) return;
  player->Character()->ForceUpdateLastEnterFloor();
  // A living player only needs to be moved. Any other state, such as Ragdoll, goes through Revive.
  // The stored checkpoint is left alone in both cases, unlike in GiveUp.
  if (player->Character()->State() == Character_State::Alive)
    MoveToCheckpoint(player->Character());
  else
    player->Revive();
  EnableControls(true);
}

void RevivePopup::GiveUp() {
  Ref<Player> player = GameStatic::Player();
  if (!player || !player->Character()) return;
  Ref<Character> character = player->Character();
  Minigame_Type minigame = Minigame_Static::Type().Value();
  // A living player falls back to the checkpoint nearest to where it is: with 7 stored and number
  // 3 nearest, 3 is stored. If none is found, the stored value stays. In Zoomtile, and for a dead
  // player in any minigame, it becomes 0. The value is written before the move or revival, so that
  // the player returns to the new place.
  if (!character->IsDead()) {
    if (minigame == Minigame_Type::Zoomtile) {
      Data_Checkpoint::Get().SetValue(0);
    } else {
      character->ForceUpdateLastEnterFloor();
      if (Ref<ICheckpoint> nearest =
              Checkpoint_Static::GetCheckpointNearest(character->GetTransform().Position()))
        Data_Checkpoint::Get().SetValue(nearest->Index());
    }
    MoveToCheckpoint(character);
  } else {
    Data_Checkpoint::Get().SetValue(0);
    player->Revive();
  }
  EnableControls(true);
  AdsHelper::ShowInterstitial(Minigame_Helper::ToReviveCancel(minigame));
}

// ---- The time limit

void TimedRevivePopup::Describe(Fields& fields) {
  RevivePopup::Describe(fields);
  fields("_txtCountdown", _txtCountdown);
  fields("_imgCountdown", _imgCountdown);
  fields("_delay", _delay);
  fields("_duration", _duration);
}

void TimedRevivePopup::OnStart() {
  RevivePopup::OnStart();
  const auto seconds = static_cast<float>(_duration);
  // The share runs from 1 down to 0. With a duration of 10, a share of 0.34 fills about a third of
  // the image and shows 3, since 3.4 is rounded to the nearest second.
  auto show = [this, seconds](float share) {
    if (_imgCountdown) _imgCountdown->SetFillAmount(share);
    if (_txtCountdown) _txtCountdown->SetContent(std::to_string(std::lround(share * seconds)));
  };
  // Shows the full time at once, as the tween waits for _delay first.
  show(1);
  _countdown = Tween::Value(this, 1.0f, 0.0f, seconds, show)
                   .SetEase(Ease::Linear)
                   .SetDelay(_delay)
                   .OnComplete([this] { Close(); });
}

void TimedRevivePopup::OnUpdate() {
  // Asked on each update, so the countdown goes on by itself after an ad without a reward or when
  // the popup above has closed.
  if (IsInFront())
    _countdown.Play();
  else
    _countdown.Pause();
}

}  // namespace Game
