/*
 * Registers the sequence component and makes Play and Restart callable by name.
 */
#include "legacy/animation_sequence.h"

#include "engine/core/type_registry.h"

namespace Yarnkit {

REGISTER_TYPE(AnimationSequence, "Yarnkit.AnimationSequence", MonoCached)
    .Callable("Play", &AnimationSequence::Play)
    .Callable("Restart", &AnimationSequence::Restart);

}  // namespace Yarnkit
