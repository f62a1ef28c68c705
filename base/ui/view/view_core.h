#pragma once

#include "engine/core/authored_event.h"
#include "engine/core/log.h"
#include "engine/core/task.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"

// How views open, close and stack, for both libraries that have them. A view's movements are
// authored on a time line of length 1; each transition plays it in its own time.
namespace Parlex {

// What a view's extras can use of it.
class ViewBody {
 public:
  virtual ~ViewBody() = default;
  virtual Component& Self() = 0;
  virtual void Close() = 0;
  virtual std::string BackdropName() { return "View/Background"; }
};

// A tween over a view's whole transition.
class ViewExtra : public Object {
 public:
  virtual Tween GetTween(ViewBody&, float /*duration*/) { return {}; }
  virtual void SetActive(bool /*active*/) {}  // off once the view has closed or hidden
  virtual void OnViewDestroyed() {}
};

// One movement of a part of the view.
class ViewTransition : public Object {
 public:
  virtual Tween GetTween(Component& /*part*/, float /*duration*/) { return {}; }
};

// A part of a view that moves when the view appears and disappears.
class ViewPart {
 public:
  virtual ~ViewPart() = default;
  void Apply(const Sequence& sequence, bool startsAtZero);

 protected:
  void DescribePart(Fields& fields);

 private:
  float _duration = 1, _insertTime = 0;  // in shares of the transition
  std::vector<Owned<ViewTransition>> _transitions;
};

struct ViewRules {
  static constexpr float kDuration = 0.1f;      // of opening and closing, unless a file says so
  static constexpr bool kStartsAtZero = false;  // a movement without a start of its own begins with
                                                // the transition, else with the one before it
};

// A screen-sized part of the interface on the view stack. Transitions run on unscaled time; a new
// one replaces the running one without calling its events.
template <class Base, class Rules>
class BasicView : public Base, public ViewBody {
 public:
  AuthoredEvent<> onOpenStart, onOpenEnd, onCloseStart, onCloseEnd;
  AuthoredEvent<> onShowStart, onShowEnd, onHideStart, onHideEnd;

  void Open() { ProcessOpen(false); }
  void Close() override {
    if (!_isClosing) ProcessClose(false);
  }
  void Block() {  // another view has opened on top
    _isBlocked = true;
    SetInteractable(false);
    if (_hideOnBlock) ProcessClose(true);
  }
  void Reveal() {  // and is gone again
    _isBlocked = false;
    SetInteractable(true);
    if (_hideOnBlock) ProcessOpen(true);
  }
  bool HidesOnBlock() const { return _hideOnBlock; }
  const Sequence& GetSequence() const { return _sequence; }
  Component& Self() override { return *this; }
  Ref<::CanvasGroup> CanvasGroup() {
    if (!_canvasGroup) _canvasGroup = this->template Get<::CanvasGroup>();
    return _canvasGroup;
  }

  Task<> ProcessOpen(bool isShow) {
    _cancelToken.Cancel();
    CancelToken token = _cancelToken;
    _isClosing = false;
    ConstructSequence();
    (isShow ? onShowStart : onOpenStart).Raise();
    this->Owner().SetActive(true);
    SetExtrasActive(true);
    SetInteractable(false);
    if (_openDuration > 0) {
      _sequence.SetTimeScale(1 / _openDuration);
      _sequence.Complete();
      _sequence.Restart();
      co_await WaitSeconds(static_cast<double>(_openDuration), TaskClock::Unscaled, token);
    }
    _sequence.Complete();
    (isShow ? onShowEnd : onOpenEnd).Raise();
    SetInteractable(!_isBlocked);
  }

  Task<> ProcessClose(bool isHiding) {
    _cancelToken.Cancel();
    CancelToken token = _cancelToken;
    if (!isHiding) _isClosing = true;
    ConstructSequence();
    (isHiding ? onHideStart : onCloseStart).Raise();
    SetInteractable(false);
    if (_closeDuration > 0) {
      _sequence.SetTimeScale(1 / _closeDuration);
      _sequence.Complete();
      _sequence.PlayBackwards();
      co_await WaitSeconds(static_cast<double>(_closeDuration), TaskClock::Unscaled, token);
    } else {
      _sequence.Rewind();
    }
    SetExtrasActive(false);
    (isHiding ? onHideEnd : onCloseEnd).Raise();
    if (!isHiding && !_isClosing) co_return;  // a handler has opened it again
    if (isHiding ? _destroyOnHide : _destroyOnClose)
      Destroy(Ref<SceneObject>(&this->Owner()));
    else if (isHiding || _setInactiveOnCloseIfNotDestroy)
      this->Owner().SetActive(false);
  }

  void Describe(Fields& fields) override {
    fields("_openDuration", _openDuration);
    fields("_closeDuration", _closeDuration);
    fields("_extras", _extras);
    fields("_hideOnBlock", _hideOnBlock);
    fields("_transitionEntities", _transitionEntities);
    fields("_onOpenStart", onOpenStart);
    fields("_onOpenEnd", onOpenEnd);
    fields("_onCloseStart", onCloseStart);
    fields("_onCloseEnd", onCloseEnd);
    fields("_onShowStart", onShowStart);
    fields("_onShowEnd", onShowEnd);
    fields("_onHideStart", onHideStart);
    fields("_onHideEnd", onHideEnd);
  }
  void OnDestroy() override {
    _cancelToken.Cancel();
    _sequence.Kill();
    for (const Owned<ViewExtra>& extra : _extras)
      if (extra) extra->OnViewDestroyed();
  }

 protected:
  bool _destroyOnClose = true, _destroyOnHide = false, _setInactiveOnCloseIfNotDestroy = false;

