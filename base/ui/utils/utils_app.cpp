/*
 * Gathers small helpers for directions, number texts, the app version, UTC time and positions on a
 * canvas. The angle functions share ToFullCircle() and the short number texts share FormatShort().
 * The date and time numbers come from one UTC clock, so they don't follow the local time zone.
 * World and screen positions are first turned into shares of the view and then scaled to the
 * canvas, except in WorldToUISpace(), which goes through screen pixels.
 */
#include "base/ui/utils/utils_app.h"

#include "base/ui/extensions/extensions_transform.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/utf8.h"
#include "engine/render/camera.h"
#include "engine/render/window.h"
#include "engine/scene/device_info.h"

namespace Parlex::Utilities::Utils::UtilsApp {
namespace {

// atan2 gives -180 to 180 degrees; the negative half moves up by a full turn, so -90 becomes 270.
float ToFullCircle(float radians) {
  float degrees = radians * kRadiansToDegrees;
  return degrees < 0 ? degrees + 360 : degrees;
}

// Thousands are only used as a unit from ten or a hundred of them on; so are millions and billions.
std::string FormatShort(int64_t number, int64_t fromThousands) {
  // Negative numbers end here too and are written in full. With 100 for fromThousands, 99999 stays
  // whole, while 123999 is cut to 123 thousands, not rounded.
  if (number < fromThousands * 1000) return FormatNumber(number);
  if (number < fromThousands * 1000000) return FormatNumber(number / 1000) + "K";
  if (number < fromThousands * 1000000000) return FormatNumber(number / 1000000) + "M";
  return FormatNumber(number / 1000000000) + "B";
}

}  // namespace

Vec3 RotationDirection(const Quat& q) { return q * kForward; }

// The result isn't normalized: a direction tilted by 45 degrees keeps a length of about 0.707.
Vec3 DirectionXY(const Quat& q) {
  Vec3 direction = RotationDirection(q);
  return {direction.x, 0, direction.z};
}

// Measured from +z towards +x, so {1, 0, 0} gives 90. The ZX variant starts at +x and gives 0 for
// it.
float DirectionToEulersYByXZ(const Vec3& direction) {
  return ToFullCircle(std::atan2(direction.x, direction.z));
}
float DirectionToEulersYByZX(const Vec3& direction) {
  return ToFullCircle(std::atan2(direction.z, direction.x));
}

void RemoveAllChild(SceneObject& object) {
  ExtensionsTransform::DestroyChildren(object.GetTransform());
}

// Returns the second part of the version: 25 for "1.25.3". If it is missing, not a whole number or
// too large for an int, the error is logged and the result is 0.
int GetAppVersion() {
  const std::string& version = DeviceInfo::Facts().version;
  std::vector<std::string_view> parts = Utf8::Split(version, '.');
  std::optional<int64_t> number;
  if (parts.size() > 1) number = NumberText::ParseWhole(parts[1]);
  if (number && std::in_range<int>(*number)) return static_cast<int>(*number);
  Log::Error("the version \"" + version + "\" has no second number");
  return 0;
}

std::string FormatNumber(double number) { return NumberText::Format(number, "0.00"); }

// Zero gets a plus; a negative number brings its own sign.
std::string FormatNumberSign(int64_t number) {
  return (number < 0 ? "" : "+") + FormatNumber(number);
}

std::string FormatSortNumber(int64_t number) { return FormatShort(number, 100); }
std::string FormatSortNumber2(int64_t number) { return FormatShort(number, 10); }

int64_t CurrentTimeMiliseconds() { return Clock::UtcMilliseconds(); }
int64_t CurrentTimeSeconds() { return Clock::UtcSeconds(); }

// Year, month and day sit side by side in decimal, so month 3, day 7 ends in 0307 and later days
// compare as larger.
int CurrentDateInt() {
  std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(NowUTC()));
  return static_cast<int>(date.year()) * 10000 + static_cast<int>(unsigned{date.month()}) * 100 +
         static_cast<int>(unsigned{date.day()});
}

int CurrentTimeInt() {
  auto minutes = static_cast<int>(CurrentTimeSeconds() / 60 % (24 * 60));
  // Hours and minutes side by side: minute 65 of the day gives 105. Differences between two
  // results are therefore not minutes.
  return minutes / 60 * 100 + minutes % 60;
}

UtilsTime::DateTime NowUTC() { return UtilsTime::FromUnixMilliseconds(CurrentTimeMiliseconds()); }

bool InternetAvaiable() { return DeviceInfo::Facts().isNetworkReachable; }
int Clamp01Int(int value) { return value > 0 ? 1 : 0; }
// Without the leading colons this function would call itself forever.
float Clamp01(float value) { return ::Clamp01(value); }

// Projects with the main camera, then maps the pixel back onto the canvas plane with the canvas's
// own camera. The result is in world space without its z, and (0, 0) if a step fails.
Vec2 WorldToUISpace(const Canvas& canvas, const Vec3& worldPos) {
  Ref<Camera> camera = Camera::Main();
  const RectTransform* rect = canvas.GetRect();
  if (!camera || !rect) return {0, 0};
  Vec2 screen(camera->WorldToScreen(worldPos));
  std::optional<Vec2> local = ScreenToLocalPoint(*rect, screen, canvas.PointerCamera());
  return local ? Vec2(rect->PointToWorld({*local, 0})) : Vec2(0);
}

Vec3 WorldToCanvasPosition(const Canvas& canvas, const Vec3& worldPos) {
  Ref<Camera> camera = Camera::Main();
  return camera ? ViewportToCanvasPosition(canvas, camera->WorldToViewport(worldPos)) : Vec3(0);
}

Vec3 ViewportToCanvasPosition(const Canvas& canvas, const Vec3& viewportPos) {
  const RectTransform* rect = canvas.GetRect();
  // The canvas position counts from the middle: the viewport corner (1, 1) on a canvas of 1280 by
  // 720 gives (640, 360).
  return rect ? Vec3((Vec2(viewportPos) - 0.5f) * rect->Size(), 0) : Vec3(0);
}

Vec3 ScreenToCanvasPosition(const Canvas& canvas, const Vec3& screenPos) {
  // Dividing by the window size makes the result independent of the canvas scale: pixel 960 of
  // 1280 is the share 0.75.
  return ViewportToCanvasPosition(canvas, {Vec2(screenPos) / Vec2(Window::Size()), 0});
}

}  // namespace Parlex::Utilities::Utils::UtilsApp
