#pragma once

#include <optional>

#include "base/core/components/mono_singleton.h"
#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/log.h"
#include "engine/scene/rect_transform.h"
#include "engine/tween/tween.h"
#include "game/presentation/ui/bound_call.h"

class Button;

namespace Game {

enum class TargetMode { ScreenTarget, ScreenPoint, WorldPoint };

// What a frame closes onto, and how much it leaves around it.
struct FocusTarget {
  TargetMode mode = TargetMode::ScreenTarget;
  Ref<RectTransform> rect = {};
  Vec3 point{0, 0, 0};
  Vec2 offset{0, 0};
  Vec2 extend{0, 0};  // added to the rectangle; the whole size around a point
};

// A frame on the screen that points a tutorial's player at one thing and follows it. Once the frame
// has closed, a tap ends it. It also ends when its caller says so, or when its target is gone. One
// focus is one object.
class FocusOverlay : public Parlex::MonoBase {
 public:
  Event<> OnFocusCompleted;  // ended by a tap, or its target is gone

  bool IsShown() const { return _isFocusing; }
  void Stop(bool callEvent);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  void SetUp();
  void Show(const FocusTarget& target, const BoundCall& onCompleted);
  void RaiseUnfinished();  // call when it is destroyed while it shows
  void Forget() { _isFocusing = false; }

  virtual void GiveUpClaim() = 0;           // so that the next focus gets its own object
  virtual void FindParts() = 0;             // those that the template does not name
  virtual void SetArmed(bool isArmed) = 0;  // taps count from now on
  virtual void OnIntro() {}                 // called when the frame begins to close
  virtual void PlaceMessage() = 0;
  virtual Vec2 ScreenPoint(const Vec3& point) const { return Vec2(point); }

  void BindToEnd(const Ref<Button>& button);
  // Above the frame, or below it where the screen ends; never beyond its sides.
  void PlaceBeside(RectTransform& message, float gap) const;
  std::vector<Ref<Button>> Buttons() const;
  // Whether the button's name contains one of the words, which are in lower case.
  static bool IsNamed(const Ref<Button>& button, std::initializer_list<std::string_view> words);

  float _duration = 0.3f;  // seconds

 private:
  void OnTapped() { Stop(true); }
  void OnSceneUnloaded(Ref<Scene> scene);
  void Follow();
  std::optional<Rect> FindTarget() const;  // on the canvas; none while it cannot be seen
  void Place(const Rect& target);
  void OpenFrame(float share);

  Ref<RectTransform> _focusTransform;  // the frame that closes; else all of it
  float _offsetValue = 100;            // how far outside it begins
  Ease _ease = Ease::OutSine;

  FocusTarget _target;
  Ref<Scene> _scene;  // the focus ends with it
  bool _isFocusing = false;
  bool _isLost = false;  // its target could not be seen in the last frame
  float _spread = 0;
  Tween _tween;
};

// The static functions of both kinds of overlay.
template <class T>
class QuestFocus : public Parlex::MonoSingleton<T, FocusOverlay> {
 public:
  using Singleton = Parlex::MonoSingleton<T, FocusOverlay>;

  static bool IsFocusing() { return Singleton::HasInstance() && Singleton::Instance()->IsShown(); }
  static void StopFocus(bool callEvent) {
    if (Singleton::HasInstance()) Singleton::Instance()->Stop(callEvent);
  }

  bool PersistAcrossScenes() const override { return true; }
  void OnCreate() override {
    Singleton::OnCreate();
    if (this->IsTheInstance()) this->SetUp();
  }
  void OnDestroy() override {
    Singleton::OnDestroy();
    this->RaiseUnfinished();
  }
  void OnQuit() override { this->Forget(); }

 protected:
  void GiveUpClaim() override { Singleton::OnDestroy(); }

  static Ref<T> Ensure(const Ref<SceneObject>& original, const Ref<RectTransform>& parent) {
    if (Singleton::HasInstance()) return Singleton::Instance();
    if (original)
      ExtensionsGameObject::Create(original, parent);
    else
      Log::Error("[" + std::string(T::kName) + "] Missing prefab reference in Factory_Prefab.");
    return Singleton::HasInstance() ? Singleton::Instance() : nullptr;
  }
};

}  // namespace Game
