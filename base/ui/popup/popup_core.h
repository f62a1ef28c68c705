#pragma once

#include "base/ui/popup/back_key.h"
#include "engine/core/authored_event.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"

// How popups open, close and stack, for both libraries that have them.
namespace Parlex {

// What a popup's animations can use of it.
class PopupBody {
 public:
  virtual ~PopupBody() = default;
  virtual Component& Self() = 0;
  virtual Ref<::CanvasGroup> CanvasGroup() = 0;
  virtual void Close() = 0;
};

// One movement of a popup's opening. Closing plays it backwards.
class PopupAnimation : public Object {
 public:
  virtual Tween GetTween(PopupBody&, float /*duration*/) { return {}; }
  virtual void OnPopupOpened(PopupBody&) {}  // taps count from now on
  virtual void OnPopupGone() {}

  const Vec2& DurationRange() const { return _durationRange; }
  void Describe(Fields& fields) override { fields("_durationRange", _durationRange); }

 private:
  Vec2 _durationRange{0, 1};  // shares of the opening
};

struct PopupRules {
  static constexpr float kDuration = 0.1f;       // of opening and closing, unless a file says so
  static constexpr float kShortestPause = 0;     // of an opening without animations
  static constexpr bool kStartsAtZero = false;   // an animation without a start of its own begins
                                                 // with the opening, else with the one before it
  static constexpr bool kRemembersClose = true;  // a close while it opens, else it is ignored
  static constexpr bool kKeepsSpeed = false;     // the next opening runs as fast as the last close
};

// A popup that opens whenever its object is enabled; Close plays that backwards and removes it.
template <class Base, class Rules>
class BasicPopup : public Base, public PopupBody {
 public:
  AuthoredEvent<> OnOpenStart, OnOpenEnd, OnCloseStart;
  AuthoredEvent<> OnCloseEnd;  // once for each opening, when it has left the stack

  void Close() override {
    if (!_isLocked) RequestClose();
  }
  // Closes a locked popup as well. With `immediately` it is gone when this returns.
  void CloseForced(bool immediately = false) {
    if (!immediately) return RequestClose();
    if (_stage == Stage::Gone) return;
    if (_stage != Stage::Closing) OnCloseStart.Raise();
    DestroyNow(Ref<SceneObject>(&this->Owner()));
  }
  // Whether it hears the back key, not whether the component runs. The key reaches no popup below a
  // deaf one. Each popup hears it when it opens and when it becomes the top one again.
  void SetEnabled(bool isEnabled) { _hearsBackKey = isEnabled; }

  float OpenDuration() const { return _openDuration; }
  float CloseDuration() const { return _closeDuration; }
  bool IgnoreTimeScale() const { return _ignoreTimeScale; }
  bool IsOpen() const { return _stage == Stage::Open; }
  const Sequence& GetSequence() const { return _sequence; }  // of its opening
  Component& Self() override { return *this; }
  Ref<::CanvasGroup> CanvasGroup() override {
    if (!_canvasGroup) _canvasGroup = this->template Get<::CanvasGroup>();
    return _canvasGroup;
  }
  bool IsLocked() const { return _isLocked; }  // it ignores Close and the back key
  void SetLocked(bool locked) { _isLocked = locked; }

  void Describe(Fields& fields) override {
    fields("_canvasGroup", _canvasGroup);
    fields("_openDuration", _openDuration);
    fields("_closeDuration", _closeDuration);
    fields("_animations", _animations);
    fields("_onOpenStart", OnOpenStart);
    fields("_onOpenEnd", OnOpenEnd);
    fields("_onCloseStart", OnCloseStart);
    fields("_onCloseEnd", OnCloseEnd);
  }
  void OnCreate() override { CanvasGroup(); }
  void OnEnable() override {
    _stage = Stage::Opening;
    _closeRequested = false;
    BackKey::Take(*this, [this] {
      if (_hearsBackKey) Close();
    });
    JoinStack();
    _hearsBackKey = true;
    OnOpenStart.Raise();
    if (_stage != Stage::Opening) return;
    BuildSequence();
    PlaySound(true);
  }
  void OnDisable() override {
    if (_stage == Stage::Gone) return;
    _stage = Stage::Gone;
    _sequence.Kill();
    BackKey::Leave(*this);
    LeaveStack();
    for (const Owned<PopupAnimation>& animation : _animations)
      if (animation) animation->OnPopupGone();
    OnCloseEnd.Raise();
  }

