#include "engine/render/window.h"

#include <epoxy/egl.h>

#include <SDL2/SDL.h>
#include <malloc.h>
#include <pthread.h>

#include <cstdlib>
#include <cstring>
#include <ctime>

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/render/gpu.h"
#include "engine/render/render_world.h"
#include "engine/scene/application.h"
#include "engine/scene/device_info.h"
#include "engine/scene/frame_loop.h"

namespace {

struct Screen {
  SDL_Window* window = nullptr;
  void* context = nullptr;
  IVec2 size{1280, 720}, wantedSize;
  bool hasDevice = false;
  bool draws = true;
  Gpu::Abilities abilities;
  DrawStatistics counting, last;
};
RunStatic<Screen> s_window;

// Objects of the device may go after the engine has stopped, so this belongs to the process.
// The device off the screen stays for the next run.
struct Device {
  int number = 0;  // 0: none
  int made = 0;
  int objects = 0;
  int64_t bytes = 0;
  EGLDisplay display = nullptr;
  EGLContext context = nullptr;
} g_device;

void TakeDevice() { g_device.number = ++g_device.made; }

// While shaders are still being compiled, AMD's driver crashes if the program ends with the context
// open. Destroying the context waits for them.
void CloseOffScreen() {
  g_device.number = 0;  // whatever is freed later must not call OpenGL
  eglMakeCurrent(g_device.display, nullptr, nullptr, nullptr);
  eglDestroyContext(g_device.display, g_device.context);
}

bool OpenOffScreen(std::string& error) {
  if (!g_device.context) {
    if (!epoxy_has_egl_extension(nullptr, "EGL_MESA_platform_surfaceless")) {
      error = "this machine's EGL cannot draw without a screen";
      return false;
    }
    EGLDisplay display =
        eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (!display || !eglInitialize(display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API)) {
      error = "EGL cannot be started";
      return false;
    }
    const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE,
                             EGL_OPENGL_ES3_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    eglChooseConfig(display, wanted, &config, 1, &count);
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    EGLContext context = eglCreateContext(display, count ? config : nullptr, nullptr, version);
    if (!context) {
      error = "OpenGL ES 3.0 is missing";
      return false;
    }
    g_device.display = display;
    g_device.context = context;
    std::atexit(&CloseOffScreen);
  }
  if (!eglMakeCurrent(g_device.display, nullptr, nullptr, g_device.context)) {
    error = "the drawing context cannot be used";
    return false;
  }
  if (!g_device.number) TakeDevice();
  return true;
}

// On a small screen the window is smaller, in the same shape.
void FitToDesktop(IVec2& size) {
  SDL_Rect desktop;
  // The part without panels is empty if the desktop reports one that lies on another screen.
  bool isKnown = SDL_GetDisplayUsableBounds(0, &desktop) == 0 && !SDL_RectEmpty(&desktop);
  if (!isKnown && SDL_GetDisplayBounds(0, &desktop) != 0) return;
  const Vec2 room = Vec2(desktop.w, desktop.h) / Vec2(size);
  size = Vec2(size) * std::min({1.0f, room.x, room.y});
}

bool OpenWindow(std::string& error) {
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    error = SDL_GetError();
    return false;
  }
  // Without a screen SDL quietly draws into nothing; that counts as a failure here.
  if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" &&
      !std::getenv("SDL_VIDEODRIVER")) {
    error = "the screen cannot be reached";
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return false;
  }
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
  Screen& state = *s_window;
  FitToDesktop(state.size);
  state.window = SDL_CreateWindow(
      "Keyfield", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, state.size.x, state.size.y,
      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  state.context = state.window ? SDL_GL_CreateContext(state.window) : nullptr;
  if (state.context) {
    TakeDevice();
    return true;
  }
  error = SDL_GetError();
  if (state.window) SDL_DestroyWindow(state.window);
  state.window = nullptr;
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  return false;
}

