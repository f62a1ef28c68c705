/*
 * Wraps log text in rich-text colour tags and formats the place of a call.
 */
#include "base/core/debug/parlex_debug.h"

namespace Parlex {
namespace {

std::string Tagged(const std::string& text, const Color& color) {
  return "<color=" + color.WithAlpha(1).ToHex() + ">" + text + "</color>";
}

}  // namespace

std::string ParlexDebug::Coloured(std::string text, const Color& color) {
  Color off = color - Color::White;
  // Squared distance from white, alpha included: red is off by 0, -1, -1, 0, giving 2, so it is
  // tagged.
  bool isWhite = off.r * off.r + off.g * off.g + off.b * off.b + off.a * off.a < 1e-10f;
  return isWhite ? text : Tagged(text, color);
}

std::string ParlexDebug::GetCallerLog(const Place& place, const Color& color) {
  std::string file = place.file;
  // Without a slash, rfind gives npos, and adding 1 wraps to 0, so nothing is erased.
  file.erase(0, file.rfind('/') + 1);
  return Tagged("[Caller] " + file + ":" + std::to_string(place.line) + " :: " + place.function,
                color);
}

}  // namespace Parlex
