/*
 * Draws a frame: the cameras in order into a scene target, then the canvases over it, then the
 * result into the window. For each camera the renderers are collected into a list, the shadows are
 * drawn, the constants for the shaders are sent, and opaque things come before transparent ones.
 * The scene target may be the screen target itself or a separate one, depending on the settings
 * and on what the device can do; finishing brings it to the screen. Lists, targets and buffers are
 * kept from frame to frame in one shared state, so only one camera can be drawn at a time.
 */
#include "engine/render/scene_picture.h"

#include <algorithm>
#include <cmath>

#include <SDL2/SDL.h>

#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/render/full_screen.h"
#include "engine/render/highlight.h"
#include "engine/render/material_prepared.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/post_volume.h"
#include "engine/render/render_world.h"
#include "engine/scene/application.h"

namespace {

// As in content/shaders/common.glsl.
struct FrameConstants {
  Mat4 viewProjection, toShadow, toFarShadow, fromClip;
  Vec4 camera, sunDirection, sunColor, skyTop, skySide, skyBelow, haze, hazeRange, shadow, time;
};

// Where a camera draws.
struct Canvas {
  // With several samples, drawing goes to the framebuffer while the picture stays behind until
  // Smooth brings it up to date. With one sample both are the same image.
  RenderTarget* picture;
  unsigned framebuffer;  // of the picture, or with several samples a pixel
  int width, height;
  int samples = 1;
  bool bright = false;  // holds light above white
  bool isSmoothedLater = false;
};

struct Samples {
  GpuObject color, depth, framebuffer;
  int width = 0, height = 0, count = 0;
  bool bright = false;
};

struct PictureTargets {
  // The scene can be the same target as the screen or the rough one, so resizing or resetting it
  // needs a look at both; PrepareScene decides which it is.
  Shared<RenderTarget> screen, scene;
  Shared<RenderTarget> rough;  // the finished scene before its edges are smoothed
  // Kept apart because a camera with its own target can be drawn between two cameras of the scene,
  // whose samples must survive that.
  Samples samples, targetSamples;
  GpuObject constants;
  GpuObject shadowMap, shadowFramebuffer;
  int shadowSize = 0;
  DrawList picture, shadows, canvases;
  Shared<Material> sky;
  Shared<Mesh> quad;
  std::vector<Shared<Material>> outlines;
  std::vector<Camera*> order;
  double engineMilliseconds = 0;
  bool isCovered = false;
};
RunStatic<PictureTargets> s_targets;

// Measures the engine's own share of the time for a picture, without the device's.
struct EngineTime {
  // Adds the time when it goes out of scope, which is why its users put it in a block that ends
  // before the drawing calls.
  Stopwatch watch;
  ~EngineTime() { s_targets->engineMilliseconds += watch.Milliseconds(); }
};

const Mat4 kIdentity(1.0f);

// The strength scales the colour only; alpha is passed on as it is.
Vec4 Light(const Color& color, float strength = 1) {
  return {ToLight(color.r) * strength, ToLight(color.g) * strength, ToLight(color.b) * strength,
          color.a};
}

// The light of the sky is paler than the sky itself.
Vec4 Pale(const Vec4& light) {
  // Halfway to a grey of the same brightness: pure blue (0, 0, 1) has a grey of 0.0722 and becomes
  // about (0.04, 0.04, 0.54).
  float grey = glm::dot(Vec3(light), Vec3(0.2126f, 0.7152f, 0.0722f));
  return Vec4(glm::mix(Vec3(grey), Vec3(light), 0.5f), light.w);
}

// Of a plain blue sky where the scene has none.
struct SkyColors {
  explicit SkyColors(const Ref<Sky>& sky) {
    if (sky) top = sky->Top(), horizon = sky->Horizon(), ground = sky->Ground();
  }
  Color top{0.32f, 0.66f, 0.98f, 1}, horizon{0.8f, 0.93f, 1, 1}, ground{0.72f, 0.8f, 0.9f, 1};
};

View ViewOf(const Camera& camera, float aspect) {
  View view;
  view.view = camera.ViewMatrix();
  view.projection = camera.ProjectionFor(aspect);
  // A field of view of 0 marks a view without perspective. ShadowView and Ribbon::Draw go by that.
  view.fieldOfView = camera.IsOrthographic() ? 0 : camera.FieldOfView();
  view.Finish();
  return view;
}

// Looks along the sun at what the camera sees up to a distance. It moves in whole texels, so
// that shadow edges stand still while the camera moves.
View ShadowView(const View& camera, const Vec3& sunForward, float distance, int mapSize) {
  // For a perspective camera these are the slopes of the picture's edges, for an orthographic one
  // half its width and height.
  float across = 1 / camera.projection[0][0], up = 1 / camera.projection[1][1];
  Vec3 center;
  float radius;
  if (camera.fieldOfView > 0) {
    // Finds a sphere around the seen space, from the eye to the distance. Its centre lies where
    // the eye and the far corners are equally far away: with slope 0.5 and distance 50 that is
    // 37.5 ahead, and the radius is 37.5 as well. From slope 1 on that centre would lie beyond the
    // distance, so it stays at the distance and the radius reaches to the far corners.
    float slope = across * across + up * up;
    float ahead = slope >= 1 ? distance : distance * (1 + slope) / 2;
    radius = slope >= 1 ? distance * std::sqrt(slope) : ahead;
    center = camera.position + camera.forward * ahead;
  } else {
    radius = std::sqrt(across * across + up * up + distance * distance / 4);
    center = camera.position + camera.forward * distance * 0.5f;
  }
  // Up cannot serve as the second direction when the sun stands almost straight above or below,
  // since the two would be nearly parallel.
  Quat turn = LookRotation(sunForward, std::abs(sunForward.y) > 0.99f ? kForward : kUp);
  Mat4 toLight = glm::mat4_cast(glm::conjugate(turn));
  Vec3 place(toLight * Vec4(center, 1));
  // The radius does not depend on where the camera looks, so a texel keeps its size while the
  // camera turns, and the steps stay the same. With radius 32 and a map of 1024 a texel is 0.0625
  // wide, and a place of 10.03 becomes 10.
  float texel = 2 * radius / static_cast<float>(mapSize);
  place.x = std::floor(place.x / texel) * texel;
  place.y = std::floor(place.y / texel) * texel;
  constexpr float kCastersAhead = 80;
  View view;
  view.view = toLight;
  // The view only turns and does not move, so the place goes into the box instead. The box starts
  // further towards the sun than the sphere, so that things outside the picture can still throw
  // shadows into it.
  view.projection =
      glm::orthoLH_NO(place.x - radius, place.x + radius, place.y - radius, place.y + radius,
                      place.z - radius - kCastersAhead, place.z + radius);
  view.fieldOfView = 0;
  view.Finish();
  view.planeCount = 5;
  return view;
}

void MakeShadowMap(int size) {
  PictureTargets& state = *s_targets;
  // The storage of a texture made with glTexStorage2D cannot change its size, so another size
  // takes a new texture and a new framebuffer.
  if (state.shadowMap && state.shadowSize == size) return;
  state.shadowSize = size;
  state.shadowMap = GpuObject(GpuObject::Kind::Texture);
  glActiveTexture(GL_TEXTURE15);
  glBindTexture(GL_TEXTURE_2D, state.shadowMap.Id());
  // Twice as wide as high: the near part is drawn into the left half, the far part into the right.
  // With 16 bits a texel, that makes size * size * 4 bytes.
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT16, size * 2, size);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  // Lookups give the result of a depth comparison instead of the depth, and with linear filtering
  // the results of neighbouring texels are blended.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
  state.shadowMap.SetBytes(static_cast<int64_t>(size) * size * 4);
  state.shadowFramebuffer = GpuObject(GpuObject::Kind::Framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, state.shadowFramebuffer.Id());
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, state.shadowMap.Id(),
                         0);
  // There is no colour to write or read here, only depth.
  unsigned none = GL_NONE;
  glDrawBuffers(1, &none);
  glReadBuffer(GL_NONE);
}

