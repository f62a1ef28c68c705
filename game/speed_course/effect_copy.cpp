/*
 * Spawns an unrotated copy of an effect, activates it and schedules its removal.
 */
#include "game/speed_course/effect_copy.h"

#include "base/ui/extensions/extensions_game_object.h"

namespace Game {

void PlayEffect(const Ref<SceneObject>& effect, const Vec3& position, float seconds, float scale) {
  if (!effect) return;
  Ref<SceneObject> copy = ExtensionsGameObject::Create(effect, position, Quat(1, 0, 0, 0));
  // At 1 the copy keeps the scale it was created with.
  if (scale != 1) copy->GetTransform().SetLocalScale(Vec3(scale));
  copy->SetActive(true);
  Destroy(copy, seconds);
}

}  // namespace Game
