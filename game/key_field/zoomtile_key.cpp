/*
 * Shows a single key with its letter and colours, and plays its press animation forwards when the
 * player steps on it and backwards when the player leaves. Baking stores the values and then
 * applies them; enabling the key applies the stored values again. They reach the renderers through
 * property blocks, so the shared materials stay unchanged.
 */
#include "game/key_field/zoomtile_key.h"

#include "base/core/optimize/script_lookup.h"
#include "base/ui/animation/animation_sequence.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(ZTL_Key, "Game.ZTL_Key", MonoCached);

void ZTL_Key::Describe(Fields& fields) {
  fields("_pressAnimation", _pressAnimation);
  fields("_renderer", _renderer);
  fields("_alphabetRenderer", _alphabetRenderer);
  fields("_letterColor", _letterColor);
  fields("_grantedColor", _grantedColor);
  fields("_charIndex", _charIndex);
}

int ZTL_Key::KeyToIndex(std::string_view letter) {
  size_t place = 0;
  // Only the first character counts, in either case: "c" gives 2. Empty text is read as A, so
  // index 0 does not prove that a letter was given.
  char32_t sign = letter.empty() ? U'A' : Utf8::ToUpper(Utf8::Next(letter, place));
  return sign >= U'A' && sign <= U'Z' ? static_cast<int>(sign - U'A') : 0;
}

void ZTL_Key::Bake(std::string_view letter, const Color& color) {
  _grantedColor = color;
  _charIndex = KeyToIndex(letter);
  Apply();
}

void ZTL_Key::Apply() {
  ApplyColorPropertyBlock();
  ApplyAlphabetPropertyBlock(_charIndex);
}

static bool IsPlayer(const Ref<Collider>& collider) {
  auto character = Parlex::OptScriptLookup::TryFindFirst<Character>(collider);
  return character && character->IsPlayer();
}

void ZTL_Key::OnTriggerEnter(const Contact& contact) {
  if (_pressAnimation && IsPlayer(contact.other)) _pressAnimation->sequence().PlayForward();
}

void ZTL_Key::OnTriggerExit(const Contact& contact) {
  if (_pressAnimation && IsPlayer(contact.other)) _pressAnimation->sequence().PlayBackwards();
}

void ZTL_Key::ApplyColorPropertyBlock() {
  static const int kBaseColor = ShaderProperty::Id("_BaseColor"),
                   kColor = ShaderProperty::Id("_Color");
  if (!_renderer) return;
  // The material is only asked which colour property it has; the colour itself goes into this
  // renderer's block.
  Shared<Material> material = _renderer->SharedMaterial();
  PropertyBlock block = _renderer->Block();
  block.SetColor(material && material->Has(kBaseColor) ? kBaseColor : kColor, _grantedColor);
  _renderer->SetBlock(std::move(block));
}

void ZTL_Key::ApplyAlphabetPropertyBlock(int letter) {
  static const int kCharIndex = ShaderProperty::Id("_CharIndex"),
                   kLetterColor = ShaderProperty::Id("_LetterColor");
  if (!_alphabetRenderer) return;
  // Starts from the present block, so other properties in it are kept.
  PropertyBlock block = _alphabetRenderer->Block();
  // KeyToIndex stays within 25, but _charIndex is also a described field and can hold other
  // numbers.
  block.SetFloat(kCharIndex, static_cast<float>(std::clamp(letter, 0, 63)));
  block.SetColor(kLetterColor, _letterColor);
  _alphabetRenderer->SetBlock(std::move(block));
}

}  // namespace Game
