/*
 * Moves the follow transform along with its target and sets the rig's orbits, offset and field of
 * view. CaptureDefaults stores the authored view once, ViewOf scales a copy of it for a mode, and
 * Apply writes the result to the rig. User zoom and character scale come in through ApplyOrbits, a
 * change of mode through EnterMode, at once or as a blend. The direct setters work on the current
 * values instead, and the next Apply overwrites orbits, offset and field of view that were set
 * with them.
 */
#include "game/character/camera/camera_third_person.h"

#include "engine/core/type_registry.h"
#include "game/character/i_character_event_source.h"

namespace Game {

REGISTER_TYPE(CameraThirdPerson, "Game.CameraThirdPerson", MonoCached);

void CameraThirdPerson::Describe(Fields& fields) {
  fields("_freeLook", _freeLook);
  fields("_noPPCamera", _noPPCamera);
  fields("_followTransform", _followTransform);
  fields("_followTarget", _followTarget);
  fields("_followOffset", _followOffset);
  fields("_vfxSpeedLines", _vfxSpeedLines);
  fields("_followPositionAndWorldYaw", _followPositionAndWorldYaw);
  fields("_carpetModeFOV", _carpetModeFOV);
  fields("_carpetFollowOffsetMultiplier", _carpetFollowOffsetMultiplier);
  fields("_carpetRigPartMultipliers", _carpetRigPartMultipliers);
  fields("_maxUserZoom", _maxUserZoom);
}

void CameraThirdPerson::OnStart() {
  CaptureDefaults();
  if (!_followTarget) return;
  if (const auto character = _followTarget->GetInParents<ICharacterEventSource>(true))
    character->EventMovedAway().Add(this, &CameraThirdPerson::OnMovedAway);
}

// After a teleport the rig jumps to its point as well, since the way between the two places isn't
// one to be followed.
void CameraThirdPerson::OnMovedAway() {
  if (_freeLook) _freeLook->JumpToPoint();
}

void CameraThirdPerson::OnLateUpdate() {
  if (!_followTarget || !_followTransform) return;
  const Transform& target = *_followTarget;
  if (_followPositionAndWorldYaw) {
    // The offset is turned by the yaw alone: at a yaw of 90 degrees (0, 10, -20) becomes (-20, 10,
    // 0), however far the target leans. The other branch turns it with the target's full rotation.
    Quat heading = glm::angleAxis(glm::radians(target.EulerAngles().y), Vec3(0, 1, 0));
    _followTransform->SetPositionAndRotation(target.Position() + heading * _followOffset, heading);
  } else {
    _followTransform->SetPositionAndRotation(target.PointToWorld(_followOffset), target.Rotation());
  }
}

// ---- Lens

void CameraThirdPerson::SetFOV(float degrees) {
  if (_freeLook) _freeLook->SetFieldOfView(degrees);
  if (_noPPCamera) _noPPCamera->SetFieldOfView(degrees);
}

void CameraThirdPerson::SetFarClip(float distance) {
  if (_freeLook) _freeLook->SetFarClip(distance);
  if (_noPPCamera) _noPPCamera->SetFar(distance);
}

// Multiplies the present distance, so calls add up: a factor of 2 given twice makes it four times
// as far.
void CameraThirdPerson::ApplyFarClipMultiplier(float factor) {
  if (_freeLook) _freeLook->SetFarClip(_freeLook->FarClip() * factor);
  if (_noPPCamera) _noPPCamera->SetFar(_noPPCamera->Far() * factor);
}

// ---- Orbits

CameraThirdPerson::Orbits CameraThirdPerson::GetCurrentOrbits() const {
  Orbits orbits;
  for (int i = 0; _freeLook && i < _freeLook->OrbitCount(); ++i)
    orbits.push_back(_freeLook->Orbit(i));
  return orbits;
}

void CameraThirdPerson::SetRigPart(int index, float height, float radius) {
  if (_freeLook) _freeLook->SetOrbit(index, {height, radius});
}

void CameraThirdPerson::SetRigPartMultiplier(int index, float factor) {
  if (!_freeLook || index < 0 || index >= _freeLook->OrbitCount()) return;
  CameraOrbit orbit = _freeLook->Orbit(index);
  // Scaling both by one factor keeps their ratio and so the angle of view: height 4 and radius 6
  // times 1.5 give 6 and 9.
  _freeLook->SetOrbit(index, {orbit.height * factor, orbit.radius * factor});
}

void CameraThirdPerson::Zoom(float factor) {
  for (int i = 0; _freeLook && i < _freeLook->OrbitCount(); ++i) SetRigPartMultiplier(i, factor);
  _followOffset *= factor;
}

void CameraThirdPerson::SetDefaultRigPart(int index, float height, float radius) {
  // Without this, a capture that comes later would overwrite the value set here. The rig itself
  // changes at the next Apply.
  CaptureDefaults();
  if (index >= 0 && index < static_cast<int>(_default.orbits.size()))
    _default.orbits[static_cast<size_t>(index)] = {height, radius};
}

void CameraThirdPerson::SetDefaultRigFromCurrent() {
  _default = CurrentView();
  // Without a rig there are no orbits to store, so the capture stays open and is tried again by
  // the next caller.
  _isCaptured = _freeLook != nullptr;
}

void CameraThirdPerson::SetCarpetRigPartMultiplier(int index, float factor) {
  if (index >= 0 && index < static_cast<int>(_carpetRigPartMultipliers.size()))
    _carpetRigPartMultipliers[static_cast<size_t>(index)] = factor;
}

void CameraThirdPerson::CaptureDefaults() {
  if (!_isCaptured && _freeLook) SetDefaultRigFromCurrent();
}

// ---- Modes

CameraThirdPerson::View CameraThirdPerson::CurrentView() const {
  return {.orbits = GetCurrentOrbits(), .followOffset = _followOffset, .fieldOfView = FOV()};
}

// In carpet mode the larger of the mode's factor and the user's zoom counts, not both.
CameraThirdPerson::View CameraThirdPerson::ViewOf(bool carpet) const {
  View view = _default;
  float zoom = std::max(_userZoom, 1.0f);
  for (size_t i = 0; i < view.orbits.size(); ++i) {
    float part = i < _carpetRigPartMultipliers.size() ? _carpetRigPartMultipliers[i] : 1;
    // With scale 2, zoom 1.1 and a part factor of 1.25, the orbit grows by 2.5 in carpet mode and
    // by 2.2 otherwise.
    float factor = _scaleMultiplier * (carpet ? std::max(part, _userZoom) : zoom);
    view.orbits[i].height *= factor;
    view.orbits[i].radius *= factor;
  }
  view.followOffset *= _scaleMultiplier;
  // Outside carpet mode the user's zoom moves the orbits but leaves the follow offset alone.
  if (!carpet) return view;
  view.followOffset *= std::max(_carpetFollowOffsetMultiplier, _userZoom);
  view.fieldOfView = _carpetModeFOV;
  return view;
}

void CameraThirdPerson::Apply(const View& view) {
  for (size_t i = 0; i < view.orbits.size(); ++i)
    SetRigPart(static_cast<int>(i), view.orbits[i].height, view.orbits[i].radius);
  _followOffset = view.followOffset;
  SetFOV(view.fieldOfView);
}

void CameraThirdPerson::ApplyOrbits() {
  CaptureDefaults();
  if (!_isCaptured) return;
  View view = ViewOf(_inCarpetMode);
  // Keeps a field of view that was set by SetFOV or is being blended; a new zoom or scale must not
  // reset it.
  view.fieldOfView = FOV();
  Apply(view);
}

void CameraThirdPerson::EnterMode(bool carpet, float duration) {
  CaptureDefaults();
  // Two blends at once would both write to the rig in each frame.
  _modeBlend.Stop();
  _inCarpetMode = carpet;
  // Computes the view anew on arrival, so that a zoom or scale changed during the blend counts in
  // the end.
  auto arrive = [this, carpet] {
    if (_isCaptured) Apply(ViewOf(carpet));
    _followPositionAndWorldYaw = carpet;
  };
  // On the way in, heading and binding change before the blend starts; a blend on the way out
  // changes them when it is complete.
  if (carpet) {
    _followPositionAndWorldYaw = true;
    SwitchBindingMode(_bindingModeOverride.value_or(CameraBinding::WorldSpace));
  }
  if (duration <= 0) {
    arrive();
    return;
  }
  // Starting from the present view lets a mode change that interrupts another go on without a
  // jump.
  View from = CurrentView(), to = ViewOf(carpet);
  auto step = [this, from, to](float t) {
    View view = from;
    for (size_t i = 0; i < std::min(from.orbits.size(), to.orbits.size()); ++i) {
      view.orbits[i].height = glm::mix(from.orbits[i].height, to.orbits[i].height, t);
      view.orbits[i].radius = glm::mix(from.orbits[i].radius, to.orbits[i].radius, t);
    }
    view.followOffset = glm::mix(from.followOffset, to.followOffset, t);
    view.fieldOfView = glm::mix(from.fieldOfView, to.fieldOfView, t);
    Apply(view);
  };
  _modeBlend =
      TweenHandle::Value(this, 0.0f, 1.0f, duration, step).OnComplete([this, carpet, arrive] {
        arrive();
        if (!carpet)
          SwitchBindingMode(_bindingModeOverride.value_or(CameraBinding::SimpleFollowWorldUp));
      });
}

float CameraThirdPerson::MetresZoomedOut(const Vec3& camera) const {
  if (_userZoom <= 1 || !_followTransform) return 0;
  // At zoom 1 the distance would be d / zoom, and the rest is the user's share: 30 metres at zoom
  // 2 give 15.
  return glm::distance(camera, _followTransform->Position()) * (1 - 1 / _userZoom);
}

void CameraThirdPerson::SetUserZoom(float zoom) {
  // The inner max keeps the upper bound from falling below the lower one, for which std::clamp is
  // undefined. A limit of 0.5 therefore acts as 1.
  _userZoom = std::clamp(zoom, 1.0f, std::max(1.0f, _maxUserZoom));
  ApplyOrbits();
}

void CameraThirdPerson::SetCharacterScale(float scale, float duration) {
  _scaling.Stop();
  auto step = [this](float value) {
    _scaleMultiplier = value;
    ApplyOrbits();
  };
  // The tween starts from the scale reached so far, so a change during another one is smooth.
  if (duration <= 0)
    step(scale);
  else
    _scaling = TweenHandle::Value(this, _scaleMultiplier, scale, duration, step,
                                  {.ease = Ease::OutQuad, .unscaled = true});
}

void CameraThirdPerson::SwitchBindingMode(CameraBinding mode) {
  if (_freeLook) _freeLook->SetBinding(mode);
}

void CameraThirdPerson::SetBindingModeOverride(CameraBinding mode) {
  // Remembered as well as applied, because EnterMode would otherwise put its own binding back.
  _bindingModeOverride = mode;
  SwitchBindingMode(mode);
}

void CameraThirdPerson::SetFxSpeedLinesActive(bool active) {
  // Calls that change nothing end here, so asking for the lines in every frame doesn't restart
  // them.
  if (!_vfxSpeedLines || active == _areSpeedLinesOn) return;
  _areSpeedLinesOn = active;
  if (active)
    _vfxSpeedLines->Play();
  else
    _vfxSpeedLines->Stop();
}

void CameraThirdPerson::UpdateInput(float x, float y, float) {
  if (!_freeLook) return;
  _freeLook->SetHorizontalInput(x);
  _freeLook->SetVerticalInput(y);
}

void CameraThirdPerson::SetPositionAndRotation(const Vec3& position, const Quat& rotation) {
  _placing.Stop();
  _placing = Place(position, rotation);
}

// The arguments are taken by value because the task outlives the call, whose references may be
// gone after the wait.
Task<> CameraThirdPerson::Place(Vec3 position, Quat rotation) {
  co_await WaitNextFrame();
  if (_freeLook) _freeLook->ForceCamera(position, rotation);
}

}  // namespace Game