void FindAbilities() {
  Gpu::Abilities& can = s_window->abilities;
  can.name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  can.rawColorReads = epoxy_has_gl_extension("GL_EXT_texture_sRGB_decode");
  can.rawColorWrites = epoxy_has_gl_extension("GL_EXT_sRGB_write_control");
  can.floatTargets = epoxy_has_gl_extension("GL_EXT_color_buffer_float") ||
                     epoxy_has_gl_extension("GL_EXT_color_buffer_half_float");
  can.isSoftware = can.name.starts_with("llvmpipe") || can.name.starts_with("softpipe") ||
                   can.name.starts_with("SWR") || can.name.find("SwiftShader") != std::string::npos;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &can.largestTexture);
  glGetIntegerv(GL_MAX_SAMPLES, &can.mostSamples);
}

// A software renderer takes and frees megabytes in each frame. If these went back to the system,
// getting them again page by page would cost more than drawing.
void KeepFreedMemory() {
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 512 << 20);
  mallopt(M_TOP_PAD, 16 << 20);
}

// The rules for devices only know the chips of phones. So the content says which chip a desktop's
// graphics card equals, and which chip equals drawing without a card.
void FillGraphicsFacts() {
  if (DeviceInfo::IsSupplied()) return;
  DeviceFacts& facts = DeviceInfo::Change();
  if (s_window->hasDevice) {
    facts.graphicsName = s_window->abilities.name;
    facts.hasCompute = epoxy_gl_version() >= 31;
    facts.hasInstancing = true;
  }
  bool hasCard = s_window->hasDevice && !s_window->abilities.isSoftware;
  std::string desktop =
      Files::ContentPath(hasCard ? "devices/desktop.json" : "devices/desktop_without_card.json");
  if (Files::Exists(desktop)) DeviceInfo::Read(desktop);
}

// The real window's size counts, also when another device is simulated: the pointer is there.
void FillScreenFacts() {
  if (DeviceInfo::IsSupplied() && !s_window->window) return;
  DeviceFacts& facts = DeviceInfo::Change();
  Vec2 growth = Vec2(s_window->size) / glm::max(Vec2(facts.screenWidth, facts.screenHeight), 1.0f);
  Rect& safe = facts.safeArea;
  safe = {safe.x * growth.x, safe.y * growth.y, safe.width * growth.x, safe.height * growth.y};
  facts.screenWidth = s_window->size.x;
  facts.screenHeight = s_window->size.y;
  if (DeviceInfo::IsSupplied() || !s_window->window) return;
  int display = SDL_GetWindowDisplayIndex(s_window->window);
  float dots = 0;
  if (SDL_GetDisplayDPI(display, nullptr, &dots, nullptr) == 0 && dots > 0)
    facts.dotsPerInch = dots;
  SDL_DisplayMode mode;
  if (SDL_GetCurrentDisplayMode(display, &mode) == 0)
    facts.refreshRate = static_cast<float>(mode.refresh_rate);
}

void FollowWindowSize() {
  Screen& state = *s_window;
  IVec2 size = state.wantedSize;
  if (state.window) SDL_GL_GetDrawableSize(state.window, &size.x, &size.y);
  if (size.x <= 0 || size.y <= 0 || size == state.size) return;
  state.size = size;
  FillScreenFacts();
}

bool Start() {
  Screen& state = *s_window;
  const StartOptions& options = Application::Options();
  state.size = state.wantedSize = {std::max(1, options.width), std::max(1, options.height)};
  if (options.screen != ScreenMode::None) {
    std::string error;
    state.hasDevice =
        options.screen == ScreenMode::Window ? OpenWindow(error) : OpenOffScreen(error);
    if (!state.hasDevice) {
      Log::Error("No usable graphics device: " + error);
      return false;
    }
    FindAbilities();
    if (state.abilities.isSoftware) KeepFreedMemory();
  }
  FillGraphicsFacts();
  FillScreenFacts();
  FrameLoop::Add(FrameSlot::Input, &FollowWindowSize, 100);
  RenderWorld::Start();
  return true;
}

