/*
 * Registers the component and answers each fade request with false, so a caller learns that no
 * fade has begun. The other calls leave the platform as it is.
 */
#include "game/side/platform/platform_fade.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(PlatformFade, "Game.PlatformFade", Parlex::MonoCached);

// stand-in: fading platforms
bool PlatformFade::AllowsCollisionFade() const { return false; }
bool PlatformFade::TryFade(float, float, float) { return false; }
void PlatformFade::Rebind(const Ref<MeshRenderer>&) {}
void PlatformFade::CopyConfigFrom(const PlatformFade&) {}
void PlatformFade::SetFadeRedirect(std::function<void(float, float, float)>) {}

}  // namespace Game