void SendConstants(const FrameConstants& constants) {
  GpuObject& buffer = s_targets->constants;
  if (!buffer) buffer = GpuObject(GpuObject::Kind::Buffer);
  glBindBuffer(GL_UNIFORM_BUFFER, buffer.Id());
  // Replaces the whole contents, so draws already issued keep the values they were given. Shadows,
  // cameras and canvases share this one buffer, and each has to send its constants just before it
  // draws.
  glBufferData(GL_UNIFORM_BUFFER, sizeof constants, &constants, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, buffer.Id());
}

// Objects that only one camera shows are lit as in a studio: white light from over the camera's
// shoulder, whatever the light in the world is.
FrameConstants ConstantsFor(const View& view, bool isStudio = false) {
  FrameConstants constants{};
  constants.viewProjection = view.viewProjection;
  constants.fromClip = glm::inverse(view.viewProjection);
  constants.camera = Vec4(view.position, 0);
  constants.time = {static_cast<float>(Clock::Time()), static_cast<float>(Clock::UnscaledTime()), 0,
                    0};

  Ref<Sun> sun = isStudio ? nullptr : Sun::Current();
  // Points towards the light, not along it. Without a sun, a fixed direction and colour stand in,
  // so the scene is never left without a main light.
  Vec3 towardsSun = isStudio ? Normalized(view.up * 0.7f - view.forward - view.right * 0.4f)
                    : sun    ? -sun->GetTransform().Forward()
                             : Normalized(Vec3(0.4f, 0.8f, -0.45f));
  constants.sunDirection = Vec4(towardsSun, 0);
  constants.sunColor =
      sun ? Light(sun->GetColor(), sun->Intensity() * 0.78f) : Vec4(0.74f, 0.7f, 0.64f, 1);
  // The colours of the sky, brought to the brightness that leaves white things white.
  Ref<Sky> sky = isStudio ? nullptr : Sky::Current();
  const SkyColors colors(sky);
  float ambient = sky ? sky->Ambient() : 1;
  Vec4 above = Pale(Light(colors.top)), side = Pale(Light(colors.horizon)),
       below = Pale(Light(colors.ground));
  // With a white sky and an ambient of 1, surfaces get 0.65 from above, 0.44 from the side and
  // 0.34 from below.
  constants.skyTop = (above * 0.35f + side * 0.3f) * ambient;
  constants.skySide = (side * 0.36f + above * 0.08f) * ambient;
  constants.skyBelow = below * 0.34f * ambient;
  // The test also keeps the division below from a zero or negative range. Haze from 20 to 70 gives
  // a factor of 0.02; without haze both values stay all zero.
  if (sky && sky->Haze() && sky->HazeEnd() > sky->HazeStart()) {
    constants.haze = Vec4(Vec3(Light(sky->HazeColor())), 1);
    constants.hazeRange = {sky->HazeStart(), 1 / (sky->HazeEnd() - sky->HazeStart()), 0, 0};
  }
  return constants;
}

