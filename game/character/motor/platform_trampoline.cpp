/*
 * Shows and sounds the bounce of a trampoline. The values for the throw are only loaded here and
 * handed out by getters, while TriggerBounce plays a random sound and presses the pad down and up
 * again. It relies on the rest position that OnCreate stores.
 */
#include "game/character/motor/platform_trampoline.h"

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(Platform_Trampoline, "Game.Platform_Trampoline", MonoCached);

void Platform_Trampoline::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("Mode", _mode);
  fields("Multiplier", _multiplier);
  fields("ExactHeight", _exactHeight);
  fields("MinFallToActivate", _minFallToActivate);
  fields("_sfxBounce", _sfxBounce);
  fields("_root", _root);
  fields("_pressDepth", _pressDepth);
  fields("_pressDuration", _pressDuration);
}

void Platform_Trampoline::OnCreate() {
  OptCollisionRegister::OnCreate();
  if (_root) _original = _root->LocalPosition();
}

void Platform_Trampoline::TriggerBounce(const Ref<Character>& character) {
  if (!_sfxBounce.empty()) {
    const Transform& place = character ? character->GetTransform() : GetTransform();
    Parlex::Audio::AudioManager::Play(ExtensionsList::GetRandom(_sfxBounce), place.Position());
  }
  if (!_root) return;
  // A bounce may come while the last one still plays. Both moves aim at places derived from
  // _original, so the pad can't drift however often it is interrupted.
  _sequence.Kill();
  _sequence = Sequence::Make(this);
  // With the default values it sinks 0.2 in 0.1 s, waits 0.05 s and rises in 0.1 s.
  _sequence.Append(Tween::LocalMove(_root, _original - kUp * _pressDepth, _pressDuration)
                       .SetEase(Ease::OutQuad));
  _sequence.AppendInterval(0.05f);
  _sequence.Append(Tween::LocalMove(_root, _original, _pressDuration).SetEase(Ease::OutBack));
}

}  // namespace Game
