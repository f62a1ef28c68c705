/*
 * Controls bloom and depth of field in the profile of the one lasting post-processing volume. The
 * static methods blur or clear at once, while BeginGachaFocus and EndGachaFocus move the focus
 * distance with a tween. All of them share _focusTween, and each kills the running tween before it
 * takes over, so that two never write the distance at the same time. DisableDOFImmediate is the
 * common resting state, reached at creation, after the glide back and whenever a scene is
 * unloaded.
 */
#include "game/presentation/render/pp_global_volume.h"

#include "engine/core/type_registry.h"
#include "game/presentation/device/device.h"

namespace Game {

REGISTER_TYPE(PPGlobalVolume, "Game.PPGlobalVolume", Parlex::MonoBase);
REGISTER_TYPE(PPDepthOfField_TriggerEnable, "Game.PPDepthOfField_TriggerEnable", Component);

void PPGlobalVolume::Describe(Fields& fields) {
  fields("_volume", _volume);
  fields("_enableGachaDOF", _enableGachaDOF);
  fields("_focusDistanceFar", _focusDistanceFar);
  fields("_focusDistanceNear", _focusDistanceNear);
  fields("_focusInDuration", _focusInDuration);
  fields("_focusInEase", _focusInEase);
  fields("_focusOutDuration", _focusOutDuration);
  fields("_focusOutEase", _focusOutEase);
}

void PPGlobalVolume::OnCreate() {
  MonoSingleton::OnCreate();
  // A second volume stops here: it neither changes a profile nor listens for unloaded scenes.
  if (!IsTheInstance()) return;
  DisableDOFImmediate();
  if (PostProfile* profile = FindProfile(); profile && profile->bloom)
    profile->bloom->active = Device::AllowBloom();
  Scenes::Unloaded().Add(this, &PPGlobalVolume::OnSceneUnloaded);
}

void PPGlobalVolume::OnDestroy() {
  MonoSingleton::OnDestroy();
  // The tween's callback uses this object, so it must not outlive it.
  _focusTween.Kill();
}

PostProfile* PPGlobalVolume::FindProfile() {
  if (!_volume) _volume = Get<PostVolume>();
  return _volume ? _volume->Profile().Get() : nullptr;
}

DepthOfField* PPGlobalVolume::FindDepthOfField() {
  PostProfile* profile = FindProfile();
  return profile && profile->depthOfField ? &*profile->depthOfField : nullptr;
}

void PPGlobalVolume::DisableDOFImmediate() {
  DepthOfField* depthOfField = FindDepthOfField();
  if (!depthOfField) return;
  // Killed first, or a running glide would overwrite the far distance set below.
  _focusTween.Kill();
  depthOfField->focusDistance.Set(_focusDistanceFar);
  depthOfField->mode.Set(DepthOfFieldMode::Bokeh);
  depthOfField->active = false;
}

void PPGlobalVolume::EnableDepthOfFieldBlurImmediate() {
  // Callers may run when no volume exists, for example while the game shuts down, so the instance
  // is asked for only after HasInstance.
  Ref<PPGlobalVolume> volume = HasInstance() ? Instance() : nullptr;
  DepthOfField* depthOfField = volume ? volume->FindDepthOfField() : nullptr;
  if (!depthOfField) return;
  volume->_focusTween.Kill();
  depthOfField->mode.Set(DepthOfFieldMode::Bokeh);
  depthOfField->focusDistance.Set(0);
  depthOfField->active = true;
}

void PPGlobalVolume::DisableDepthOfFieldBlurImmediate() {
  if (HasInstance()) Instance()->DisableDOFImmediate();
}

Tween PPGlobalVolume::MoveFocus(float start, float end, float duration, Ease ease) {
  _focusTween.Kill();
  // A negative duration counts as 0. The callback looks up the depth of field on every step, so no
  // pointer into the profile is kept between frames.
  return Tween::Value(this, start, end, std::max(0.0f, duration),
                      [this](float distance) {
                        if (DepthOfField* depthOfField = FindDepthOfField())
                          depthOfField->focusDistance.Set(distance);
                      })
      .SetEase(ease);
}

void PPGlobalVolume::BeginGachaFocus(std::optional<float> start, std::optional<float> end,
                                     std::optional<float> duration, std::optional<Ease> ease) {
  // The authored switch blocks only the start of a glide; EndGachaFocus does not ask for it.
  DepthOfField* depthOfField = _enableGachaDOF ? FindDepthOfField() : nullptr;
  if (!depthOfField) return;
  depthOfField->active = true;
  depthOfField->mode.Set(DepthOfFieldMode::Bokeh);
  float from = start.value_or(_focusDistanceFar);
  // Set directly so that the start distance holds at once, without waiting for the tween's first
  // step.
  depthOfField->focusDistance.Set(from);
  _focusTween = MoveFocus(from, end.value_or(_focusDistanceNear),
                          duration.value_or(_focusInDuration), ease.value_or(_focusInEase));
}

void PPGlobalVolume::EndGachaFocus(std::optional<float> end, std::optional<float> duration,
                                   std::optional<Ease> ease) {
  DepthOfField* depthOfField = FindDepthOfField();
  // Without a blur there is nothing to lead back, so an end without a begin does nothing.
  if (!depthOfField || !depthOfField->active) return;
  // Starts from the current distance, so ending halfway does not jump: at 12 it glides from 12 to
  // 25. The effect stays on until the tween completes.
  _focusTween = MoveFocus(depthOfField->focusDistance.value, end.value_or(_focusDistanceFar),
                          duration.value_or(_focusOutDuration), ease.value_or(_focusOutEase))
                    .OnComplete([this] { DisableDOFImmediate(); });
}

}  // namespace Game
