/*
 * Sends the held item flying at a target, or fires it, and decides whether the ordinary blow still
 * follows. TryThrowOrShootEquippedItem picks a target from those the swing reached and branches on
 * the item's type. The thrown object is a copy or a pooled one, while the held item is only hidden
 * and shown again after a wait based on _cooldown. Both throws are coroutines, so the held item
 * can be gone or swapped by the time they resume.
 */
#include "base/ui/extensions/extensions_game_object.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character_extensions.h"
#include "game/character/item/item_activator.h"
#include "game/character/item/item_throw_linear.h"
#include "game/character/item/item_throw_parabola.h"

namespace Game {

// A banana takes the place of the blow, unless its model lacks Item_Throw_Parabola. A linear throw
// returns false, so it does not replace the blow, even when there is no model to throw.
bool Character_Attack::TryThrowOrShootEquippedItem(const Swing& swing, const Characters& reached) {
  Shared<Item_Info> equipped = Character_Extensions::GetEquippedItem(Character());
  if (!equipped || !IsRangedThrow(equipped->Type())) return false;
  Ref<Item_Activator> items = Character_Extensions::ItemActivator(Character());
  Ref<Item> held = items ? items->Equipped() : nullptr;
  Ref<Game::Character> target = SelectThrowTarget(swing, reached);

  if (equipped->Type() == Item_Type::ThrowBanana) {
    // Without a model in the hand there is nothing to throw, and no blow either.
    if (!held) return true;
    if (!held->Get<Item_Throw_Parabola>()) return false;
    ThrowParabola(held, target);
    return true;
  }
  if (equipped->Type() == Item_Type::Gun_Electric) {
    if (held) held->Attack(Character(), target);
    return !held;
  }
  ThrowEquippedLinear(held, target);
  return false;
}

// Returns the target most directly in front; of two in one line, the nearer one.
Ref<Character> Character_Attack::SelectThrowTarget(const Swing& swing, const Characters& reached) {
  constexpr float kSameFront = 1e-6f;
  Ref<Game::Character> best;
  float bestFront = 0, bestDistance = 0;
  for (const Ref<Game::Character>& character : reached) {
    if (!character) continue;
    Vec3 way = character->GetTransform().Position() - swing.origin;
    way.y = 0;
    float distance = SquaredLength(way);
    // Somebody within a centimetre on the ground has no usable direction and is passed over.
    if (distance <= 0.0001f) continue;
    // While the swing looks straight up or down everybody scores 0, so the nearest one wins.
    float front = swing.canCheckFrontDot ? glm::dot(swing.forward, Normalized(way)) : 0;
    bool isSame = std::abs(front - bestFront) <= kSameFront;
    // The first candidate is taken whatever its angle, even from behind. After that 0.9 beats 0.7
    // at any distance, and of two at 0.9 with squared distances 16 and 9 the second wins.
    if (best && front <= bestFront && !(isSame && distance < bestDistance)) continue;
    best = character;
    bestFront = front;
    bestDistance = distance;
  }
  return best;
}

// A copy of the held item in the same pose, belonging to nobody.
static Ref<SceneObject> CopyFromHand(const Item& held) {
  // Created under the same parent as the held item and only then detached, so that it starts from
  // the hand but no longer moves with it.
  Ref<SceneObject> copy =
      ExtensionsGameObject::Create(Ref<SceneObject>(&held.Owner()), held.GetTransform().Parent());
  copy->GetTransform().SetParent(nullptr);
  copy->SetActive(true);  // the hand may still be empty from the throw before
  return copy;
}

// A cooldown of 0 still waits 0.01 s, which keeps hiding and showing apart.
Wait Character_Attack::UntilInHandAgain() const { return WaitSeconds(std::max(_cooldown, 0.01f)); }

// Shows the thrown item in the hand again, unless the character holds something else by now.
void Character_Attack::ShowAgain(const Ref<Item>& held) {
  Shared<Item_Info> equipped = Character_Extensions::GetEquippedItem(Character());
  if (held && held->Config() && equipped && equipped->Name() == held->Config()->ID())
    held->Owner().SetActive(true);
}

// held must exist and carry Item_Throw_Parabola; the caller checks both.
Task<> Character_Attack::ThrowParabola(Ref<Item> held, Ref<Game::Character> target) {
  Ref<SceneObject> thrown = CopyFromHand(*held);
  held->Owner().SetActive(false);
  thrown->Get<Item_Throw_Parabola>()->Launch(Character(), target);
  co_await UntilInHandAgain();
  ShowAgain(held);
}

Task<> Character_Attack::ThrowEquippedLinear(Ref<Item> held, Ref<Game::Character> target) {
  if (!held) co_return;
  Ref<Item_Throw_Linear> own = held->Get<Item_Throw_Linear>();
  Ref<Parlex::PoolPrefabItem> pooled =
      own && own->Pool() ? Parlex::PoolPrefabGlobal::Get(own->Pool()) : nullptr;
  Ref<SceneObject> thrown = pooled ? Ref<SceneObject>(&pooled->Owner()) : CopyFromHand(*held);
  const Transform& hand = held->GetTransform();
  // A pooled object does not come from the hand, so the pose is set here for both sources.
  thrown->GetTransform().SetPositionAndRotation(hand.Position(), hand.Rotation());

  Ref<Item_Throw_Linear> flying = thrown->Get<Item_Throw_Linear>();
  // Nothing has been hidden yet, so giving up here leaves the item in the hand.
  if (!flying) {
    Destroy(thrown);
    co_return;
  }
  held->Owner().SetActive(false);
  Shared<Item_Info_Weapon> weapon = held->Config() ? held->Config()->WeaponInfo() : nullptr;
  flying->Init(Character(), target ? &target->GetTransform() : nullptr, weapon ? weapon->Range : 0);
  co_await UntilInHandAgain();
  ShowAgain(held);
}

}  // namespace Game
