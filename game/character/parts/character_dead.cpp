/*
 * Swaps the player's figure for an exploding copy at death and brings the figure back on revival
 * or when teleported alive. The copy in _objRagdoll also serves as the sign that a skin loaded
 * meanwhile must stay hidden.
 */
#include "game/character/parts/character_dead.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/parts/character_ragdoll.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"

namespace Game {

REGISTER_TYPE(Character_Dead, "Game.Character_Dead", MonoCached);

void Character_Dead::OnStart() {
  if (!Character()) return;
  Character()->EventDead().Add(this, &Character_Dead::OnDead);
  Character()->EventRevive().Add(this, &Character_Dead::OnBack);
  Character()->EventAliveTeleport.Add(this, &Character_Dead::OnBack);
  if (Character()->Renderer())
    Character()->Renderer()->EventSkinLoaded.Add(this, &Character_Dead::OnSkinLoaded);
}

Ref<SceneObject> Character_Dead::RagdollPrefab() {
  Ref<Character_Renderer> renderer = Character() ? Character()->Renderer() : nullptr;
  if (!renderer || !renderer->Skin()) return {};
  // This is the live figure in the scene, so hiding it hides the character itself.
  return &renderer->Skin()->Owner();
}

void Character_Dead::OnDead() {
  Ref<SceneObject> figure = RagdollPrefab();
  if (!IsPlayer() || !figure) return;
  if (figure->GetInChildren<Character_Ragdoll>(true)) {
    // The copy is made before the figure is hidden and gets the same parent. A figure without a
    // ragdoll is just hidden.
    _objRagdoll = ExtensionsGameObject::Create(figure, Ref(figure->GetTransform().Parent()));
    _objRagdoll->SetActive(true);
    _objRagdoll->GetInChildren<Character_Ragdoll>(true)->Explode();
  }
  figure->SetActive(false);
}

void Character_Dead::OnSkinLoaded(Ref<Character_Skin> skin) {
  if (_objRagdoll && skin) skin->Owner().SetActive(false);
}

void Character_Dead::OnBack() {
  if (Ref<SceneObject> figure = RagdollPrefab()) figure->SetActive(true);
  // The reference is cleared too, or OnSkinLoaded would go on hiding new figures.
  if (_objRagdoll) Destroy(std::exchange(_objRagdoll, nullptr));
  if (_objVfx) Destroy(_objVfx);
}

}  // namespace Game
