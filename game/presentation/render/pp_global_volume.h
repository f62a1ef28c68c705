#pragma once

#include <optional>

#include "base/core/components/mono_singleton.h"
#include "engine/render/post_volume.h"
#include "engine/tween/tween.h"

namespace Game {

// Post-processing of the whole game, for as long as it runs: bloom on high-end devices, and a
// depth of field that is off until a box opens or a scene wants to be blurred.
class PPGlobalVolume : public Parlex::MonoSingleton<PPGlobalVolume> {
 public:
  // Blur the whole picture immediately, or end that. Without a volume nothing happens.
  static void EnableDepthOfFieldBlurImmediate();
  static void DisableDepthOfFieldBlurImmediate();

  // The focus glides from far to near, so that only what is close stays sharp, and back again.
  // Missing arguments are as authored.
  void BeginGachaFocus(std::optional<float> start = {}, std::optional<float> end = {},
                       std::optional<float> duration = {}, std::optional<Ease> ease = {});
  void EndGachaFocus(std::optional<float> end = {}, std::optional<float> duration = {},
                     std::optional<Ease> ease = {});
  bool EnableGachaDOF() const { return _enableGachaDOF; }

  bool PersistAcrossScenes() const override { return true; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  PostProfile* FindProfile();
  DepthOfField* FindDepthOfField();  // none when the profile has none
  void DisableDOFImmediate();
  Tween MoveFocus(float start, float end, float duration, Ease ease);
  void OnSceneUnloaded(Ref<Scene>) { DisableDOFImmediate(); }

  Ref<PostVolume> _volume;
  bool _enableGachaDOF = true;
  float _focusDistanceFar = 25, _focusDistanceNear = 0;  // metres
  float _focusInDuration = 0.35f, _focusOutDuration = 0.35f;
  Ease _focusInEase = Ease::OutSine, _focusOutEase = Ease::InSine;
  Tween _focusTween;
};

// For scenes that are only a background: blurs the picture for as long as this lives.
class PPDepthOfField_TriggerEnable : public Component {
 public:
  void OnCreate() override { PPGlobalVolume::EnableDepthOfFieldBlurImmediate(); }
  void OnDestroy() override { PPGlobalVolume::DisableDepthOfFieldBlurImmediate(); }
};

}  // namespace Game
