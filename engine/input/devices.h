#pragma once

#include "engine/input/input_picture.h"

// Feeds the window's events and the state of the devices into the InputPicture.
class Devices {
 public:
  static InputPicture& Picture();
  static void Poll();
  static const std::string& ReadText();  // see Input::TypedText
  // Moves the motors of the first game pad, 0 to 1. False without one.
  static bool Rumble(float strength, int milliseconds);
  static bool HaveGamePads();  // the run looks for them at all
};
