#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <memory>

#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/device_info.h"
#include "engine/scene/frame_loop.h"

// Keeps the device fact "network reachable" up to date while a window is open. It says whether
// the machine has a connection at all, not whether a server can be reached.
namespace {

constexpr double kSecondsBetweenLooks = 2;
RunStatic<double> s_nextLook;

bool LeadsOut(const ifaddrs& line) {
  if (!line.ifa_addr || !(line.ifa_flags & IFF_UP) || !(line.ifa_flags & IFF_RUNNING) ||
      line.ifa_flags & IFF_LOOPBACK)
    return false;
  if (line.ifa_addr->sa_family == AF_INET) return true;
  if (line.ifa_addr->sa_family != AF_INET6) return false;
  auto* address = reinterpret_cast<const sockaddr_in6*>(line.ifa_addr);
  return !IN6_IS_ADDR_LINKLOCAL(&address->sin6_addr);
}

bool HasLine() {
  ifaddrs* lines = nullptr;
  if (getifaddrs(&lines) != 0) return true;  // unknown: assume that it is
  std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> all(lines, &freeifaddrs);
  for (const ifaddrs* line = lines; line; line = line->ifa_next)
    if (LeadsOut(*line)) return true;
  return false;
}

void Look() {
  if (Clock::RealTime() < *s_nextLook || DeviceInfo::IsSupplied()) return;
  *s_nextLook = Clock::RealTime() + kSecondsBetweenLooks;
  DeviceInfo::Change().isNetworkReachable = HasLine();
}

// Runs without a window, such as tests, keep the facts they were given.
bool StartWatch() {
  if (Application::Options().screen == ScreenMode::Window) FrameLoop::Add(FrameSlot::Input, &Look);
  return true;
}

const EngineModule s_networkWatch(StartOrder::NetworkWatch, "network watch", &StartWatch, nullptr);

}  // namespace
