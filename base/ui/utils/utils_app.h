#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <vector>

#include "base/ui/extensions/extensions_list.h"
#include "base/ui/utils/utils_time.h"
#include "engine/core/number_text.h"
#include "engine/ui/canvas.h"

namespace Parlex::Utilities::Utils::UtilsApp {

Vec3 RotationDirection(const Quat& q);                // where it looks
Vec3 DirectionXY(const Quat& q);                      // the same, level
float DirectionToEulersYByXZ(const Vec3& direction);  // 0 to 360 degrees, 0 at +z, 90 at +x
float DirectionToEulersYByZX(const Vec3& direction);  // 0 at +x, 90 at +z

void RemoveAllChild(SceneObject& object);
int GetAppVersion();  // the second number: 1.23.4 is 23; 0 when there is none

std::string FormatNumber(double number);  // "1.50"
std::string FormatNumber(std::integral auto number) { return NumberText::Format(number, "0"); }
std::string FormatNumberSign(int64_t number);   // "+5", "-5", "+0"
std::string FormatSortNumber(int64_t number);   // 99999, 100K, 123M, 100B
std::string FormatSortNumber2(int64_t number);  // the same from 10K on

// In UTC.
int64_t CurrentTimeMiliseconds();  // since 1970
int64_t CurrentTimeSeconds();
int CurrentDateInt();  // 20260131
int CurrentTimeInt();  // 2359
UtilsTime::DateTime NowUTC();

bool InternetAvaiable();
int Clamp01Int(int value);  // 1 above 0, else 0
float Clamp01(float value);

// Converts from the world, the main camera's view (0 to 1) or the screen to a canvas. Returns zero
// without a main camera.
Vec2 WorldToUISpace(const Canvas& canvas, const Vec3& worldPos);
Vec3 WorldToCanvasPosition(const Canvas& canvas, const Vec3& worldPos);
Vec3 ViewportToCanvasPosition(const Canvas& canvas, const Vec3& viewportPos);
Vec3 ScreenToCanvasPosition(const Canvas& canvas, const Vec3& screenPos);

template <class T>
void Shuffle(std::vector<T>& array) {
  ExtensionsList::Shuffle(array);
}

}  // namespace Parlex::Utilities::Utils::UtilsApp
