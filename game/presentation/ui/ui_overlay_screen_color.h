#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/ui/image.h"

namespace Game {

// A tint over the whole screen that eases towards the last one requested.
class UI_Overlay_ScreenColor : public Parlex::MonoSingleton<UI_Overlay_ScreenColor> {
 public:
  void SetTint(const Color& color, float intensity);  // 0 to 1; the colour's own alpha is ignored
  void SetByProximity(const Color& color, float proximity) { SetTint(color, proximity); }
  void Clear() { _target = Color::Clear; }

  // The same; without an overlay nothing happens.
  static void SetTintStatic(const Color& color, float intensity);
  static void SetByProximityStatic(const Color& color, float proximity) {
    SetTintStatic(color, proximity);
  }
  static void ClearStatic();

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;

 private:
  Ref<Image> _overlayImage;  // the first one below unless set
  float _maxAlpha = 0.8f;
  float _lerpSpeed = 8;  // a second
  Color _current = Color::Clear, _target = Color::Clear;
};

}  // namespace Game
