#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/physics/contact.h"
#include "engine/render/renderer.h"

namespace Parlex {
class AnimationSequence;
}

namespace Game {

// A single key: the model that every field is baked from, and a key that stands alone.
class ZTL_Key : public MonoCached, public IContactReceiver {
 public:
  Ref<MeshRenderer> BaseRenderer() const { return _renderer.As<MeshRenderer>(); }
  Ref<MeshRenderer> AlphabetRenderer() const { return _alphabetRenderer.As<MeshRenderer>(); }

  void Bake(std::string_view letter, const Color& color);
  void Apply();  // shows letter and colour through property blocks
  // "a" to "z" give 0 to 25, everything else 0.
  static int KeyToIndex(std::string_view letter);

  void Describe(Fields& fields) override;
  void OnEnable() override { Apply(); }
  // Only the player presses it.
  void OnTriggerEnter(const Contact& contact) override;
  void OnTriggerExit(const Contact& contact) override;

 private:
  void ApplyColorPropertyBlock();
  void ApplyAlphabetPropertyBlock(int letter);

  Ref<Parlex::AnimationSequence> _pressAnimation;
  Ref<Renderer> _renderer;
  Ref<Renderer> _alphabetRenderer;
  Color _letterColor = Color::White;
  Color _grantedColor = Color::White;
  int _charIndex = 0;
};

}  // namespace Game
