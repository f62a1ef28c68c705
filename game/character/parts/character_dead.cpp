#include "game/character/parts/character_dead.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"

namespace Game {

REGISTER_TYPE(Character_Dead, "Game.Character_Dead", MonoCached);

void Character_Dead::OnStart() {
  if (!Character()) return;
  Character()->EventDead().Add(this, &Character_Dead::OnDead);
  Character()->EventRevive().Add(this, &Character_Dead::OnBack);
  Character()->EventAliveTeleport.Add(this, &Character_Dead::OnBack);
}

// stand-in: the figure that flies apart
void Character_Dead::OnDead() {
  if (!IsPlayer() || !Character()->Renderer() || !Character()->Renderer()->Skin()) return;
  Character()->Renderer()->Skin()->Owner().SetActive(false);
}

void Character_Dead::OnBack() {
  if (Character()->Renderer() && Character()->Renderer()->Skin())
    Character()->Renderer()->Skin()->Owner().SetActive(true);
}

}  // namespace Game
