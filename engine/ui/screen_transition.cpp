/*
 * Hides the screen behind a plain curtain with a shrinking round opening, or reveals it again.
 * OnCreate builds a canvas of its own for the curtain, Play only sets a flag, and OnUpdate then
 * raises the progress frame by frame. Progress and direction reach the curtain through Apply
 * alone.
 */
#include "engine/ui/screen_transition.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/fields.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/text/graphic_mesh.h"
#include "engine/ui/canvas.h"

REGISTER_TYPE(ScreenTransition, "ScreenTransition").Callable("Play", &ScreenTransition::Play);

namespace {

constexpr int kTopmost = 32000;
constexpr int kSides = 64;  // of the round opening

}  // namespace

// A plain colour with a round opening that closes towards the middle.
class TransitionCurtain : public Graphic {
 public:
  void SetClosed(float closed) {
    if (_closed == closed) return;
    _closed = closed;
    MarkChanged();
  }
  // The point is ignored, so a tap inside the opening is taken too.
  bool IsHitAt(const Vec2&) const override { return _closed > 0; }

  void Fill(GraphicMesh& mesh) override {
    if (_closed <= 0 || !GetRect()) return;
    mesh.Use(nullptr, _material);
    Rect box = GetRect()->LocalRect();
    uint32_t color = PackColor(_color);
    if (_closed >= 1) return mesh.AddBox(box, {0, 0, 1, 1}, color);
    // Half the diagonal reaches the corners, and the extra 5% keeps the opening clear of them at
    // the start. A box of 800 by 600 gives 525, so half closed the opening has a radius of 262.5.
    float outside = glm::length(box.Size()) / 2 * 1.05f, opening = outside * (1 - _closed);
    Vec3 middle(box.Center(), 0);
    auto at = [&](int side, float radius) {
      float angle = static_cast<float>(side) * 2 * kPi / kSides;
      return CanvasVertex{
          middle + Vec3(std::sin(angle), std::cos(angle), 0) * radius, {0.5f, 0.5f}, color};
    };
    for (int side = 0; side < kSides; ++side)
      mesh.Add({at(side, opening), at(side, outside * 1.1f), at(side + 1, outside * 1.1f),
                at(side + 1, opening)});
  }

 private:
  float _closed = 0;
};

void ScreenTransition::Describe(Fields& fields) {
  fields("duration", _duration);
  fields("color", _color);
  fields("direction", _direction);
}

void ScreenTransition::OnCreate() {
  // On a canvas above it, or as a canvas of its own.
  Ref<Canvas> above = GetInParents<Canvas>(true);
  // The root is used so that the curtain stretches over the whole canvas, not just this object's
  // rectangle.
  Transform& parent = above ? above->Root()->GetTransform() : GetTransform();
  Ref<SceneObject> object = SceneObject::CreateRect("Curtain", &parent);
  if (above) {
    object->GetRect()->SetAnchors({0, 0}, {1, 1});
    object->GetRect()->SetSizeDelta({0, 0});
  }
  object->Add<Canvas>([](Canvas& canvas) {
    canvas.SetOverridesSorting(true);
    canvas.SetSortingOrder(kTopmost);
  });
  Ref<SceneObject> picture = SceneObject::CreateRect("Picture", &object->GetTransform());
  picture->GetRect()->SetAnchors({0, 0}, {1, 1});
  picture->GetRect()->SetSizeDelta({0, 0});
  _curtain = picture->Add<TransitionCurtain>(
      [this](TransitionCurtain& curtain) { curtain.SetColor(_color); });
  Apply();
}

void ScreenTransition::OnDestroy() {
  // The curtain may hang under the root canvas, outside this object, so it has to be removed
  // separately.
  if (_curtain) Destroy(Ref<SceneObject>(&_curtain->GetTransform().Parent()->Owner()));
}

void ScreenTransition::SetDirection(TransitionDirection direction) {
  _direction = direction;
  Apply();
}

void ScreenTransition::SetProgress(float progress) {
  _playing = false;
  _progress = Clamp01(progress);
  Apply();
}

// Goes on from the present progress. To run again from the start, call SetProgress(0) first, since
// that also stops a play.
void ScreenTransition::Play() { _playing = true; }

void ScreenTransition::OnUpdate() {
  if (!_playing) return;
  // A duration of zero or less ends in one update.
  _progress = _duration > 0 ? std::min(1.0f, _progress + Clock::UnscaledDelta() / _duration) : 1;
  if (_progress >= 1) _playing = false;
  Apply();
}

void ScreenTransition::Apply() {
  // Before OnCreate the setters only store their values, and its own Apply shows them.
  if (!_curtain) return;
  // At progress 0.25 the curtain is 0.25 closed when covering and 0.75 when uncovering.
  _curtain->SetClosed(_direction == TransitionDirection::Cover ? _progress : 1 - _progress);
}
