#include "engine/core/type_registry.h"
#include "engine/tween/tween_handle.h"
#include "game/character/character_extensions.h"
#include "game/character/item/item_asset.h"
#include "game/character/skin/character_renderer.h"

// A developers' room with all weapons, and dummies to try them on.
namespace {

using namespace Game;

// A dummy that gets up again where it stood, even after its death.
class CombatDummy : public Component {
 public:
  void Describe(Fields& fields) override { fields("skin", _skin); }

  void OnStart() override {
    _character = Get<Character>();
    _character->Renderer()->LoadSkin(_skin);
    _character->EventDead().Add(this, &CombatDummy::OnDead);
    _character->EventAliveTeleport.Add(this, &CombatDummy::OnUp);
    _place = GetTransform().Position();
    _rotation = GetTransform().Rotation();
  }

 private:
  void OnDead() {
    TweenHandle::Delay(this, 2, [this] { _character->Revive(_place, _rotation); });
  }
  void OnUp() { _character->Teleport(_place, _rotation); }

  Shared<Character_Skin_Asset> _skin;
  Ref<Character> _character;
  Vec3 _place{0, 0, 0};
  Quat _rotation{1, 0, 0, 0};
};

// Gives its item to a player who walks over it.
class CombatPickup : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override {
    OptCollisionRegister::Describe(fields);
    fields("item", _item);
  }
  void OnTriggerEnterFunc(Ref<Character> character) override {
    if (character->IsPlayer()) _item->UnlockAndEquipThisMinigame();
  }

 private:
  Shared<Item_Asset> _item;
};

REGISTER_TYPE(CombatDummy, "CombatDummy", Component);
REGISTER_TYPE(CombatPickup, "CombatPickup", MonoCached);

}  // namespace
