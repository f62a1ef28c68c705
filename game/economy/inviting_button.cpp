/*
 * Repeats a shake and shows a dot for as long as a subclass asks for them. Its Refresh can call
 * PlayShake, and the end of each shake calls Refresh again, so the loop ends when Refresh stops
 * asking. A new day also calls Refresh.
 */
#include "game/economy/inviting_button.h"

#include "engine/ui/image.h"
#include "game/economy/daily/new_day.h"

namespace Game {

void InvitingButton::Describe(Fields& fields) {
  fields("_shakeTarget", _shakeTarget);
  fields("_notificationDot", _notificationDot);
  fields("_shakeDuration", _shakeDuration);
  fields("_shakeAngle", _shakeAngle);
  fields("_restDuration", _restDuration);
}

void InvitingButton::OnCreate() {
  New_Day::Begun().Add(this, &InvitingButton::Refresh);
  if (!_shakeTarget) _shakeTarget = GetRect();
  if (!_shakeTarget) return;
  _baseRotation = _shakeTarget->LocalRotation();
  EnsureDot();
}

void InvitingButton::EnsureDot() {
  if (_notificationDot) return;
  _notificationDot = SceneObject::CreateRect("Notification_Dot", &*_shakeTarget);
  RectTransform& corner = *_notificationDot->GetRect();
  corner.SetAnchors(Vec2(1), Vec2(1));
  corner.SetPivot(Vec2(1));
  corner.SetAnchoredPosition(Vec2(-8));
  corner.SetSizeDelta(Vec2(22));
  _notificationDot->Add<Image>()->SetColor({1, 0.08f, 0.08f, 1});
}

void InvitingButton::ShowDot(bool isShown) {
  if (_notificationDot) _notificationDot->SetActive(isShown);
}

void InvitingButton::PlayShake(float restDuration) {
  // The rest is part of the sequence, so a call during it does nothing either.
  if (!_shakeTarget || _shakeSequence.IsAlive()) return;
  _shakeSequence =
      Sequence::Make(this)
          .Append(Tween::ShakeLocalRotation(_shakeTarget, {0, 0, _shakeAngle}, _shakeDuration, 24))
          .AppendInterval(restDuration);
  _shakeSequence.OnComplete([this] {
    // Emptied first, so that Refresh can start the next shake.
    _shakeSequence = {};
    Refresh();
  });
}

void InvitingButton::StopShake() {
  _shakeSequence.Kill();
  // A shake cut short would leave the target tilted.
  if (_shakeTarget) _shakeTarget->SetLocalRotation(_baseRotation);
}

}  // namespace Game
