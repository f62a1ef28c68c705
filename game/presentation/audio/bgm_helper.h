#pragma once

namespace Game {

class BGMHelper {
 public:
  // stand-in: background music
  static void Stop(float /*fadeTime*/) {}
};

}  // namespace Game
