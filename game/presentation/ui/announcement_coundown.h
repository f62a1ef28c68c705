#pragma once

#include "base/ui/animation/animation_sequence.h"
#include "engine/audio/audio_source.h"
#include "engine/core/task.h"

class Text;

namespace Game {

// 3, 2, 1, "GO!", a second each.
class Announcement_Coundown : public Component {
 public:
  Task<> Countdown();            // done when it has hidden itself
  void Start() { Countdown(); }  // for scenes, which call it by the name "Countdown"

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnSoundVolume(const float& volume);

  Ref<Parlex::AnimationSequence> _animCountdown, _animEnd;  // for each digit, and for the end
  Ref<Text> _txtCountdown;
  Ref<AudioSource> _audio;  // optional
};

}  // namespace Game