// Needs a current sun, which ShadowForm has checked for the caller. The direction comes from the
// constants, so in a studio picture the shadows follow the studio light, while their strength is
// still that of the world's sun.
void DrawShadows(const Camera& camera, const View& view, const PipelineSettings& settings,
                 FrameConstants& constants) {
  PictureTargets& state = *s_targets;
  Ref<Sun> sun = Sun::Current();
  float distance = std::min(settings.shadowDistance, camera.Far());
  int size = settings.softShadows && !Gpu::Can().isSoftware ? 2048 : 1024;
  MakeShadowMap(size);
  glBindFramebuffer(GL_FRAMEBUFFER, state.shadowFramebuffer.Id());
  // Clearing obeys the depth mask, so writing has to be on. The viewport does not limit it, so one
  // clear before the loop covers both halves.
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  // Pushes the stored depths slightly away from the sun, so that lit surfaces do not shadow
  // themselves.
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(1.5f, 3);
  // Near things get as many texels as all the rest.
  const float distances[] = {distance * 0.28f, distance};
  float texels[2];
  View lights[2];
  for (int part = 0; part < 2; ++part) {
    View& light = lights[part];
    light = ShadowView(view, -Vec3(constants.sunDirection), distances[part], size);
    if (part) light.inner = &lights[0];
    {
      EngineTime time;
      state.shadows.Begin(light, DrawList::Purpose::Shadows);
      RenderWorld::Collect(state.shadows, camera);
      state.shadows.SendToDevice();
    }
    FrameConstants own{};
    own.viewProjection = light.viewProjection;
    SendConstants(own);
    glBindFramebuffer(GL_FRAMEBUFFER, state.shadowFramebuffer.Id());
    glViewport(part * size, 0, size, size);
    state.shadows.DrawOpaque();
    // Turns the clip range of -1 to 1 into 0 to 1, for lookups and depth alike. Which half of the
    // map a part lies in is not included.
    Mat4 toMap = glm::translate(kIdentity, Vec3(0.5f)) * glm::scale(kIdentity, Vec3(0.5f));
    (part ? constants.toFarShadow : constants.toShadow) = toMap * light.viewProjection;
    // The width of a texel in the world: the first entry of the projection is 1 / radius, so this
    // is 2 * radius / size.
    texels[part] = 2 / light.projection[0][0] / static_cast<float>(size);
  }
  glDisable(GL_POLYGON_OFFSET_FILL);
  constants.shadow = {sun->ShadowStrength(), texels[0], texels[1], 1 / static_cast<float>(size)};
}

