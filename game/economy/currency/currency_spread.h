#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/components/mono_cached.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/raw_image.h"
#include "game/shell/save/currency_type.h"

class Text;

namespace Game {

// How the icons of one currency fly. Times in seconds, places in pixels of the screen.
class Currency_Spread_Config : public Asset {
 public:
  const Ref<SceneObject>& Prefab() const { return _prefab; }  // one icon
  const Ref<SceneObject>& VfxEnd() const { return _vfxEnd; }
  const Shared<Parlex::Audio::AudioConfig>& SfxEnd() const { return _sfxEnd; }
  const Vec3& ControlStart() const { return _controlStart; }
  const Vec3& ControlEnd() const { return _controlEnd; }
  float FadeInDuration() const { return _fadeInDuration; }
  float FadeOutDuration() const { return _fadeOutDuration; }
  float SequenceDelay() const { return _sequenceDelay; }
  float SequenceDuration() const { return _sequenceDuration; }
  float BackDuration() const { return _backDuration; }
  float BackDistance() const { return _backDistance; }
  float ScaleDuration() const { return _scaleDuration; }
  Ease ScaleEase() const { return _scaleEase; }
  float FlyDuration() const { return _flyDuration; }
  float FlyDelay() const { return _flyDelay; }
  const Curve& FlyCurve() const { return _flyCurve; }
  // When the bar begins to count.
  float ReachEndDelay() const {
    return _sequenceDelay + _scaleDuration + _backDuration + _flyDelay + _flyDuration;
  }

  void Describe(Fields& fields) override;

 private:
  Ref<SceneObject> _prefab, _vfxEnd;
  Shared<Parlex::Audio::AudioConfig> _sfxEnd;
  Vec3 _controlStart{0, 0, 0}, _controlEnd{0, 0, 0};  // of the arc, from its start and its end
  float _fadeInDuration = 0, _fadeOutDuration = 0;    // of the background
  float _sequenceDelay = 0;                           // the flight lasts at least this long
  float _sequenceDuration = 0;                        // from the first icon's start to the last's
  float _backDuration = 0, _backDistance = 0;         // the dip before the flight
  float _scaleDuration = 0;
  Ease _scaleEase = kDefaultEase;
  float _flyDuration = 0, _flyDelay = 0;
  Curve _flyCurve;
};

// Icons of a currency fly from where a reward came from to its bar, with the amount beside them.
// It plays once, on an overlay canvas, and then destroys itself.
class Currency_Spread : public MonoCached {
 public:
  const Currency_Spread_Config& Config() const { return *_config; }

  // A count below 1 means one icon for each spawn point.
  void Construct(Vec3 start, const Vec3& destination, double amount, Currency_Spread_Mode mode,
                 bool useBackground, int renderCount, bool startIsWorldPos, float itemScale);

  void Describe(Fields& fields) override;

 private:
  struct Arc {
    Vec3 controlStart, controlEnd;
  };
  Arc ArcFrom(const Vec3& start) const;

  void FadeBackground(bool isUsed);
  void FlyOneByOne(const Vec3& start, Currency_Spread_Mode mode, int count);
  void BurstAndFly(int count);
  void FinishAfterFadeOut();

  Ref<Transform> CreateItem(const Vec3& position);
  Sequence SpawnItem(const Vec3& spawnPosition, const Arc& arc);
  void PlaySpreadFly(const Ref<Transform>& item, const Vec3& burstPosition);
  void AppendFlight(const Sequence& sequence, const Ref<Transform>& item, const Vec3& start,
                    const Arc& arc);
  void Land(const Ref<Transform>& item);
  void PlayText(const Vec3& position, double amount);

  std::vector<Ref<Transform>> _spawnPoints;
  Ref<Transform> _spawnPointRoot;
  Ref<::Text> _textCount;
  Ref<CanvasGroup> _textGroup;
  Shared<Currency_Spread_Config> _config;
  float _spreadOutRadius = 250, _spreadOutBurstDuration = 0.6f;

  Ref<RawImage> _background;
  Vec3 _destination{0, 0, 0};
  float _itemScale = 1;
  Sequence _sequence, _sequenceText;
};

}  // namespace Game