void Stop() {
  Screen& state = *s_window;
  if (state.context) {
    g_device.number = 0;  // its objects are gone with it
    g_device.objects = 0;
    g_device.bytes = 0;
    SDL_GL_DeleteContext(state.context);
  }
  if (state.window) {
    SDL_DestroyWindow(state.window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  state.window = nullptr;
  state.context = nullptr;
  state.hasDevice = false;
}

const EngineModule s_module(StartOrder::GraphicsDevice, "a graphics device", &Start, &Stop);

}  // namespace

// Mesa's software renderer draws on threads of its own. When such a thread has finished its part of
// a picture, it locks a mutex, counts itself as done and unlocks the mutex. The main thread reads
// that count without locking. So it may free the mutex before it is unlocked; the unlock then
// writes into freed memory, and the game crashes or freezes some time later.
//
// Mesa calls this function just before it frees the mutex. It replaces the C library's own in the
// whole program, libraries included, and waits until the mutex is unlocked. That is all, because a
// mutex owns nothing that has to be freed. If the calling thread holds the mutex itself, the wait
// ends after a second. This function can go once Mesa's lp_fence_signalled() locks the mutex, too.
extern "C" int pthread_mutex_destroy(pthread_mutex_t* mutex) noexcept {
  timespec limit;
  clock_gettime(CLOCK_REALTIME, &limit);
  limit.tv_sec += 1;
  if (pthread_mutex_timedlock(mutex, &limit) == 0) pthread_mutex_unlock(mutex);
  return 0;
}

GpuObject::GpuObject(Kind kind) : _device(g_device.number), _kind(kind) {
  if (!_device) return;
  switch (kind) {
    case Kind::None: break;
    case Kind::Buffer: glGenBuffers(1, &_id); break;
    case Kind::Texture: glGenTextures(1, &_id); break;
    case Kind::Framebuffer: glGenFramebuffers(1, &_id); break;
    case Kind::Renderbuffer: glGenRenderbuffers(1, &_id); break;
    case Kind::VertexArray: glGenVertexArrays(1, &_id); break;
    case Kind::Program: _id = glCreateProgram(); break;
  }
  if (_id) ++g_device.objects;
}

unsigned GpuObject::Id() const { return _device == g_device.number ? _id : 0; }

void GpuObject::Free() {
  if (Id()) {
    switch (_kind) {
      case Kind::None: break;
      case Kind::Buffer: glDeleteBuffers(1, &_id); break;
      case Kind::Texture: glDeleteTextures(1, &_id); break;
      case Kind::Framebuffer: glDeleteFramebuffers(1, &_id); break;
      case Kind::Renderbuffer: glDeleteRenderbuffers(1, &_id); break;
      case Kind::VertexArray: glDeleteVertexArrays(1, &_id); break;
      case Kind::Program: glDeleteProgram(_id); break;
    }
    --g_device.objects;
    g_device.bytes -= _bytes;
  }
  _id = 0;
  _bytes = 0;
}

void GpuObject::SetBytes(int64_t bytes) {
  if (!Id()) return;
  g_device.bytes += bytes - _bytes;
  _bytes = bytes;
}

const Gpu::Abilities& Gpu::Can() { return s_window->abilities; }
Gpu::Abilities& Gpu::Change() { return s_window->abilities; }
bool Gpu::IsThere() { return s_window->hasDevice; }
DrawStatistics& Gpu::Counting() { return s_window->counting; }

void Gpu::EndFrameCount() {
  s_window->last = s_window->counting;
  s_window->last.gpuObjects = g_device.objects;
  s_window->last.gpuBytes = g_device.bytes;
  s_window->counting = {};
}

const DrawStatistics& DrawStatistics::Last() { return s_window->last; }

bool Window::HasDevice() { return s_window->hasDevice; }
bool Window::Draws() { return s_window->hasDevice && s_window->draws; }
void Window::SetDraws(bool draws) { s_window->draws = draws; }
IVec2 Window::Size() { return s_window->size; }
SDL_Window* Window::Handle() { return s_window->window; }

void Window::ShowMessage(const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Keyfield", text.c_str(), nullptr);
}

void Window::SetSize(int width, int height) {
  if (width <= 0 || height <= 0) return;
  s_window->wantedSize = {width, height};
  if (s_window->window) SDL_SetWindowSize(s_window->window, width, height);
}