 protected:
  virtual void JoinStack() = 0;
  virtual void LeaveStack() = 0;
  virtual void PlaySound(bool /*isOpening*/) {}

  bool _ignoreTimeScale = false;
  bool _isLocked = false;
  bool _deactiveOnClosed = false;  // else it is destroyed

 private:
  enum class Stage { Gone, Opening, Open, Closing };

  void BuildSequence() {
    _sequence = Sequence::Make(this);
    _sequence.SetAutoKill(false);
    _sequence.SetUnscaled(_ignoreTimeScale);
    if (Rules::kKeepsSpeed) _sequence.SetTimeScale(_speed);
    if (_animations.empty())
      _sequence.AppendInterval(std::max(_openDuration, Rules::kShortestPause));
    for (const Owned<PopupAnimation>& animation : _animations) {
      if (!animation) continue;
      const Vec2& range = animation->DurationRange();
      Tween tween =
          animation->GetTween(*this, std::max(_openDuration * (range.y - range.x), 0.01f));
      if (!tween.IsAlive()) continue;
      float start = _openDuration * range.x;
      if (start > 0 || Rules::kStartsAtZero)
        _sequence.Insert(start, tween);
      else
        _sequence.Join(tween);
    }
    _sequence.OnComplete([this] { OnOpened(); });
    _sequence.OnRewind([this] {
      if (_deactiveOnClosed)
        this->Owner().SetActive(false);
      else
        Destroy(Ref<SceneObject>(&this->Owner()));
    });
  }

  void OnOpened() {
    if (_stage != Stage::Opening) return;
    _stage = Stage::Open;
    OnOpenEnd.Raise();
    if (_stage != Stage::Open) return;
    if (_closeRequested) return BeginClosing();
    SetInteractable(true);
    for (const Owned<PopupAnimation>& animation : _animations)
      if (animation) animation->OnPopupOpened(*this);
  }

  void RequestClose() {
    if (_stage == Stage::Open) return BeginClosing();
    if (_stage != Stage::Opening || !Rules::kRemembersClose) return;
    _closeRequested = true;
    SetInteractable(false);
  }

  void BeginClosing() {
    _stage = Stage::Closing;
    SetInteractable(false);
    OnCloseStart.Raise();
    if (_stage != Stage::Closing) return;
    PlaySound(false);
    if (_openDuration > 0 && _closeDuration > 0) _speed = _openDuration / _closeDuration;
    _sequence.SetTimeScale(_speed);
    _sequence.PlayBackwards();
  }

  void SetInteractable(bool interactable) {
    if (Ref<::CanvasGroup> group = CanvasGroup()) group->SetInteractable(interactable);
  }

  Ref<::CanvasGroup> _canvasGroup;
  float _openDuration = Rules::kDuration, _closeDuration = Rules::kDuration;  // seconds
  std::vector<Owned<PopupAnimation>> _animations;

  Stage _stage = Stage::Gone;
  bool _closeRequested = false;
  bool _hearsBackKey = true;
  float _speed = 1;
  Sequence _sequence;
};

// One library's open popups, the top one last.
template <class Popup>
class PopupStack {
 public:
  Event<const Ref<Popup>&> opened, closed;  // closed: the top one only

  int Count() const { return static_cast<int>(_popups.size()); }
  Ref<Popup> Top() const { return _popups.empty() ? Ref<Popup>() : _popups.back(); }

  void Push(const Ref<Popup>& popup) {
    _popups.push_back(popup);
    opened.Raise(popup);
  }
  void Pop(const Ref<Popup>& popup) {
    bool isTop = Top() == popup;
    std::erase(_popups, popup);
    if (!isTop) return;
    if (Top()) Top()->SetEnabled(true);
    closed.Raise(popup);
  }

 private:
  std::vector<Ref<Popup>> _popups;
};

}  // namespace Parlex
