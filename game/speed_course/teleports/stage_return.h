#pragma once

#include "engine/core/ref.h"

namespace Parlex {
class Popup;
}

namespace Game {

// Closes the popup in which a place was chosen, then puts the player there: the start of the world
// is checkpoint 0. Without a popup it happens at once.
void CloseAndReturnTo(const Ref<Parlex::Popup>& popup, int checkpoint);

}  // namespace Game