 private:
  void ConstructSequence() {
    if (_sequence.IsAlive()) return;
    _sequence = Sequence::Make(this);
    _sequence.SetAutoKill(false);
    _sequence.SetUnscaled();
    if (_extras.empty() && _transitionEntities.empty()) _sequence.AppendInterval(1);
    for (const Owned<ViewExtra>& extra : _extras)
      if (extra) _sequence.Insert(0, extra->GetTween(*this, 1));
    for (const Ref<ViewPart>& part : _transitionEntities)
      if (part) part->Apply(_sequence, Rules::kStartsAtZero);
  }
  void SetExtrasActive(bool active) {
    for (const Owned<ViewExtra>& extra : _extras)
      if (extra) extra->SetActive(active);
  }
  void SetInteractable(bool interactable) {
    if (Ref<::CanvasGroup> group = CanvasGroup()) group->SetInteractable(interactable);
  }

  float _openDuration = Rules::kDuration, _closeDuration = Rules::kDuration;  // seconds
  std::vector<Owned<ViewExtra>> _extras;
  bool _hideOnBlock = false;
  std::vector<Ref<ViewPart>> _transitionEntities;

  CancelToken _cancelToken;
  Sequence _sequence;
  Ref<::CanvasGroup> _canvasGroup;
  bool _isClosing = false;
  bool _isBlocked = false;  // stays so when its opening ends below another view
};

// Holds one library's stack of views over all scenes. The views of a scene end with it.
template <class Singleton, class View>
class BasicViewContainer : public Singleton {
 public:
  // Loads a view's template and opens it on top. Returns none while another push is running, and
  // for a file without a View. When the scene changes or the token is cancelled meanwhile, it never
  // returns: the task that awaits it ends, too.
  Task<Ref<View>> PushAsync(std::string viewAsset, CancelToken token = {}) {
    if (_isTransiting) co_return Ref<View>();
    Transit transit(*this);
    co_await WaitNextFrame(token, _sceneToken);  // also for what is loaded already
    Shared<Template> file = Template::Borrow(viewAsset);
    Ref<SceneObject> viewTemplate = file ? file->Root() : nullptr;
    if (!viewTemplate || !viewTemplate->template Get<View>()) {
      Log::Error("Failed to get View component from loaded asset: " + viewAsset, this);
      co_return Ref<View>();
    }
    Ref<View> view = Clone(viewTemplate, {.parent = &this->GetTransform()})->template Get<View>();
    view->Owner().SetActive(false);
    if (!_views.empty() && _views.back().view) {
      _views.back().isBlocked = true;
      _views.back().view->Block();
    }
    _views.push_back({view, file});
    Follow(view);
    view->Open();
    co_return view;
  }

  Ref<View> GetTopView() const { return _views.empty() ? Ref<View>() : _views.back().view; }
  int Count() const { return static_cast<int>(_views.size()); }

  bool PersistAcrossScenes() const override { return true; }

 protected:
  void FollowScenes() {
    Scenes::Unloaded().Add(this, &BasicViewContainer::OnSceneUnloaded);
    Scenes::ActiveChanged().Add(this, &BasicViewContainer::OnActiveSceneChanged);
  }
  void StopFollowingScenes() {
    Scenes::Unloaded().Remove(this, &BasicViewContainer::OnSceneUnloaded);
    Scenes::ActiveChanged().Remove(this, &BasicViewContainer::OnActiveSceneChanged);
  }

 private:
  struct Entry {
    Ref<View> view;
    Shared<Template> file;   // no longer needed when the view has left the stack
    bool isBlocked = false;  // by a view above
  };

  // Marks a push as running, until it ends in whatever way.
  class Transit {
   public:
    explicit Transit(BasicViewContainer& container) : _container(&container) {
      container._isTransiting = true;
    }
    ~Transit() {
      if (_container) _container->_isTransiting = false;
    }
    Transit(const Transit&) = delete;
    Transit& operator=(const Transit&) = delete;

   private:
    Ref<BasicViewContainer> _container;
  };

  void Follow(const Ref<View>& view) {
    view->onCloseStart.Add(this, [this, view] { Remove(view); });
    view->onCloseEnd.Add(this, [this, view] {
      Destroy(Ref<SceneObject>(&view->Owner()));
      RevealTopView();
    });
    // A view that is destroyed instead of closed leaves the stack as well.
    view->Ending().Add(this, [this, view] {
      Remove(view);
      if (Application::IsPlaying()) RevealTopView();
    });
  }
  void Remove(const Ref<View>& view) {
    std::erase_if(_views,
                  [&view](const Entry& entry) { return entry.view == view || !entry.view; });
  }
  // Only a view that was blocked comes back; one that is still opening is left alone.
  void RevealTopView() {
    if (_views.empty() || !_views.back().isBlocked) return;
    _views.back().isBlocked = false;
    if (_views.back().view) _views.back().view->Reveal();
  }
  // Before the objects of the new scene are made, which may push views at once.
  void OnSceneUnloaded(Ref<Scene>) { _sceneToken.Cancel(); }
  void OnActiveSceneChanged(Ref<Scene>, Ref<Scene>) {
    this->Owner().SetActive(true);  // a cut scene that was cut short may have hidden it
    std::vector<Entry> old = std::exchange(_views, {});
    for (size_t i = old.size(); i-- > 0;)
      if (old[i].view) old[i].view->Close();
  }

  std::vector<Entry> _views;  // the top one last
  bool _isTransiting = false;
  CancelToken _sceneToken;  // ends the pushes of a scene that is left
};

}  // namespace Parlex
