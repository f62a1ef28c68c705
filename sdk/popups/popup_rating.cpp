/*
 * Asks the player for a rating, at most once per interval and no more after a full one. ShowRate
 * checks the stored limits and opens the single kept instance; a click lights the stars, may open
 * the game's page and starts a delayed hide, and the end of the hiding allows the next showing.
 */
#include "sdk/popups/popup_rating.h"

#include "engine/core/preferences.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/sprite.h"
#include "engine/scene/application.h"
#include "engine/scene/device_info.h"
#include "sdk/services/app_utils.h"

namespace Welkor {

REGISTER_TYPE(PopupRating, "Welkor.PopupRating", Component);

static constexpr char kHasRated[] = "hasRated5Star";

static RunStatic<Ref<PopupRating>> s_rating;
static RunStatic<bool> s_isShowRating;

void PopupRating::Describe(Fields& fields) {
  PopupBase::Describe(fields);
  fields("listBtnStar", _listBtnStar);
  fields("listImgStar", _listImgStar);
  fields("starOn", _starOn);
  fields("starOff", _starOff);
  fields("hideDelayAfterClick", _hideDelayAfterClick);
  fields("minShowIntervalSeconds", _minShowIntervalSeconds);
  fields("urlGameBase", _urlGameBase);
}

void PopupRating::OnCreate() {
  PopupBase::OnCreate();
  if (*s_rating) return Destroy(Ref<SceneObject>(&Owner()));
  *s_rating = this;
  Owner().SurviveSceneChanges();
  // The index is captured by value and passed on plus one, so the first button means one star.
  // Empty slots are skipped.
  for (size_t i = 0; i < _listBtnStar.size(); ++i)
    if (_listBtnStar[i]) _listBtnStar[i]->clicked.Add(this, [this, i] { OnStarClick(i + 1); });
  LightStars(0);
}

void PopupRating::ShowRate() {
  Ref<PopupRating> popup = *s_rating;
  if (!popup || *s_isShowRating || Preferences::GetInt(kHasRated) != 0) return;
  int now = static_cast<int>(AppUtils::CurrentTimeSeconds());
  int last = Preferences::GetInt(PrefLastShowKey);
  // Zero means never shown. With an interval of 100 and a last showing at 1000, it stays away at
  // 1099 and appears at 1100.
  if (last > 0 && now - last < popup->_minShowIntervalSeconds) return;
  *s_isShowRating = true;
  // The interval counts from the showing, whether or not the player answers.
  Preferences::SetInt(PrefLastShowKey, now);
  Preferences::Flush();
  popup->Show();
}

void PopupRating::OnHidden() { *s_isShowRating = false; }

void PopupRating::LightStars(size_t count) {
  // With a count of 3, images 0 to 2 are on and the rest off.
  for (size_t i = 0; i < _listImgStar.size(); ++i)
    if (_listImgStar[i]) _listImgStar[i]->SetSprite(i < count ? _starOn : _starOff);
}

void PopupRating::OnStarClick(size_t star) {
  if (_listImgStar.empty()) return;
  // There may be more buttons than images; the last image then stands for the full rating.
  star = std::min(star, _listImgStar.size());
  LightStars(star);
  // Fewer stars, or a missing address, leave no mark, so the player can be asked again later.
  if (star == _listImgStar.size() && !_urlGameBase.empty()) {
    Preferences::SetInt(kHasRated, 1);
    Application::OpenAddress(_urlGameBase + DeviceInfo::Facts().identifier);
  }
  // Another click restarts the delay, which gives time to change the rating.
  _hideRoutine.Cancel();
  HideLater(_hideRoutine);
}

Task<> PopupRating::HideLater(CancelToken token) {
  co_await WaitSeconds(_hideDelayAfterClick, TaskClock::Real, token);
  Hide();
}

}  // namespace Welkor
