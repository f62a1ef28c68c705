/*
 * Runs one showing of a pooled text: Begin resets it and starts the drift, whose end starts
 * Shrink, whose end calls Return. OnDisable covers a showing that is cut short, by returning the
 * text at the end of the frame. Each new showing first stops the tweens and the pending return of
 * the last.
 */
#include "game/presentation/fx/text_spread.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/text/text.h"

namespace Game {

REGISTER_TYPE(Text_Spread, "Game.Text_Spread", MonoCached);

void Text_Spread::Describe(Fields& fields) {
  fields("_txtDamage", _txtDamage);
  fields("_config", _config);
  fields("_moveDuration", _moveDuration);
  fields("_scaleDuration", _scaleDuration);
  fields("_moveSpeed", _moveSpeed);
  fields("_angleRange", _angleRange);
}

void Text_Spread::OnDisable() {
  // Read before the tweens are stopped, because afterwards neither is alive. ActiveSelf below
  // tells a parent's switching off from the text's own, which needs no return.
  bool isShowing = _moveTween.IsAlive() || _scaleTween.IsAlive();
  _moveTween.Stop();
  _scaleTween.Stop();
  // When it is switched off with its parent, it would otherwise never return to its pool.
  if (isShowing && Owner().ActiveSelf()) _return = ReturnWhenFrameEnds();
}

void Text_Spread::Show(const std::string& message, const Vec3& position) {
  Begin(message, position, false);
}
void Text_Spread::ShowLocal(const std::string& message, const Vec3& position) {
  Begin(message, position, true);
}
void Text_Spread::ShowBeside(const std::string& message, Transform& somebody) {
  const Ref<Camera> camera = Camera::Main();
  // The smaller limit wins: an aspect of 0.5 gives 0.8 and one of 1.6 gives 1.25. Without a camera
  // the text stays straight above.
  const Vec3 aside =
      camera ? somebody.DirectionToLocal(camera->GetTransform().Right()) *
                   std::min(1.25f, 1.6f * camera->Aspect())  // also fits in tall windows
             : Vec3(0);
  // The parent comes first, since ShowLocal places the text in its parent's space.
  GetTransform().SetParent(&somebody, false);
  ShowLocal(message, Vec3(0, 1.5f, 0) + aside);
}

void Text_Spread::Begin(const std::string& message, const Vec3& position, bool isLocal) {
  // A return still waiting from the last showing would otherwise end this one.
  _return.Stop();
  _moveTween.Stop();
  _scaleTween.Stop();
  Owner().SetActive(true);
  if (_txtDamage) _txtDamage->SetContent(message);
  Transform& place = GetTransform();
  place.SetLocalRotation({1, 0, 0, 0});
  // Shrink leaves a finished text at size 0.
  place.SetLocalScale({1, 1, 1});

  // Spread evenly over the cap of a sphere.
  float height = Random::Global().Range(std::cos(glm::radians(_angleRange / 2)), 1.0f);
  float angle = Random::Global().Range(0.0f, 2 * glm::pi<float>());
  // An even choice of height gives an even spread over the cap. With 45 degrees, height runs from
  // cos 22.5 = 0.924 to 1, so radius is at most 0.383. The max keeps rounding from putting a
  // negative number under the root.
  float radius = std::sqrt(std::max(0.0f, 1 - height * height));
  Vec3 way =
      Vec3(std::cos(angle) * radius, height, std::sin(angle) * radius) * _moveSpeed * _moveDuration;
  auto move = [&place, isLocal](const Vec3& at) {
    if (isLocal)
      place.SetLocalPosition(at);
    else
      place.SetPosition(at);
  };
  move(position);
  _moveTween = TweenHandle::Value(this, position, position + way, _moveDuration, move,
                                  {.ease = Ease::Linear})
                   .OnComplete([this] { Shrink(); });
}

// Shrinks towards its own middle, even if that is not at its origin.
void Text_Spread::Shrink() {
  // Scaling pulls a middle that is off the origin towards it, so each step moves the object back
  // by that shift. A middle 2 from the origin would be at 1 after halving, so the object moves by
  // 1.
  auto step = [this](float size) {
    Transform &place = GetTransform(), &text = _txtDamage ? _txtDamage->GetTransform() : place;
    const Vec3 middle = text.Position();
    place.SetLocalScale(Vec3(size));
    place.SetPosition(place.Position() + middle - text.Position());
  };
  _scaleTween = TweenHandle::Value(this, 1.0f, 0.0f, _scaleDuration, step, {.ease = Ease::Linear})
                    .OnComplete([this] { Return(); });
}

Task<> Text_Spread::ReturnWhenFrameEnds() {
  co_await WaitFrameEnd();
  Return();
}

void Text_Spread::Return() {
  // Detached before the release, so that the pooled text no longer hangs on the character it was
  // shown beside.
  GetTransform().SetParent(nullptr);
  if (_config)
    Parlex::PoolPrefabGlobal::Release(_config, &Owner());
  else
    Owner().SetActive(false);
}

}  // namespace Game
