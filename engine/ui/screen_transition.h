#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/component.h"

class TransitionCurtain;

enum class TransitionDirection { Cover, Uncover };
ENUM_NAMES(TransitionDirection, Cover, Uncover)

// Covers the whole screen, all canvases included, or clears it again. While any of it shows it
// takes every tap. Runs on unscaled time.
class ScreenTransition : public Component {
 public:
  TransitionDirection Direction() const { return _direction; }
  void SetDirection(TransitionDirection direction);
  float Progress() const { return _progress; }  // 1 is the end: covered, or clear
  void SetProgress(float progress);             // shown at once; a running play stops
  void Play();                                  // on to 1 over the authored time
  bool IsPlaying() const { return _playing; }
  float Duration() const { return _duration; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void Apply();

  float _duration = 0.5f;
  Color _color = Color::Black;
  TransitionDirection _direction = TransitionDirection::Cover;
  float _progress = 0;
  bool _playing = false;
  Ref<TransitionCurtain> _curtain;
};