void AddSky(DrawList& list) {
  PictureTargets& state = *s_targets;
  if (!state.sky) {
    state.sky = Material::Make("Sky");
    state.quad = Mesh::Builtin("quad");
  }
  static const int kTop = ShaderProperty::Id("_Top"), kHorizon = ShaderProperty::Id("_Horizon"),
                   kGround = ShaderProperty::Id("_Ground");
  auto set = [&](int id, const Color& color) {
    // A colour that is already set leaves the material untouched.
    if (state.sky->GetColor(id) != color) state.sky->SetColor(id, color);
  };
  const SkyColors colors(Sky::Current());
  set(kTop, colors.top);
  set(kHorizon, colors.horizon);
  set(kGround, colors.ground);
  list.AddCopies(*state.quad, {&kIdentity, 1}, state.sky.Get(), false);
}

// What is faded gets no outline: the whole of it would show through.
bool IsFaded(const Renderer& renderer) {
  // One faded material is enough to count; empty slots do not.
  return std::ranges::any_of(renderer.SharedMaterials(), [&](const Shared<Material>& material) {
    return material && material->Prepare().Opacity(renderer.Block()) < 0.999f;
  });
}

// Relies on the picture having just been collected: that decides who is shown and fills the poses
// of bodies. A renderer that is not shown is passed over, but its children are still visited.
void AddOutlinesBelow(Transform& transform, const Material& look, DrawList& list) {
  for (const auto& component : transform.Owner().Components()) {
    auto* renderer = dynamic_cast<Renderer*>(component.get());
    if (!renderer || !RenderWorld::IsInPicture(*renderer) || IsFaded(*renderer)) continue;
    if (auto* mesh = dynamic_cast<MeshRenderer*>(renderer); mesh && mesh->GetMesh())
      list.AddOutline(*mesh->GetMesh(), transform.WorldMatrix(), {}, look);
    if (auto* body = dynamic_cast<BodyRenderer*>(renderer); body && body->GetMesh())
      list.AddOutline(*body->GetMesh(), transform.WorldMatrix(), body->Poses(), look);
  }
  for (int i = 0; i < transform.ChildCount(); ++i) AddOutlinesBelow(transform.Child(i), look, list);
}

