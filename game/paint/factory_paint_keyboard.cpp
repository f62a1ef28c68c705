#include "game/paint/factory_paint_keyboard.h"

namespace Game {

// stand-in: settings of the painting game
const Color& Factory_PaintKeyboard::DefaultColor() { return Color::White; }
float Factory_PaintKeyboard::ResetDelay() { return 10; }
float Factory_PaintKeyboard::ResetDuration() { return 0.35f; }
Shared<Texture> Factory_PaintKeyboard::PatternAtlas() { return {}; }
Vec2 Factory_PaintKeyboard::PatternAtlasGrid() { return {1, 1}; }
int Factory_PaintKeyboard::FindPatternArraySliceByColor(const Color&) { return -1; }

}  // namespace Game
