#pragma once

#include "base/core/components/mono_base.h"
#include "engine/render/sprite.h"
#include "engine/render/texture.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/raw_image.h"

namespace Parlex {

// A flip-book: shows its frames one after another on the first Picture of its object or below,
// starting over at every enable. The older library has it with another base class.
template <class Base, class Picture, class Frame>
class FrameAnimation : public Base {
 public:
  // Built when there is none. Without frames or with a frame rate of 0 it is empty: a still image.
  Sequence sequence() {
    if (!_sequence.IsAlive()) BuildSequence();
    return _sequence;
  }
  void SetFrame(int frameIndex) {
    if (!_picture || frameIndex < 0 || frameIndex >= FrameCount()) return;
    if constexpr (requires { _picture->SetTexture(_frames[0]); })
      _picture->SetTexture(_frames[static_cast<size_t>(frameIndex)]);
    else
      _picture->SetSprite(_frames[static_cast<size_t>(frameIndex)]);
  }

  void Describe(Fields& fields) override {
    fields("_frames", _frames);
    fields("_fps", _fps);
    fields("_loopCount", _loopCount);
    fields("_loopType", _loopType);
  }
  void OnCreate() override {
    _picture = this->template GetInChildren<Picture>();
    sequence();
  }
  void OnEnable() override {
    Base::OnEnable();
    _sequence.Restart();
    SetFrame(0);
  }
  void OnDisable() override {
    Base::OnDisable();
    _sequence.Pause();
  }
  void OnDestroy() override { _sequence.Kill(); }

 protected:
  int FrameCount() const { return static_cast<int>(_frames.size()); }
  virtual void OnSequenceBuilt(const Sequence&, float /*secondsPerFrame, 0: a still image*/) {}

 private:
  // The frame depends only on the position on the time line, so it can run backwards, too.
  void BuildSequence() {
    _sequence = Sequence::Make(this);
    float secondsPerFrame = _fps > 0 ? 1 / static_cast<float>(_fps) : 0;
    float end = static_cast<float>(_frames.size());
    if (secondsPerFrame > 0 && end > 0)
      _sequence.Append(Tween::Value(this, 0.0f, end, end * secondsPerFrame, [this](float at) {
                         ShowFrameAt(at);
                       }).SetEase(Ease::Linear));
    OnSequenceBuilt(_sequence, secondsPerFrame);
    // Pictures can't be added up from round to round, so Incremental plays like Restart.
    TweenLoop loop = _loopType == TweenLoop::Yoyo ? TweenLoop::Yoyo : TweenLoop::Restart;
    _sequence.SetLoops(_loopCount, loop).SetAutoKill(false);
  }
  void ShowFrameAt(float at) {
    constexpr float kRounding = 0.001f;
    SetFrame(std::min(static_cast<int>(at + kRounding), FrameCount() - 1));
  }

  std::vector<Shared<Frame>> _frames;
  int _fps = 30;
  int _loopCount = 0;
  TweenLoop _loopType = TweenLoop::Restart;

  Ref<Picture> _picture;
  Sequence _sequence;
};

class SpriteRendererAnimated : public FrameAnimation<MonoBase, SpriteRenderer, Sprite> {};
class UIRawImageAnimated : public FrameAnimation<MonoBase, RawImage, Texture> {};

class UIImageAnimated : public FrameAnimation<MonoBase, Image, Sprite> {
 public:
  Event<> OnStart, OnStop;
  Event<> OnRewind;            // back at the first frame; loses its handlers at every disable
  Event<int, int> OnAnimated;  // after each frame: its number from 1, and how many there are

  // Plays once backwards from the last frame, then switches the object off.
  void PlayReverse();
  void OnDisable() override;

 protected:
  void OnSequenceBuilt(const Sequence& built, float secondsPerFrame) override;

 private:
  bool _isJumping = false;  // to the last frame, without raising the event
};

// Marks a sprite whose size is fitted while it is authored.
class SpriteRendererFitSize : public Component {};

}  // namespace Parlex
