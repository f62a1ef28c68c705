/*
 * Runs one tutorial focus from Show to Stop. Show stores the target, puts the overlay on top of
 * the global canvas and starts a tween that closes the frame and then arms the taps. Until the
 * end, Follow finds the target again before every canvas draw and moves the overlay there. A tap
 * or a lost target ends it with the event, while the unloading of its scene ends it silently.
 * _isFocusing guards all these ways out, so the event is raised at most once for a focus.
 */
#include "game/presentation/ui/focus_overlay.h"

#include "engine/core/utf8.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "game/presentation/ui/ui_global_canvas.h"

namespace Game {

void FocusOverlay::Describe(Fields& fields) {
  fields("_focusTransform", _focusTransform);
  fields("_offsetValue", _offsetValue);
  fields("_duration", _duration);
  fields("_ease", _ease);
}

void FocusOverlay::SetUp() {
  if (!_focusTransform) _focusTransform = GetRect();
  FindParts();
  SetArmed(false);
  OpenFrame(1);
  Scenes::Unloaded().Add(this, &FocusOverlay::OnSceneUnloaded);
}

void FocusOverlay::OnEnable() {
  MonoBase::OnEnable();
  Canvas::BeforeDraw().Add(this, &FocusOverlay::Follow);
}

void FocusOverlay::OnDisable() {
  MonoBase::OnDisable();
  Canvas::BeforeDraw().Remove(this, &FocusOverlay::Follow);
  // An object that is being destroyed still counts as active here, one that was switched off does
  // not. The dying one keeps _isFocusing, so that RaiseUnfinished can still report it.
  bool isDying = IsActiveAndEnabled();
  if (!isDying) Forget();  // switched off by somebody: there is nothing left to complete
}

void FocusOverlay::Show(const FocusTarget& target, const BoundCall& onCompleted) {
  OnFocusCompleted.Clear();
  // No owner is needed here, as the BoundCall itself checks whether its object is alive.
  OnFocusCompleted.Add(nullptr, onCompleted);
  _target = target;
  _scene = Scenes::Active();
  _isLost = false;

  if (Ref<RectTransform> canvas = UIGlobalCanvas::CanvasRectTrans())
    GetTransform().SetParent(&*canvas, false);
  Owner().SetActive(true);
  GetTransform().SetAsLastSibling();
  _isFocusing = true;
  SetArmed(false);
  OpenFrame(1);
  if (std::optional<Rect> place = FindTarget()) Place(*place);

  // Made for the first focus and replayed if Show is called again. The share runs from 1 to 0, so
  // the frame starts _offsetValue outside its target and ends on it.
  if (!_tween.IsAlive())
    _tween = Tween::Value(this, 1.0f, 0.0f, _duration, [this](float share) { OpenFrame(share); })
                 .SetEase(_ease)
                 .SetAutoKill(false)
                 .OnComplete([this] { SetArmed(true); });
  _tween.Restart();
  OnIntro();
}

// Cleans up before it raises the event, because a new focus may begin in there.
void FocusOverlay::Stop(bool callEvent) {
  if (!_isFocusing) return;
  _isFocusing = false;
  GiveUpClaim();
  Owner().SetActive(false);
  Destroy(Ref<SceneObject>(&Owner()));
  if (callEvent) OnFocusCompleted.Raise();
}

void FocusOverlay::RaiseUnfinished() {
  if (std::exchange(_isFocusing, false)) OnFocusCompleted.Raise();
}

void FocusOverlay::OnSceneUnloaded(Ref<Scene> scene) {
  if (scene == _scene) Stop(false);
}

// ---- Where it is

void FocusOverlay::Follow() {
  // A target that was given and has died keeps its id, while a focus without one has id 0 and
  // stays where it is.
  bool hadTarget = _target.mode != TargetMode::ScreenTarget || _target.rect.Id() != 0;
  if (!_isFocusing || !hadTarget) return;
  if (std::optional<Rect> place = FindTarget()) {
    _isLost = false;
    Place(*place);
    return;
  }
  // A target that is only hidden gets one more frame: its owner may be about to destroy it and to
  // stop the focus silently.
  bool isGone = _target.mode == TargetMode::ScreenTarget && !_target.rect;
  // The exchange comes first so that _isLost is set in any case. A hidden target ends the focus in
  // the second frame in a row, a destroyed one at once.
  if (std::exchange(_isLost, true) || isGone) Stop(true);
}

std::optional<Rect> FocusOverlay::FindTarget() const {
  Ref<RectTransform> canvas = UIGlobalCanvas::CanvasRectTrans();
  if (!canvas) return std::nullopt;
  auto around = [this](const Vec2& middle) {
    return Rect::FromMinMax(middle - _target.extend * 0.5f, middle + _target.extend * 0.5f);
  };
  if (_target.mode == TargetMode::ScreenPoint) return around(ScreenPoint(_target.point));
  if (_target.mode == TargetMode::WorldPoint) {
    std::optional<Vec2> middle = UIGlobalCanvas::PointOf(_target.point);
    return middle ? std::optional(around(*middle)) : std::nullopt;
  }

  if (!_target.rect || !_target.rect->Owner().ActiveInHierarchy()) return std::nullopt;
  // Without this the corners could still be those of the last layout.
  Canvas::LayOutAll();
  // On an overlay canvas the corners are points of the screen already, on one in the world not.
  Ref<Canvas> board = _target.rect->Owner().GetInParents<Canvas>();
  bool isInWorld = board && board->Root()->Mode() == CanvasMode::World;
  std::array<Vec3, 4> corners = _target.rect->WorldCorners();
  Vec2 points[4];
  for (size_t i = 0; i < 4; ++i) {
    std::optional<Vec2> point = isInWorld ? UIGlobalCanvas::PointOf(corners[i])
                                          : ScreenToLocalPoint(*canvas, Vec2(corners[i]));
    if (!point) return std::nullopt;
    points[i] = *point;
  }
  Vec2 middle = (points[0] + points[2]) * 0.5f;
  // Sides are measured between corners, so the size also holds for a turned target.
  Vec2 size(glm::distance(points[0], points[3]), glm::distance(points[0], points[1]));
  size += _target.extend;
  return Rect::FromMinMax(middle - size * 0.5f, middle + size * 0.5f);
}

void FocusOverlay::Place(const Rect& target) {
  RectTransform& rect = *GetRect();
  bool closesItself = _focusTransform == &rect;
  rect.SetLocalScale(Vec3(1));
  // Without a separate frame the overlay itself has to be larger while it closes: with a spread of
  // 100, by 200 in width and height.
  rect.SetSize(target.Size() + (closesItself ? 2 * _spread : 0));
  rect.SetAnchoredPosition(target.Center() + _target.offset);
  PlaceMessage();
}

void FocusOverlay::OpenFrame(float share) {
  _spread = _offsetValue * share;
  if (_focusTransform == GetRect()) return;
  _focusTransform->SetOffsetMin(Vec2(-_spread));
  _focusTransform->SetOffsetMax(Vec2(_spread));
}

void FocusOverlay::PlaceBeside(RectTransform& message, float gap) const {
  const Rect frame = GetRect()->LocalRect();
  float middle = frame.Center().x;
  message.SetPivot({0.5f, 0});
  message.SetPosition(GetTransform().PointToWorld({middle, frame.Max().y, 0}) + Vec3(0, gap, 0));
  Ref<RectTransform> canvas = UIGlobalCanvas::CanvasRectTrans();
  if (!canvas) return;
  std::array<Vec3, 4> screen = canvas->WorldCorners(), corners = message.WorldCorners();
  // A message reaching 30 beyond the left edge moves 30 to the right, and one beyond the right
  // edge moves left.
  Vec3 shift{
      std::max(0.0f, screen[0].x - corners[0].x) - std::max(0.0f, corners[2].x - screen[2].x), 0,
      0};
  if (corners[2].y > screen[2].y) {
    float bottom = GetTransform().PointToWorld({middle, frame.Min().y, 0}).y;
    // Puts the top of the message one gap below the frame. With the frame's bottom at 600, a gap
    // of 10 and the message's top at 760, it moves by -170 to 590.
    shift.y = bottom - gap - corners[2].y;
  }
  message.SetPosition(message.Position() + shift);
}

// ---- Buttons

void FocusOverlay::BindToEnd(const Ref<Button>& button) {
  if (button) button->clicked.Add(this, &FocusOverlay::OnTapped);
}

std::vector<Ref<Button>> FocusOverlay::Buttons() const {
  return Owner().GetAllInChildren<Button>(true);
}

bool FocusOverlay::IsNamed(const Ref<Button>& button,
                           std::initializer_list<std::string_view> words) {
  std::string name = Utf8::ToLower(button->Owner().Name());
  return std::ranges::any_of(
      words, [&](std::string_view word) { return name.find(word) != std::string::npos; });
}

}  // namespace Game
