/*
 * Runs the login calendar: a popup makes a cell for each configured day, scrolls one into the
 * middle and lets its gift be fetched. A press goes from the cell to the popup, which fetches
 * today's gift at once and a missed one after an ad. The day's saved flag is set once the gift was
 * given; then the cells are redrawn, and a shared event has the menu button update its dot. Cells
 * read the popup's two busy flags when they refresh, so a change of either flag must be followed
 * by a refresh.
 */
#include "game/economy/daily/daily_login.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "game/economy/daily/factory_daily_login.h"
#include "game/economy/daily/new_day.h"
#include "game/economy/shop/shop_scroll_focus.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/save/data_daily_login.h"
#include "game/speed_course/course_assets.h"

namespace Game {

using Parlex::UINotificationText;
using enum Daily_Login_Claim_State;

REGISTER_TYPE(Daily_Login, "Game.Daily_Login", Component);
REGISTER_TYPE(Daily_Login_Item, "Game.Daily_Login_Item", Component);
REGISTER_TYPE(UI_Daily_Login_Button, "Game.UI_Daily_Login_Button", Component);

// Static, so the menu button can listen while no popup exists and an ad that outlives the popup
// can still raise it.
static RunStatic<Event<>> s_stateChanged;
Event<>& Daily_Login::StateChanged() { return *s_stateChanged; }

// ---- The popup

void Daily_Login::Describe(Fields& fields) {
  fields("_scrollRect", _scrollRect);
  fields("_itemPrefab", _itemPrefab);
  fields("_focusDuration", _focusDuration);
  fields("_sfxClaim", _sfxClaim);
}

void Daily_Login::OnCreate() {
  if (!_scrollRect) _scrollRect = GetInChildren<ScrollView>(true);
  BuildDays();
  New_Day::Begun().Add(this, &Daily_Login::ShowToday);
}

// Fills the cells already under the content first and clones more as needed. An index in _items is
// a day index, so a day without a config keeps its place as an empty entry. The list is appended
// to and not cleared, so this must run only once.
void Daily_Login::BuildDays() {
  if (!_scrollRect || !_scrollRect->Content() || !_itemPrefab) return;
  SceneObject& content = _scrollRect->Content()->Owner();
  std::vector<Ref<Daily_Login_Item>> cells = content.GetAllInChildren<Daily_Login_Item>(true);
  const std::vector<Shared<Daily_Login_Asset>>& days = Factory_DailyLogin::Configs();
  for (size_t i = 0; i < days.size(); ++i) {
    if (i == cells.size()) cells.push_back(Clone(_itemPrefab, {.parent = &content.GetTransform()}));
    cells[i]->Owner().SetActive(static_cast<bool>(days[i]));
    if (days[i]) cells[i]->Initialize(this, days[i], static_cast<int>(i));
    _items.push_back(days[i] ? cells[i] : nullptr);
  }
  for (size_t i = days.size(); i < cells.size(); ++i) cells[i]->Owner().SetActive(false);
}

void Daily_Login::Refresh() {
  for (const Ref<Daily_Login_Item>& item : _items)
    if (item) item->Refresh();
}

void Daily_Login::ShowToday() { ShowDay(Factory_DailyLogin::CurrentDayIndex()); }

// Stopping comes first: it cancels a Focus that still waits and gives back the scroll settings, so
// of two requests in a row the later one decides where the list ends.
void Daily_Login::ShowDay(int dayIndex) {
  StopGlide();
  Refresh();
  Focus(dayIndex, _cancelToken);
}

// ---- Fetching a gift

static bool Fetch(int dayIndex, const Shared<Daily_Login_Asset>& day) {
  // Saved days count from 1, indices from 0: index 4 is stored as day 5.
  Parlex::DataValue<bool>& isClaimed = Data_DailyLogin::Get(dayIndex + 1);
  // A fetched day stops before TryReceive, so nothing is given twice. A gift that could not be
  // given leaves the flag unset, so the day stays open.
  if (isClaimed.Value() || !Daily_Login_Reward_Receiver::TryReceive(day)) return false;
  isClaimed.SetValue(true);
  Data_DailyLogin::Save();
  return true;
}

void Daily_Login::TryClaim(int dayIndex, const Shared<Daily_Login_Asset>& day) {
  if (_isClaiming || _isFocusAnimating || !day) return;
  Daily_Login_Claim_State state = Factory_DailyLogin::GetClaimState(dayIndex);
  // The local state keeps its old value, so today's gift leaves at the next line and never reaches
  // the ad.
  if (state == Today) CompleteClaim(dayIndex, day);
  if (state != Missed) return;
  // Set before the ad is asked for, as OnAdEnded clears it. The refresh then disables the claim
  // buttons.
  _isClaiming = true;
  Refresh();
  // The popup may be gone when the ad ends. The callback therefore tests its reference, and
  // without a popup it gives the gift and raises the event itself, leaving out sound and messages.
  auto onReward = [popup = Ref(this), dayIndex, day](bool isRewarded) {
    if (popup) return popup->OnAdEnded(isRewarded, dayIndex, day);
    if (isRewarded && Fetch(dayIndex, day)) StateChanged().Raise();
  };
  AdsHelper::ShowRewarded(onReward, AdsPlacement::DailyLogin_MissedDay_Rewarded);
}

// Asks for the state again, since the date may have changed or the gift been fetched while the ad
// ran. Each path ends in a refresh, which enables the buttons again; after a reward CompleteClaim
// does it.
void Daily_Login::OnAdEnded(bool isRewarded, int dayIndex, const Shared<Daily_Login_Asset>& day) {
  _isClaiming = false;
  Daily_Login_Claim_State state = Factory_DailyLogin::GetClaimState(dayIndex);
  if (!isRewarded) UINotificationText::Push(GameConstants::MsgWatchAdsFail());
  if (!isRewarded || (state != Today && state != Missed))
    Refresh();
  else if (CompleteClaim(dayIndex, day))
    UINotificationText::Push(Factory_Localize::Get(LocalizeKey::DailyLoginRecoverySuccess));
}

// Refreshes even if nothing was given, because OnAdEnded relies on it. Sound and event follow only
// a gift that arrived.
bool Daily_Login::CompleteClaim(int dayIndex, const Shared<Daily_Login_Asset>& day) {
  bool isReceived = Fetch(dayIndex, day);
  Refresh();
  if (!isReceived) return false;
  Parlex::Audio::AudioManager::Play(_sfxClaim);
  StateChanged().Raise();
  return true;
}

// ---- Bringing a gift into the middle

Task<> Daily_Login::Focus(int dayIndex, CancelToken token) {
  // Gives a popup that was opened just now a frame before its cells are measured.
  co_await WaitNextFrame(token);
  co_await WaitFrameEnd(token);
  // A negative index becomes a huge number here, so the one bounds check below rejects it too.
  auto day = static_cast<size_t>(dayIndex);
  if (day < _items.size() && _items[day])
    GlideTo(Shop_Scroll_Focus::PositionFor(*_scrollRect, *_items[day]->GetRect()).x);
}

void Daily_Login::GlideTo(float position) {
  if (std::abs(position - _scrollRect->HorizontalPosition()) <= 0.001f)
    return _scrollRect->SetHorizontalPosition(position);
  _focusTween.Kill();
  // Saved before the switches below. No glide may be running here, or the switched-off values
  // would be kept as the ones to restore; ShowDay ensures this through StopGlide.
  _previous = {_scrollRect->IsHorizontal(), _scrollRect->IsVertical(), _scrollRect->HasInertia()};
  _scrollRect->SetHorizontal(false);
  _scrollRect->SetInertia(false);
  _isFocusAnimating = true;
  Refresh();
  _focusTween = Tween::Property(_scrollRect, &ScrollView::HorizontalPosition,
                                &ScrollView::SetHorizontalPosition, position, _focusDuration)
                    .SetEase(Ease::OutQuad)
                    .SetOwner(*this)
                    .OnComplete([this] { EndGlide(); });
}

void Daily_Login::EndGlide() {
  _isFocusAnimating = false;
  _scrollRect->SetHorizontal(_previous.horizontal);
  _scrollRect->SetVertical(_previous.vertical);
  _scrollRect->SetInertia(_previous.inertia);
  Refresh();
}

// Ends either stage of a focus: the token stops the wait, Kill the tween. Settings are given back
// only if a glide had begun, since _previous starts as all false and would lock the list.
void Daily_Login::StopGlide() {
  _cancelToken.Cancel();
  _focusTween.Kill();
  if (_isFocusAnimating) EndGlide();
}

// ---- A day

static constexpr float NORMAL_SCALE = 0.85f;
static constexpr float TODAY_SHAKE_ANGLE = 1, TODAY_SHAKE_DURATION = 0.65f, TODAY_SHAKE_REST = 1.1f;
static constexpr float TODAY_SHAKE_SCALE_MULTIPLIER = 1.02f;
static constexpr float MISSED_SCALE_MULTIPLIER = 1.04f, MISSED_SCALE_DURATION = 0.7f;
static constexpr float OUTLINE_FADE_DURATION = 0.65f;

void Daily_Login_Item::Describe(Fields& fields) {
  fields("_frame", _frame);
  fields("_today", _today);
  fields("_thumbnail", _thumbnail);
  fields("_txtDay", _txtDay);
  fields("_txtRewardValue", _txtRewardValue);
  fields("_txtDesc", _txtDesc);
  fields("_btnClaim", _btnClaim);
  fields("_claimedRoot", _claimedRoot);
  fields("_missedRoot", _missedRoot);
  fields("_missedRewardTarget", _missedRewardTarget);
}

void Daily_Login_Item::OnCreate() {
  _baseRotation = GetTransform().LocalRotation();
  if (_missedRewardTarget) _missedRewardBaseScale = _missedRewardTarget->LocalScale();
  _todayImage = _today->Get<Image>();
  if (!_btnClaim) _btnClaim = GetInChildren<::Button>(true);
  _btnClaim->clicked.Add(this, &Daily_Login_Item::Press);
}

bool Daily_Login_Item::UsesDescription(Daily_Login_Reward_Type type) {
  return type == Daily_Login_Reward_Type::Trail || type == Daily_Login_Reward_Type::Skin ||
         type == Daily_Login_Reward_Type::Keycap;
}

// Owner and config are set before Refresh, which does nothing without a config and reads the
// owner's busy flags.
void Daily_Login_Item::Initialize(const Ref<Daily_Login>& owner,
                                  const Shared<Daily_Login_Asset>& day, int dayIndex) {
  _owner = owner;
  _config = day;
  _dayIndex = dayIndex;
  _thumbnail->SetSprite(day->Thumbnail());
  bool hasValue = !UsesDescription(day->RewardType());
  _txtRewardValue->SetContent(hasValue ? day->RewardDisplayValue() : "");
  _txtRewardValue->Owner().SetActive(hasValue);
  Refresh();
}

void Daily_Login_Item::Refresh() {
  if (!_config) return;
  // Take 14 days and the last gift, index 13, one day after its own: CurrentDayIndex is 13 and
  // DaysPassed 14. Unfetched, its state is Today and it counts as current. Once fetched it no
  // longer does, and its title is its day number.
  Daily_Login_Claim_State state = Factory_DailyLogin::GetClaimState(_dayIndex);
  // The last gift can also be fetched on later days. It then looks like a past one.
  bool isCurrent = _dayIndex == Factory_DailyLogin::CurrentDayIndex() &&
                   (state == Today || _dayIndex == Factory_DailyLogin::DaysPassed());
  // Must come before Animate, which starts from the _baseScale set here.
  ShowLook(state, isCurrent);
  ShowTexts(state, isCurrent);
  // A button on the day itself stays, or a fetched gift would vanish with it.
  if (&_btnClaim->Owner() != &Owner()) _btnClaim->Owner().SetActive(state != Claimed);
  _btnClaim->SetInteractable(!_owner->IsClaiming() && !_owner->IsFocusAnimating());
  Animate(state);
}

// A normal day rests at 0.85 and at 1 when it is current; premium and special days rest at 1. The
// day's own frame wins over that of its type, but today's frame replaces both on a normal day.
void Daily_Login_Item::ShowLook(Daily_Login_Claim_State state, bool isCurrent) {
  bool isNormal = _config->DayType() == Daily_Login_Day_Type::Normal;
  _baseScale = Vec3(isCurrent || !isNormal ? 1 : NORMAL_SCALE);
  Shared<Sprite> frame = _config->Frame();
  if (!frame) frame = Factory_DailyLogin::GetFrame(_config->DayType());
  if (isCurrent && isNormal && Factory_DailyLogin::TodayFrame())
    frame = Factory_DailyLogin::TodayFrame();
  _frame->SetSprite(frame);
  _claimedRoot->SetActive(state == Claimed);
  _missedRoot->SetActive(state == Missed);
  _today->SetActive(state == Today);
}

void Daily_Login_Item::ShowTexts(Daily_Login_Claim_State state, bool isCurrent) {
  const char* title = !isCurrent         ? "DAILY_LOGIN_DAY"
                      : state == Claimed ? "DAILY_LOGIN_TODAY"
                                         : "DAILY_LOGIN_CLAIM";
  _txtDay->SetContent(Factory_Localize::Get(title, {_dayIndex + 1}));
  std::string description = Description();
  _txtDesc->Owner().SetActive(!description.empty());
  _txtDesc->SetContent(std::move(description));
}

// Takes the first that applies: the localized key, the written text, nothing for rewards shown by
// their value, and last the reward's name. A trail that is set shows its speed instead of its
// name.
std::string Daily_Login_Item::Description() const {
  if (!_config->RewardDescriptionKey().empty())
    return Factory_Localize::Get(_config->RewardDescriptionKey());
  if (!_config->RewardDescription().empty()) return _config->RewardDescription();
  if (!UsesDescription(_config->RewardType())) return {};
  if (_config->RewardType() != Daily_Login_Reward_Type::Trail || !_config->Trail())
    return _config->RewardDisplayValue();
  float multiplier = _config->Trail()->Multiplier();
  const char* key = "DAILY_LOGIN_TRAIL_SPEED";
  std::string speed = Factory_Localize::Get(key, {multiplier});
  // An answer equal to the key means that no text was found. The built-in form then steps in: 1.5
  // becomes "X1.5 SPEED".
  return speed == key ? Locales::Fill("X{0:0.#} SPEED", {multiplier}) : speed;
}

// A locked day only tells how long to wait. With today at index 4, a press on 5 says tomorrow and
// one on 7 says 3 days.
void Daily_Login_Item::Press() {
  if (Factory_DailyLogin::GetClaimState(_dayIndex) != Locked)
    return _owner->TryClaim(_dayIndex, _config);
  int days = _dayIndex - Factory_DailyLogin::CurrentDayIndex();
  UINotificationText::Push(
      days == 1 ? Factory_Localize::Get(LocalizeKey::DailyLoginComeBackTomorrow)
                : Factory_Localize::Get(LocalizeKey::DailyLoginComeBackInDays, {days}));
}

// Stops the old animations first, so repeated refreshes do not pile up endless tweens.
void Daily_Login_Item::Animate(Daily_Login_Claim_State state) {
  StopAnimations();
  if (state == Today) {
    Shake();
    Blink();
  } else if (state == Missed && _missedRewardTarget) {
    _missedScaleTween =
        Tween::Scale(_missedRewardTarget, _missedRewardBaseScale * MISSED_SCALE_MULTIPLIER,
                     MISSED_SCALE_DURATION)
            .SetEase(Ease::InOutSine)
            .SetLoops(-1, TweenLoop::Yoyo);
  }
}

// Growth takes two halves of 0.325 s, up and back, so it ends together with the 0.65 s shake. With
// the rest of 1.1 s a round lasts 1.75 s.
void Daily_Login_Item::Shake() {
  Tween growth = Tween::Scale(GetTransform(), _baseScale * TODAY_SHAKE_SCALE_MULTIPLIER,
                              TODAY_SHAKE_DURATION / 2)
                     .SetEase(Ease::OutQuad)
                     .SetLoops(2, TweenLoop::Yoyo);
  _todayShakeSequence =
      Sequence::Make(this)
          .Append(Tween::ShakeLocalRotation(GetTransform(), {0, 0, TODAY_SHAKE_ANGLE},
                                            TODAY_SHAKE_DURATION, 24))
          .Join(growth)
          .AppendInterval(TODAY_SHAKE_REST);
  _todayShakeSequence.SetLoops(-1);
}

void Daily_Login_Item::Blink() {
  if (!_todayImage) return;
  _outlineSequence =
      Sequence::Make(this)
          .Append(Tween::Fade(_todayImage, 0.2f, OUTLINE_FADE_DURATION).SetEase(Ease::InOutSine))
          .Append(Tween::Fade(_todayImage, 1, OUTLINE_FADE_DURATION).SetEase(Ease::InOutSine));
  _outlineSequence.SetLoops(-1);
}

// Kills before it resets, or a running tween could overwrite the resting pose. A _baseScale of 0
// means that no look was set yet; applying it would make the cell vanish.
void Daily_Login_Item::StopAnimations() {
  _todayShakeSequence.Kill();
  _outlineSequence.Kill();
  _missedScaleTween.Kill();
  GetTransform().SetLocalRotation(_baseRotation);
  if (_baseScale != Vec3(0)) GetTransform().SetLocalScale(_baseScale);
  if (_missedRewardTarget) _missedRewardTarget->SetLocalScale(_missedRewardBaseScale);
  if (_todayImage) _todayImage->SetAlpha(1);
}

// ---- The button

void UI_Daily_Login_Button::OnEnable() {
  // Listens only while enabled, so the refresh that follows catches up on gifts fetched in
  // between.
  Daily_Login::StateChanged().Add(this, &UI_Daily_Login_Button::Refresh);
  Refresh();
}

void UI_Daily_Login_Button::OnDisable() {
  InvitingButton::OnDisable();
  Daily_Login::StateChanged().Remove(this, &UI_Daily_Login_Button::Refresh);
}

void UI_Daily_Login_Button::Refresh() {
  // Only the current day counts; a missed gift that waits for an ad does not light the dot.
  bool isClaimable =
      Factory_DailyLogin::GetClaimState(Factory_DailyLogin::CurrentDayIndex()) == Today;
  ShowDot(isClaimable);
  if (isClaimable)
    PlayShake(RestDuration());
  else
    StopShake();
}

}  // namespace Game
