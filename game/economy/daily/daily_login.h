#pragma once

#include "base/core/audio/audio_manager.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/economy/daily/daily_login_asset.h"
#include "game/economy/inviting_button.h"

namespace Game {

class Daily_Login;

// One day of the calendar. Today's gift shakes and blinks until it is fetched; one that was missed
// pulses.
class Daily_Login_Item : public Component {
 public:
  // Whether the reward's name stands in the description, and no number in the number's place.
  static bool UsesDescription(Daily_Login_Reward_Type type);

  void Initialize(const Ref<Daily_Login>& owner, const Shared<Daily_Login_Asset>& day,
                  int dayIndex);
  void Refresh();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDisable() override { StopAnimations(); }

 private:
  void Press();
  void ShowLook(Daily_Login_Claim_State state, bool isCurrent);
  void ShowTexts(Daily_Login_Claim_State state, bool isCurrent);
  std::string Description() const;
  void Animate(Daily_Login_Claim_State state);
  void Shake();
  void Blink();
  void StopAnimations();

  Ref<Image> _frame, _thumbnail;
  Ref<SceneObject> _today;  // the glow around today's gift
  Ref<::Text> _txtDay, _txtRewardValue, _txtDesc;
  Ref<::Button> _btnClaim;
  Ref<SceneObject> _claimedRoot, _missedRoot;
  Ref<Transform> _missedRewardTarget;  // pulses

  Ref<Daily_Login> _owner;
  Shared<Daily_Login_Asset> _config;
  int _dayIndex = 0;
  Sequence _todayShakeSequence, _outlineSequence;
  Tween _missedScaleTween;
  Ref<Image> _todayImage;
  Vec3 _baseScale{0, 0, 0}, _missedRewardBaseScale{1, 1, 1};
  Quat _baseRotation{1, 0, 0, 0};
};

// The popup with all days in a row. It opens with today's in the middle, unless asked for another.
class Daily_Login : public Component {
 public:
  static Event<>& StateChanged();  // a gift was fetched

  void Refresh();
  void ShowDay(int dayIndex);  // brings it into the middle
  // Today's gift is free, a missed one costs an ad.
  void TryClaim(int dayIndex, const Shared<Daily_Login_Asset>& day);
  bool CompleteClaim(int dayIndex, const Shared<Daily_Login_Asset>& day);
  bool IsClaiming() const { return _isClaiming; }  // an ad runs
  bool IsFocusAnimating() const { return _isFocusAnimating; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override { ShowToday(); }
  void OnDisable() override { StopGlide(); }

 private:
  struct ScrollSettings {
    bool horizontal, vertical, inertia;
  };

  void BuildDays();
  void ShowToday();
  void OnAdEnded(bool isRewarded, int dayIndex, const Shared<Daily_Login_Asset>& day);
  Task<> Focus(int dayIndex, CancelToken token);
  void GlideTo(float position);
  void EndGlide();
  void StopGlide();

  Ref<ScrollView> _scrollRect;
  Ref<Daily_Login_Item> _itemPrefab;  // a day to copy
  float _focusDuration = 0.5f;
  Shared<Parlex::Audio::AudioConfig> _sfxClaim;

  std::vector<Ref<Daily_Login_Item>> _items;  // an entry is none where the calendar lacks the day
  bool _isClaiming = false, _isFocusAnimating = false;
  Tween _focusTween;
  CancelToken _cancelToken;
  ScrollSettings _previous{};  // restored after the glide
};

// On the button that leads to the calendar.
class UI_Daily_Login_Button : public InvitingButton {
 public:
  void OnEnable() override;
  void OnDisable() override;

 protected:
  void Refresh() override;
};

}  // namespace Game
