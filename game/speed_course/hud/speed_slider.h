#pragma once

#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/slider.h"

namespace Game {

class CharacterKC;

// Lets players limit their running speed. The new speed shows for a moment after each change.
class Player_SpeedSliderFeedback : public Component {
 public:
  static float ToDisplaySpeed(float speed);  // in the units shown on the course
  static std::string FormatMaxSpeed(const CharacterKC& controller);

  void Show();
  void HideInstant();
  void StartFadeOut();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;

 private:
  // Whether a finger is on the slider.
  class SliderPointerState : public Component, public IPointerDown, public IPointerUp {
   public:
    bool IsPressed = false;
    void OnPointerDown(const PointerEvent&) override { IsPressed = true; }
    void OnPointerUp(const PointerEvent&) override { IsPressed = false; }
  };

  void OnSliderChanged(float value);
  void Sync();
  void ShowTexts();
  void Fade();

  Ref<Slider> _slider;  // on the same object unless authored
  Ref<CanvasGroup> _canvasGroup;
  Ref<Text> _txtValue, _txtMaxSpeed;
  float _visibleDuration = 1, _fadeDuration = 0.15f;  // seconds

  Ref<SliderPointerState> _pointerState;
  Ref<CharacterKC> _lastController;
  float _visibleTimer = 0, _fadeTimer = 0, _fadeStartAlpha = 0;
  bool _isFading = false;
};

}  // namespace Game
