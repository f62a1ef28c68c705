#pragma once

#include <string>

#include "engine/core/fields.h"

// Facts about the machine. A file given at the start, or a test, can fill them.
struct DeviceFacts {
  std::string version;                       // of the game
  std::string identifier = "keyfield.game";  // of the game, in shops and reports
  std::string model;
  bool isMobile = false;
  std::string language;  // "en", "pt-BR"
  std::string timeZone;  // "Europe/Berlin"
  bool isNetworkReachable = true;
  std::string graphicsName;
  int systemMemory = 0;  // megabytes
  bool hasCompute = false;
  bool hasInstancing = true;
  int screenWidth = 1280, screenHeight = 720;
  Rect safeArea{0, 0, 0, 0};  // empty: the whole screen
  int orientation = 3;        // 1 portrait, 2 upside down, 3 landscape left, 4 right, 5 flat
  float dotsPerInch = 96;
  float refreshRate = 60;  // 0: unknown

  void Describe(Fields& fields);
};

class DeviceInfo {
 public:
  static const DeviceFacts& Facts();
  static DeviceFacts& Change();
  // A supplied profile wins over what the engine finds out by itself.
  static bool IsSupplied();
  static void Supply(const DeviceFacts& facts);
  // Takes over what a file says; other facts stay. False when it cannot be read.
  static bool Read(const std::string& path);
  static Rect SafeArea();  // in pixels from the bottom left
};
