/*
 * Places an effect's icon and its seconds over a character after the frame's other movement. The
 * place it was authored at, relative to the character, is measured once and then reused in each
 * late update, raised for tall figures and lowered for lying ones. ShowEffect writes just the time
 * it is given, so a countdown needs a new call for each step.
 */
#include "game/character/parts/character_ui.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"

namespace Game {

REGISTER_TYPE(Character_UI, "Game.Character_UI", MonoCached);

constexpr float kLowOverWhoLies = 0.45f;  // of its height over a standing character
constexpr float kAboveHats = 0.14f;

void Character_UI::Describe(Fields& fields) {
  fields("_icon", _icon);
  fields("_txtDesc", _txtDesc);
  fields("_iconBurn", _iconBurn);
  fields("_iconFreeze", _iconFreeze);
  fields("_iconPoison", _iconPoison);
}

void Character_UI::OnCreate() {
  InitOffset();
  HideEffect();
}

// Measured once, before the first late update moves this object. OnLateUpdate tries again in case
// there was no character yet at OnCreate.
void Character_UI::InitOffset() {
  if (!_offset && Character())
    _offset = GetTransform().Position() - Character()->GetTransform().Position();
}

Shared<Sprite> Character_UI::GetIcon(Effect_Type type) const {
  switch (type) {
    case Effect_Type::Burning: return _iconBurn;
    case Effect_Type::Freeze: return _iconFreeze;
    case Effect_Type::Poison: return _iconPoison;
    case Effect_Type::None: break;
  }
  return {};
}

void Character_UI::ShowEffect(Effect_Type type, float seconds) {
  Shared<Sprite> icon = GetIcon(type);
  if (!_icon || !_txtDesc || !icon) return;
  _icon->SetSprite(icon);
  _icon->Owner().SetActive(true);
  // Rounds up, so 2.1 seconds read "3s" and the last half second still "1s"; a negative time reads
  // "0s".
  _txtDesc->SetContent(std::to_string(ToInt(std::ceil(std::max(seconds, 0.0f)))) + "s");
  _txtDesc->Owner().SetActive(true);
}

void Character_UI::HideEffect() {
  if (_icon) _icon->Owner().SetActive(false);
  if (_txtDesc) _txtDesc->Owner().SetActive(false);
}

void Character_UI::FadeWith(const Character_Skin& figure) {
  _icon->SetAlpha(figure.NearAlpha());
  _txtDesc->SetAlpha(figure.NearAlpha());
}

void Character_UI::OnLateUpdate() {
  InitOffset();
  if (!_offset) return;
  Ref<Character_Renderer> renderer = Character()->Renderer();
  Ref<Character_Skin> skin = renderer ? renderer->Skin() : nullptr;
  const bool lies = skin && skin->IsRagdollActive();
  const Transform& followed = lies ? skin->RagdollCameraFollower() : Character()->GetTransform();
  Vec3 offset = *_offset * (lies ? kLowOverWhoLies : 1);
  if (skin && skin->Renderer() && !lies) {
    // The top of the figure in metres: bounds up to 1.9 at a scale of 1.2 give 2.28, so an
    // authored height of 2 is raised to 2.42.
    const float height =
        skin->Renderer()->LocalBounds().Max().y * skin->GetTransform().WorldScale().y;
    offset.y = std::max(offset.y, height + kAboveHats);
  }
  GetTransform().SetPosition(followed.Position() + offset);
  // The icon is hidden in OnCreate and shown again by ShowEffect just when the text is set too, so
  // FadeWith can use both unchecked.
  if (skin && _icon && _icon->Owner().ActiveSelf()) FadeWith(*skin);
}

}  // namespace Game
