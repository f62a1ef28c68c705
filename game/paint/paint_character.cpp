#include "game/paint/paint_character.h"

namespace Game {

// stand-in: ink and earnings of the painting game
Color PKB_Character::Ink() const { return Color::Clear; }
bool PKB_Character::HasInk() const { return false; }
void PKB_Character::ConsumeInk(int) {}
void PKB_Character::AddEarning(int) {}

}  // namespace Game
