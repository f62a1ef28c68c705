#include "game/character/skin/character_renderer.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "game/character/skin/character_skin.h"

namespace Game {

REGISTER_TYPE(Character_Renderer, "Game.Character_Renderer", MonoCached);

void Character_Renderer::LoadSkin(const Shared<Character_Skin_Asset>& config) {
  if (!config || !config->ReferencePrefab()) return;
  if (_skin) Destroy(Ref<SceneObject>(&_skin->Owner()));
  _skinAsset = config;
  const Ref<Transform> root = _renderer ? _renderer : Ref<Transform>(&GetTransform());
  Ref<SceneObject> figure = ExtensionsGameObject::Create(config->ReferencePrefab(), root);
  _skin = figure->Get<Character_Skin>();
  if (!_skin) _skin = figure->Add<Character_Skin>();
  figure->GetTransform().SetLocalPosition({0, 0, 0});
  figure->GetTransform().SetLocalRotation({1, 0, 0, 0});
  EventSkinLoaded.Raise(_skin);
}

void Character_Renderer::TryAttachSkin() {
  if (!_skin || !_renderer || _skin->GetTransform().Parent() == _renderer.Get()) return;
  Transform& figure = _skin->GetTransform();
  figure.SetParent(_renderer.Get(), false);
  figure.SetLocalPosition({0, 0, 0});
  figure.SetLocalRotation({1, 0, 0, 0});
  figure.SetLocalScale({1, 1, 1});
}

}  // namespace Game
