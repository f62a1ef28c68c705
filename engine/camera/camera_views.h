#pragma once

#include <vector>

#include "engine/camera/camera_driver.h"

// All views and drivers, in the order they were enabled.
class CameraViews {
 public:
  static void Add(CameraView& view);
  static void Remove(CameraView& view);
  static void Add(CameraDriver& driver);
  static void Remove(CameraDriver& driver);

  static void Run();  // places every view and drives the cameras by the last one
  static bool ChangedInThisFrame();
};