void AddHighlights(const Camera& camera, DrawList& list) {
  if (camera.RendererIndex() != 1) return;
  static const int kWidth = ShaderProperty::Id("_OutlineWidth"),
                   kColor = ShaderProperty::Id("_OutlineColor");
  PictureTargets& state = *s_targets;
  size_t used = 0;
  for (Highlight* highlight : RenderWorld::All().highlights) {
    if (!highlight->IsHighlighted() || highlight->Width() <= 0) continue;
    // Each highlight has a material to itself, because the list is drawn only after all of them
    // have set their width and colour. The materials are kept for later frames, and the list of
    // them grows only when more highlights are lit than ever before.
    if (used == state.outlines.size()) state.outlines.push_back(Material::Make("Outline"));
    Material& look = *state.outlines[used++];
    if (look.GetFloat(kWidth) != highlight->Width()) look.SetFloat(kWidth, highlight->Width());
    if (look.GetColor(kColor) != highlight->GetColor())
      look.SetColor(kColor, highlight->GetColor());
    AddOutlinesBelow(highlight->GetTransform(), look, list);
  }
}

// Buffers with several samples a pixel; smoothed into the picture afterwards.
void MakeSamples(Samples& samples, const RenderTarget& picture, int count, bool bright) {
  // The size has to be that of the picture, since smoothing samples into it cannot scale.
  if (samples.framebuffer && samples.width == picture.Width() &&
      samples.height == picture.Height() && samples.count == count && samples.bright == bright)
    return;
  samples.width = picture.Width();
  samples.height = picture.Height();
  samples.count = count;
  samples.bright = bright;
  samples.framebuffer = GpuObject(GpuObject::Kind::Framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, samples.framebuffer.Id());
  auto make = [&](GpuObject& buffer, unsigned format, unsigned place) {
    buffer = GpuObject(GpuObject::Kind::Renderbuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Id());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, count, format, samples.width, samples.height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer.Id());
    buffer.SetBytes(static_cast<int64_t>(samples.width) * samples.height * 4 * count);
  };
  make(samples.color, bright ? GL_RGBA16F : GL_SRGB8_ALPHA8, GL_COLOR_ATTACHMENT0);
  make(samples.depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
}

