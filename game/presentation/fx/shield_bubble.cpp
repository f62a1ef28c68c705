/*
 * Takes a bubble from the shared pool when a character needs one and gives it back afterwards,
 * with _shown telling which state holds.
 */
#include "game/presentation/fx/shield_bubble.h"

#include "base/core/pool/pool_prefab.h"
#include "game/presentation/fx/factory_pool.h"

namespace Game {

void ShieldBubble::Show(Transform& wearer, bool isOn) {
  constexpr Vec3 kPlace{0, 0.7f, 0};
  const Shared<Parlex::PoolPrefabConfig>& pool = Factory_Pool::FxShield();
  if (isOn == static_cast<bool>(_shown)) return;
  if (!isOn) return Parlex::PoolPrefabGlobal::Release(pool, std::exchange(_shown, nullptr));
  const Ref<Parlex::PoolPrefabItem> bubble = Parlex::PoolPrefabGlobal::Get(pool);
  // _shown stays empty here, so the next call with isOn tries again.
  if (!bubble) return;
  _shown = &bubble->Owner();
  Transform& place = _shown->GetTransform();
  place.SetParent(&wearer, false);
  // A pooled bubble may still have the pose from its last use.
  place.SetLocalPosition(kPlace);
  place.SetLocalRotation(Quat(1, 0, 0, 0));
  place.SetLocalScale(Vec3(1));
}

}  // namespace Game
