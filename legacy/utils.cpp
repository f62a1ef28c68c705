#include "legacy/utils.h"

#include "engine/core/type_registry.h"

namespace Yarnkit {

REGISTER_TYPE(GameObjectAutoDestruct, "Yarnkit.GameObjectAutoDestruct", MonoCached)
    .Callable("Destruct", &GameObjectAutoDestruct::Destruct);

void GameObjectAutoDestruct::Describe(Fields& fields) {
  fields("_delay", _delay);
  fields("_deactiveOnly", _deactiveOnly);
}

void GameObjectAutoDestruct::OnEnable() {
  _tween.Stop();
  _tween = TweenHandle::Delay(this, _delay, [this] { Destruct(); });
}

void GameObjectAutoDestruct::OnDisable() {
  eventDestruct.Raise(&Owner());
  _tween.Stop();
}

void GameObjectAutoDestruct::Destruct() {
  if (_deactiveOnly)
    Owner().SetActive(false);
  else
    Destroy(Ref<SceneObject>(&Owner()));
}

}  // namespace Yarnkit