void Smooth(const Canvas& canvas, bool withDepth) {
  if (canvas.samples <= 1) return;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, canvas.framebuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, canvas.picture->Framebuffer());
  glBlitFramebuffer(0, 0, canvas.width, canvas.height, 0, 0, canvas.width, canvas.height,
                    GL_COLOR_BUFFER_BIT, GL_NEAREST);
  // Only depth of field reads the picture's depth, so it is copied just for that. Depth can be
  // copied with the nearest filter only.
  if (withDepth)
    glBlitFramebuffer(0, 0, canvas.width, canvas.height, 0, 0, canvas.width, canvas.height,
                      GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

// True when the picture itself was changed, which makes its samples outdated.
bool PostProcess(const Camera& camera, const Canvas& canvas) {
  if (!camera.PostProcessing()) return false;
  Ref<PostVolume> volume = PostVolume::Current();
  Shared<PostProfile> profile = volume ? volume->Profile() : nullptr;
  if (!profile) return false;
  bool blurs = profile->depthOfField && profile->depthOfField->active &&
               profile->depthOfField->mode.Or(DepthOfFieldMode::Bokeh) != DepthOfFieldMode::Off;
  bool shines = profile->bloom && profile->bloom->active && profile->bloom->intensity.Or(0.35f) > 0;
  if (!blurs && !shines) return false;
  // The effects read the picture, not the samples, so it has to be brought up to date first. Bloom
  // comes second and works on the blurred picture.
  Smooth(canvas, blurs);
  RenderTarget& picture = *canvas.picture;
  if (blurs)
    FullScreen::AddDepthOfField(picture, picture.DepthHandle(), picture.Framebuffer(), canvas.width,
                                canvas.height, camera.Near(), camera.Far(), camera.IsOrthographic(),
                                *profile->depthOfField);
  if (shines)
    FullScreen::AddBloom(picture, picture.Framebuffer(), canvas.width, canvas.height,
                         *profile->bloom);
  return true;
}

// The form of shaders for surfaces that receive shadows.
uint32_t ShadowForm() {
  // Both Collect and DrawCamera ask here, so the shaders that are picked and the shadow map that
  // is drawn fit together. Shadows with hard edges are the plain form, 0.
  Shared<PipelineSettings> settings = Quality::Current();
  Ref<Sun> sun = Sun::Current();
  if (!sun || sun->ShadowStrength() <= 0 || settings->shadowDistance <= 0)
    return Shader::Code::NoShadows;
  return settings->softShadows ? Shader::Code::SoftShadows : 0;
}

void Collect(Camera& camera, float aspect) {
  DrawList& list = s_targets->picture;
  list.Begin(ViewOf(camera, aspect), DrawList::Purpose::Picture, ShadowForm());
  RenderWorld::Collect(list, camera);
}

// The first camera on a canvas clears the colour even if it would not do so itself; later ones
// clear only depth and draw over what is there, unless they have a background colour. Transparent
// asks for an empty background and leaves out the sky.
void DrawCamera(Camera& camera, const Canvas& canvas, bool first, bool transparent) {
  PictureTargets& state = *s_targets;
  {
    EngineTime time;
    Collect(camera, static_cast<float>(canvas.width) / static_cast<float>(canvas.height));
    if (canvas.isSmoothedLater) state.picture.MarkPictures();
    if (camera.Clear() == ClearMode::Sky && !transparent) AddSky(state.picture);
    // Has to come after Collect, which settles what is in the picture, and before the list is
    // sent.
    AddHighlights(camera, state.picture);
    state.picture.SendToDevice();
  }
  const View& view = state.picture.GetView();
  FrameConstants constants = ConstantsFor(view, !camera.OwnObjects().empty());
  constants.time.z = canvas.bright ? 1.6f : 1;
  if (ShadowForm() != Shader::Code::NoShadows)
    DrawShadows(camera, view, *Quality::Current(), constants);
  // Drawing the shadows has put their own constants into the shared buffer, so the camera's go in
  // after that.
  SendConstants(constants);
  // MakeShadowMap binds the map only when it makes one, so it is bound again for each camera.
  if (state.shadowMap) {
    glActiveTexture(GL_TEXTURE15);
    glBindTexture(GL_TEXTURE_2D, state.shadowMap.Id());
  }

  glBindFramebuffer(GL_FRAMEBUFFER, canvas.framebuffer);
  glViewport(0, 0, canvas.width, canvas.height);
  // Clearing obeys these masks, and earlier drawing may have left them off.
  glDepthMask(GL_TRUE);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  unsigned clear = GL_DEPTH_BUFFER_BIT;
  if (camera.Clear() == ClearMode::Color || first || transparent) {
    Vec4 color = camera.Clear() == ClearMode::Color ? Light(camera.Background()) : Vec4(0, 0, 0, 1);
    if (transparent) color = Vec4(0, 0, 0, 0);
    glClearColor(color.x, color.y, color.z, color.w);
    clear |= GL_COLOR_BUFFER_BIT;
  }
  glClear(clear);
  glDepthFunc(GL_LEQUAL);
  state.picture.DrawOpaque();
  state.picture.DrawTransparent();
}

void DrawCanvases(const std::vector<CanvasPicture*>& pictures, const RenderTarget& screen) {
  if (pictures.empty()) return;
  PictureTargets& state = *s_targets;
  View view;
  view.view = kIdentity;
  // One unit is one pixel, with the origin in the lower left corner.
  view.projection = glm::orthoLH_NO(0.0f, static_cast<float>(screen.Width()), 0.0f,
                                    static_cast<float>(screen.Height()), -10000.0f, 10000.0f);
  view.fieldOfView = 0;
  view.Finish();
  state.canvases.Begin(view, DrawList::Purpose::Screen);
  for (CanvasPicture* picture : pictures) state.canvases.AddPicture(*picture);
  state.canvases.SendToDevice();
  SendConstants(ConstantsFor(view));
  glBindFramebuffer(GL_FRAMEBUFFER, screen.Framebuffer());
  glViewport(0, 0, screen.Width(), screen.Height());
  RawColorWrites raw;
  state.canvases.DrawTransparent();
}

void Show(RenderTarget& screen) {
  SDL_Window* window = Window::Handle();
  if (!window) return;
  // Starts at a value that is never wanted, so the first frame sets the interval; later it is set
  // only when the choice changes.
  static RunStatic<int> interval{[] { return -2; }};
  int wanted = Application::VerticalSync() ? 1 : 0;
  if (*interval != wanted) SDL_GL_SetSwapInterval(*interval = wanted);
  FullScreen::Present(screen, 0, screen.Width(), screen.Height());
  SDL_GL_SwapWindow(window);
}

void Provide(Shared<RenderTarget>& target, IVec2 size, RenderTarget::Storage storage) {
  // The storage counts only when the target is made, and resizing keeps it. Whoever needs another
  // kind has to reset the target first, as PrepareScene does.
  if (!target) target = Shared<RenderTarget>::Make(size.x, size.y, true, storage);
  target->Resize(size.x, size.y);
}

// Prepares the target of the scene as the settings ask for it: the screen itself, unless the whole
// picture needs further work.
Canvas PrepareScene(IVec2 size) {
  PictureTargets& state = *s_targets;
  const Shared<PipelineSettings> settings = Quality::Current();
  const Gpu::Abilities& can = Gpu::Can();
  const auto storage =
      can.rawColorWrites ? RenderTarget::Storage::Color : RenderTarget::Storage::Plain;
  if (state.screen && state.screen->Settings().isColor != can.rawColorWrites) state.screen.Reset();
  Provide(state.screen, size, storage);

  // A covered scene is not drawn, so it needs no extra samples.
  int samples = state.isCovered ? 1 : std::clamp(settings->multisampling, 1, can.mostSamples);
  // Without a graphics card each sample costs as much as a pixel, so a later pass over the picture
  // smooths the edges instead.
  const bool isSmoothedLater =
      samples > 1 && can.isSoftware && can.rawColorReads && can.rawColorWrites;
  if (isSmoothedLater) {
    Provide(state.rough, size, storage);
    samples = 1;
  }
  const bool bright = settings->hdr && can.floatTargets;
  const float scale = std::clamp(settings->renderScale, 0.1f, 2.0f);
  if (scale == 1 && !bright && can.rawColorWrites) {
    state.scene = isSmoothedLater ? state.rough : state.screen;
  } else {
    // The scene may still share the screen or rough target from earlier settings, and resizing it
    // would then resize that one too. It is also dropped when its storage is of the wrong kind for
    // bright or ordinary light.
    if (state.scene && (state.scene == state.screen || state.scene == state.rough ||
                        state.scene->Settings().isColor == bright))
      state.scene.Reset();
    // A window of 1280 by 720 at scale 0.75 gives 960 by 540. However small the window, at least
    // one pixel remains.
    const Vec2 scaled = glm::max(glm::round(Vec2(size) * scale), Vec2(1));
    Provide(state.scene, IVec2(scaled),
            bright ? RenderTarget::Storage::Bright : RenderTarget::Storage::Color);
  }
  Canvas canvas{state.scene.Get(),
                state.scene->Framebuffer(),
                state.scene->Width(),
                state.scene->Height(),
                samples,
                bright,
                isSmoothedLater};
  if (samples > 1) {
    MakeSamples(state.samples, *state.scene, samples, bright);
    canvas.framebuffer = state.samples.framebuffer.Id();
  }
  return canvas;
}

// Draws all cameras, one over the other. Those with a target of their own draw there.
void DrawScene(const Canvas& canvas) {
  PictureTargets& state = *s_targets;
  // The picture is ahead when effects have changed it after the samples were smoothed into it.
  bool first = true, pictureIsAhead = false;
  for (Camera* camera : state.order) {
    if (const Shared<RenderTarget>& target = camera->Target()) {
      ScenePicture::DrawInto(*camera, *target,
                             camera->Clear() == ClearMode::Color && camera->Background().a < 1);
      continue;
    }
    if (state.isCovered) {
      // Nothing is drawn behind a cover, but collecting still records which renderers are seen.
      // Cameras with their own target have been drawn above, covered or not.
      Collect(*camera, camera->Aspect());
      continue;
    }
    // The next camera draws over the samples, so they first take over the effects of the one
    // before.
    if (pictureIsAhead && canvas.samples > 1)
      FullScreen::Copy(*canvas.picture, canvas.framebuffer, canvas.width, canvas.height);
    DrawCamera(*camera, canvas, first, false);
    pictureIsAhead = PostProcess(*camera, canvas);
    first = false;
  }
  // No camera has drawn on the canvas, so it is made black rather than keeping the last frame.
  if (first) {
    glBindFramebuffer(GL_FRAMEBUFFER, canvas.framebuffer);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  // When the picture is ahead, smoothing the older samples into it would wipe out the effects.
  if (!pictureIsAhead) Smooth(canvas, false);
}

// Brings the scene to the screen's size and colours and smooths its edges.
void Finish(const Canvas& canvas) {
  PictureTargets& state = *s_targets;
  RenderTarget& screen = *state.screen;
  RenderTarget& finished = canvas.isSmoothedLater ? *state.rough : screen;
  // Nothing to do when the scene was drawn straight into its final target. Smoothing later needs
  // raw colour writes, so without them the finished target is the screen itself.
  if (canvas.picture != &finished) {
    if (Gpu::Can().rawColorWrites)
      FullScreen::Settle(*canvas.picture, finished.Framebuffer(), screen.Width(), screen.Height());
    else
      FullScreen::Encode(*canvas.picture, screen.Framebuffer(), screen.Width(), screen.Height());
  }
  if (canvas.isSmoothedLater)
    FullScreen::SmoothEdges(finished, screen.Framebuffer(), screen.Width(), screen.Height());
}

}  // namespace

void ScenePicture::SetCovered(bool covered) { s_targets->isCovered = covered; }

void ScenePicture::DrawFrame(const std::vector<CanvasPicture*>& onScreen) {
  PictureTargets& state = *s_targets;
  // Sorts a copy, so the world's own list stays in joining order, and cameras of equal order are
  // drawn in that order.
  state.order.assign(RenderWorld::All().cameras.begin(), RenderWorld::All().cameras.end());
  std::ranges::stable_sort(state.order, {}, &Camera::Order);
  if (!Window::Draws()) {
    // Without a device the cameras still collect, so that what counts as seen stays right.
    for (Camera* camera : state.order) Collect(*camera, camera->Aspect());
    return;
  }
  Stopwatch watch;
  state.engineMilliseconds = 0;
  const Canvas canvas = PrepareScene(Window::Size());
  DrawScene(canvas);
  Finish(canvas);
  // Comes after Finish, so canvases are drawn at the full size of the screen whatever the render
  // scale, and no camera effect touches them.
  DrawCanvases(onScreen, *state.screen);
  Gpu::Counting().engineMilliseconds = state.engineMilliseconds;
  // Taken before Show, so waiting for the display does not count.
  Gpu::Counting().frameMilliseconds = watch.Milliseconds();
  Show(*state.screen);
}

// Draws one camera into a target at once, always clearing it first and without camera effects. A
// target without a framebuffer is left alone.
void ScenePicture::DrawInto(Camera& camera, RenderTarget& target, bool transparent) {
  if (!target.Framebuffer()) return;
  Canvas canvas{&target, target.Framebuffer(), target.Width(), target.Height(),
                std::clamp(Quality::Current()->multisampling, 1, Gpu::Can().mostSamples)};
  if (canvas.samples > 1) {
    MakeSamples(s_targets->targetSamples, target, canvas.samples, false);
    canvas.framebuffer = s_targets->targetSamples.framebuffer.Id();
  }
  DrawCamera(camera, canvas, true, transparent);
  Smooth(canvas, false);
}

// Gives the last finished picture, canvases included. Before the first drawn frame the result is
// empty, and width and height keep their values.
std::vector<uint8_t> ScenePicture::ReadFrame(int& width, int& height) {
  RenderTarget* screen = s_targets->screen.Get();
  if (!screen) return {};
  width = screen->Width();
  height = screen->Height();
  return screen->ReadBlock(0, 0, width, height);
}
