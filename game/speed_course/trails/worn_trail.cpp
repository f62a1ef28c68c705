/*
 * Holds at most one trail object and uses _owner to tell a borrowed one from one it created.
 */
#include "game/speed_course/trails/worn_trail.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "game/speed_course/trails/trail_provider.h"

namespace Game {

void WornTrail::Show(const Shared<ZTL_Trail_Asset>& trail, Transform& wearer, const Vec3& place,
                     const Ref<Trail_Provider>& provider) {
  Drop();
  if (provider && provider->TryGetVisual(trail, _picture)) {
    _owner = provider;
    _owner->Activate(_picture);
  } else if (trail && trail->Prefab()) {
    _picture = ExtensionsGameObject::Create(trail->Prefab(), &wearer);
    _picture->GetTransform().SetLocalPosition(place);
  }
}

void WornTrail::Clear() { Trail_Provider::Clear(_picture); }

void WornTrail::Drop() {
  // A ready trail belongs to the character and is only hidden; a created one is destroyed.
  if (_owner)
    _owner->Deactivate(_picture);
  else if (_picture)
    Destroy(_picture);
  // With both reset, a second Drop does nothing, as when Character_Trail::Load drops before Show.
  _picture = nullptr;
  _owner = nullptr;
}

}  // namespace Game
