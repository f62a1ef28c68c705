/*
 * Draws one triangle over a whole target with small fragment programs that copy, convert, smooth
 * or blur a picture or add a glow to it. A public method sets blending, binds its source to
 * texture unit 0, gets a compiled pass from Find and draws with Run. Bloom and depth of field go
 * through smaller pictures first, which Resize keeps at the right size. Programs, small pictures
 * and the vertex array are shared in s_passes. Run leaves depth and culling state changed, and
 * Resize can replace what unit 0 holds, so it has to come before the source is bound.
 */
#include "engine/render/full_screen.h"

#include <map>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/render/gpu.h"

namespace {

// The corners come from gl_VertexID alone: 0, 1 and 2 give v_Uv (0,0), (2,0) and (0,2), so the
// positions (-1,-1), (3,-1) and (-1,3). This one triangle reaches past the target, and inside the
// target v_Uv runs from 0 to 1.
const char* const kVertex = R"(#version 300 es
out vec2 v_Uv;
void main() {
  v_Uv = vec2(float(gl_VertexID & 1), float(gl_VertexID >> 1)) * 2.0;
  gl_Position = vec4(v_Uv * 2.0 - 1.0, 0.0, 1.0);
})";

// Find puts this in front of the code of a pass, so the pieces below have no declarations of their
// own. The version line must stay the very first thing in the text.
const char* const kBegin = R"(#version 300 es
precision highp float;
uniform sampler2D u_Picture;
uniform sampler2D u_Depth;
uniform vec4 u_Values;
uniform vec4 u_Texel;
in vec2 v_Uv;
out vec4 o_Color;
)";

const char* const kCopy = "void main() { o_Color = texture(u_Picture, v_Uv); }";

// Light above white keeps its hue and pales only slowly.
#define SETTLED                                                               \
  "vec4 Settled() {\n"                                                        \
  "  vec4 color = texture(u_Picture, v_Uv);\n"                                \
  "  float most = max(color.r, max(color.g, color.b));\n"                     \
  "  if (most <= 1.0) return color;\n"                                        \
  "  return vec4(mix(color.rgb / most, vec3(1.0), 0.5 - 0.5 / most), 1.0);\n" \
  "}\n"

const char* const kSettle = SETTLED "void main() { o_Color = Settled(); }";

// The same curve as ToSeen in material.cpp. Both halves are worked out and then mixed, so the max
// with 0 matters even where the low half is chosen: pow of a negative number is undefined and
// could spoil the mix.
const char* const kEncode = SETTLED R"(void main() {
  vec4 color = Settled();
  vec3 low = color.rgb * 12.92;
  vec3 high = 1.055 * pow(max(color.rgb, vec3(0.0)), vec3(1.0 / 2.4)) - 0.055;
  o_Color = vec4(mix(high, low, vec3(lessThan(color.rgb, vec3(0.0031308)))), color.a);
})";

// An edge runs across the direction in which brightness changes: colours are mixed along it, and
// further along only where that brings in nothing from other things.
const char* const kSmoothEdges = R"(
float Brightness(vec3 color) { return dot(color, vec3(0.3, 0.59, 0.11)); }
vec4 Texel(vec2 texels) { return texture(u_Picture, v_Uv + texels * u_Texel.xy); }
vec3 Read(vec2 texels) { return Texel(texels).rgb; }

void main() {
  vec4 own = Texel(vec2(0.0));
  vec4 corners[4] = vec4[4](Texel(vec2(-1.0, -1.0)), Texel(vec2(1.0, -1.0)),
                            Texel(vec2(-1.0, 1.0)), Texel(vec2(1.0, 1.0)));
  float middle = Brightness(own.rgb);
  float a = Brightness(corners[0].rgb), b = Brightness(corners[1].rgb);
  float c = Brightness(corners[2].rgb), d = Brightness(corners[3].rgb);
  float leastAround = min(min(a, b), min(c, d)), mostAround = max(max(a, b), max(c, d));
  float least = min(middle, leastAround), most = max(middle, mostAround);
  vec2 along = vec2(c + d - a - b, a + c - b - d);
  float shortest = min(abs(along.x), abs(along.y)) + max((a + b + c + d) * 0.03, 0.008);
  along = clamp(along / shortest, -8.0, 8.0);
  vec3 near = 0.5 * (Read(along * (1.0 / 3.0 - 0.5)) + Read(along * (2.0 / 3.0 - 0.5)));
  vec3 far = 0.5 * near + 0.25 * (Read(along * -0.5) + Read(along * 0.5));
  float brightness = Brightness(far);
  vec3 smoothed = brightness < least || brightness > most ? near : far;
  // Things thinner than a pixel would show as dots, so they fade into their surroundings.
  float thin = clamp(max(leastAround - middle, middle - mostAround) * 8.0, 0.0, 0.35);
  vec4 around = 0.25 * (corners[0] + corners[1] + corners[2] + corners[3]);
  smoothed = mix(smoothed, around.rgb, thin);
  // A lowered alpha marks letters in the world.
  bool isLetter = min(min(own.a, min(corners[0].a, corners[1].a)),
                      min(corners[2].a, corners[3].a)) < 0.9;
  bool isFlat = most - least < max(0.05, most * 0.125);
  o_Color = vec4(isLetter || isFlat ? own.rgb : smoothed, 1.0);
})";

// What is brighter than the threshold; four reads cover a block of four by four texels.
const char* const kBright = R"(void main() {
  vec3 sum = vec3(0.0);
  for (int i = 0; i < 4; ++i) {
    vec2 corner = vec2(float(i & 1), float(i >> 1)) * 2.0 - 1.0;
    vec3 color = min(texture(u_Picture, v_Uv + corner * u_Texel.xy).rgb, vec3(8.0));
    float brightest = max(color.r, max(color.g, color.b));
    sum += color * max(brightest - u_Values.x, 0.0) / max(brightest, 0.0001);
  }
  o_Color = vec4(sum * 0.25, 1.0);
})";

// One direction of a blur; u_Values.xy holds the direction and the reach. The weights add up to 1
// (0.227 + 2 * 0.316 + 2 * 0.0705), so brightness is kept. At a reach of 1 the reads fall between
// texels 1 and 2 and between 3 and 4, so linear filtering makes five reads cover nine texels.
const char* const kBlur = R"(void main() {
  vec2 step = u_Texel.xy * u_Values.xy;
  vec4 sum = texture(u_Picture, v_Uv) * 0.227;
  sum += (texture(u_Picture, v_Uv + step * 1.385) + texture(u_Picture, v_Uv - step * 1.385)) * 0.316;
  sum += (texture(u_Picture, v_Uv + step * 3.231) + texture(u_Picture, v_Uv - step * 3.231)) * 0.0705;
  o_Color = sum;
})";

// For a target a quarter as wide and high. u_Texel is that of the source: each read lies one
// source texel off the middle, between four texels, so four reads average a block of four by four.
const char* const kShrink = R"(void main() {
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 4; ++i)
    sum += texture(u_Picture, v_Uv + (vec2(float(i & 1), float(i >> 1)) * 2.0 - 1.0) * u_Texel.xy);
  o_Color = sum * 0.25;
})";

// u_Depth holds no depth here but the wide part of the bloom, which AddBloom binds to unit 1.
const char* const kShine = R"(void main() {
  o_Color = texture(u_Picture, v_Uv) * u_Values.x + texture(u_Depth, v_Uv) * u_Values.y;
})";

// How far out of focus a place is, 0 to 1. u_Values: focus distance, strength, near, far (below 0:
// the depth grows evenly with the distance).
const char* const kFocus = R"(
float OutOfFocus(vec2 uv) {
  float depth = texture(u_Depth, uv).r;
  float near = u_Values.z, far = abs(u_Values.w);
  float distance = u_Values.w < 0.0 ? mix(near, far, depth)
                                    : 2.0 * near * far / (far + near - (depth * 2.0 - 1.0) * (far - near));
  float off = abs(distance - u_Values.x) / (distance * max(u_Values.x, 0.0001));
  return clamp(off * 4.0 * u_Values.y - 0.15, 0.0, 1.0);
}
)";

// Half as large. Sharp places hardly count, so that they do not bleed into the blur around them;
// the alpha keeps how blurred the place is.
const char* const kGather = R"(
void main() {
  ivec2 last = textureSize(u_Picture, 0) - 1;
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 4; ++i) {
    ivec2 texel = min(ivec2(gl_FragCoord.xy) * 2 + ivec2(i & 1, i >> 1), last);
    float weight = max(OutOfFocus((vec2(texel) + 0.5) / vec2(last + 1)), 0.002);
    sum += vec4(texelFetch(u_Picture, texel, 0).rgb, 1.0) * weight;
  }
  // Smoothed edges of sharp things reach a pixel further than their depth.
  float least = 1.0;
  for (int i = 0; i < 4; ++i) {
    vec2 corner = gl_FragCoord.xy * 2.0 + (vec2(float(i & 1), float(i >> 1)) - 0.5) * 3.0;
    least = min(least, OutOfFocus(corner / vec2(last + 1)));
  }
  o_Color = vec4(sum.rgb / sum.a, min(sum.a * 0.25, least));
})";

// Reads a disc: the middle, five places at half the radius and seven at the full one. The squared
// alpha lets sharp places count for little, and 0.0002 keeps the sum above 0 when all are sharp.
// texelFetch is used so that filtering does not mix neighbours before they are weighed; the clamp
// to 0.9999 keeps its index inside the picture.
const char* const kSoften = R"(
void main() {
  const vec2 kPlaces[13] = vec2[13](vec2(0.0), vec2(0.5, 0.0), vec2(0.155, 0.476), vec2(-0.405, 0.294),
      vec2(-0.405, -0.294), vec2(0.155, -0.476), vec2(0.951, 0.309), vec2(0.454, 0.891),
      vec2(-0.309, 0.951), vec2(-0.988, 0.156), vec2(-0.707, -0.707), vec2(0.156, -0.988),
      vec2(0.891, -0.454));
  vec2 size = vec2(textureSize(u_Picture, 0));
  float own = max(texture(u_Picture, v_Uv).a, 0.25);
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 13; ++i) {
    vec2 uv = clamp(v_Uv + kPlaces[i] * u_Texel.zw * own, vec2(0.0), vec2(0.9999));
    vec4 near = texelFetch(u_Picture, ivec2(uv * size), 0);
    sum += vec4(near.rgb, 1.0) * (near.a * near.a + 0.0002);
  }
  o_Color = vec4(sum.rgb / sum.a, 1.0);
})";

// The depth is read for each pixel of the full-size target, so the border between sharp and
// blurred follows the real outlines although the blurred colours are half as large. From 0.35 on,
// the blurred picture covers the sharp one completely.
const char* const kLayOver = R"(
void main() { o_Color = vec4(texture(u_Picture, v_Uv).rgb, smoothstep(0.0, 0.35, OutOfFocus(v_Uv))); })";

struct Pass {
  GpuObject program;
  // Stays -1 when the program does not use the uniform; Run then leaves it out.
  int values = -1, texel = -1;
};

// A small picture between two passes.
struct Between {
  GpuObject texture, framebuffer;
  int width = 0, height = 0;
};

struct Passes {
  // The key is the address of the text, not its content, so a pass has to be asked for with the
  // same constant each time.
  std::map<const char*, Pass> passes;
  Between quarter[2], sixteenth[2], half[2];
  // Has no attributes, but core desktop OpenGL draws nothing without a vertex array bound.
  GpuObject array;
};
RunStatic<Passes> s_passes;

// Builds a pass on first use and returns the kept one afterwards. The entry is made before the
// program is built, so a failed build is logged once and not tried again at each draw. needsFocus
// counts only on the first call for a text and puts the OutOfFocus function in front of it.
Pass& Find(const char* code, bool needsFocus = false) {
  auto [known, isNew] = s_passes->passes.try_emplace(code);
  Pass& pass = known->second;
  if (!isNew) return pass;
  std::string error;
  pass.program =
      Gpu::BuildProgram(kVertex, std::string(kBegin) + (needsFocus ? kFocus : "") + code, error);
  if (!pass.program) Log::Error("a full-screen pass does not compile: " + error);
  const unsigned id = pass.program.Id();
  // glUniform1i acts on the program in use, so this comes first. The texture units never change,
  // so setting them once is enough.
  glUseProgram(id);
  glUniform1i(glGetUniformLocation(id, "u_Picture"), 0);
  glUniform1i(glGetUniformLocation(id, "u_Depth"), 1);
  pass.values = glGetUniformLocation(id, "u_Values");
  pass.texel = glGetUniformLocation(id, "u_Texel");
  return pass;
}

void Resize(Between& picture, int width, int height) {
  width = std::max(1, width);
  height = std::max(1, height);
  // A texture that outlived its device reads as 0, so it is made again here even when the size is
  // the same.
  if (picture.texture && picture.width == width && picture.height == height) return;
  picture.width = width;
  picture.height = height;
  // Storage from glTexStorage2D cannot change its size, so another size needs a new texture. The
  // assignment swaps, and the old object is freed with the temporary.
  picture.texture = GpuObject(GpuObject::Kind::Texture);
  picture.framebuffer = GpuObject(GpuObject::Kind::Framebuffer);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, picture.texture.Id());
  // Stored encoded but read and blended as linear light, so the blurs average light. Alpha is not
  // encoded, which suits the blur amount that kGather keeps there.
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_SRGB8_ALPHA8, width, height);
  // The blur and shrink passes read between texels on purpose and need linear filtering.
  for (unsigned filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
  // Reads beyond the border repeat the outermost texels instead of bringing in light from the
  // opposite side.
  for (unsigned wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
  picture.texture.SetBytes(static_cast<int64_t>(width) * height * 4);
  glBindFramebuffer(GL_FRAMEBUFFER, picture.framebuffer.Id());
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.texture.Id(),
                         0);
}

// Draws a pass into the framebuffer and leaves it bound. The caller sets blending and textures
// before. Depth test, culling and depth writes stay off afterwards, so whoever draws or clears
// depth next has to turn them on again.
void Run(const Pass& pass, unsigned framebuffer, int width, int height, const Vec4& values,
         const Vec4& texel) {
  Passes& state = *s_passes;
  if (!state.array) state.array = GpuObject(GpuObject::Kind::VertexArray);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glViewport(0, 0, width, height);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glDepthMask(GL_FALSE);
  glUseProgram(pass.program.Id());
  if (pass.values >= 0) glUniform4f(pass.values, values.x, values.y, values.z, values.w);
  if (pass.texel >= 0) glUniform4f(pass.texel, texel.x, texel.y, texel.z, texel.w);
  glBindVertexArray(state.array.Id());
  glDrawArrays(GL_TRIANGLES, 0, 3);
  glBindVertexArray(0);
}

void Bind(const Between& picture) {
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, picture.texture.Id());
}

// The size of one texel in texture coordinates. The last two numbers are free for the pass;
// AddDepthOfField puts its blur radius there.
Vec4 TexelOf(int width, int height) {
  return {1.0f / static_cast<float>(width), 1.0f / static_cast<float>(height), 0, 0};
}

}  // namespace

// Unlike the other passes, this one leaves framebuffer 0 bound instead of its target.
void FullScreen::Copy(Texture& source, unsigned framebuffer, int width, int height) {
  glDisable(GL_BLEND);
  source.BindTo(0, false);
  Run(Find(kCopy), framebuffer, width, height, {}, {});
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void FullScreen::Settle(Texture& source, unsigned framebuffer, int width, int height) {
  glDisable(GL_BLEND);
  source.BindTo(0, false);
  Run(Find(kSettle), framebuffer, width, height, {}, {});
}

void FullScreen::Encode(Texture& source, unsigned framebuffer, int width, int height) {
  glDisable(GL_BLEND);
  source.BindTo(0, false);
  Run(Find(kEncode), framebuffer, width, height, {}, {});
}

// Reads and writes the colours as stored where the device can, so that edges are judged by
// brightness as seen. The texel size is made from the target's size, so source and target should
// be equally large.
void FullScreen::SmoothEdges(Texture& source, unsigned framebuffer, int width, int height) {
  glDisable(GL_BLEND);
  source.BindTo(0, true);
  RawColorWrites raw;
  Run(Find(kSmoothEdges), framebuffer, width, height, {}, TexelOf(width, height));
}

void FullScreen::Present(Texture& source, unsigned framebuffer, int width, int height) {
  glDisable(GL_BLEND);
  source.BindTo(0, true);
  // Where stored values cannot be read raw, the read yields linear light, and the shader has to
  // encode it again. Otherwise a plain copy passes the stored values on.
  bool encode = source.Settings().isColor && !Gpu::Can().rawColorReads;
  // With some drivers the window encodes colours by itself, but these are encoded already.
  RawColorWrites raw;
  Run(Find(encode ? kEncode : kCopy), framebuffer, width, height, {}, {});
}

// Keeps the bright parts at a quarter of the width and height, blurs them, shrinks a copy to a
// sixteenth and blurs that too, then adds both to the framebuffer. For 1920 by 1080 the small
// pictures are 480 by 270 and 120 by 67. Blending stays on afterwards.
void FullScreen::AddBloom(Texture& color, unsigned framebuffer, int width, int height,
                          const Bloom& bloom) {
  Passes& state = *s_passes;
  int smallWidth = std::max(1, width / 4), smallHeight = std::max(1, height / 4);
  for (Between& picture : state.quarter) Resize(picture, smallWidth, smallHeight);
  glDisable(GL_BLEND);
  color.BindTo(0, false);
  // With a threshold of 0.9, a colour whose brightest channel is 1.5 keeps (1.5 - 0.9) / 1.5 = 0.4
  // of its light; at 0.9 or below nothing is left.
  Run(Find(kBright), state.quarter[0].framebuffer.Id(), smallWidth, smallHeight,
      {bloom.threshold.Or(0.9f), 0, 0, 0}, TexelOf(width, height));
  float radius = bloom.radius.Or(1);
  // Blurs sideways from picture 0 into 1, then upwards from 1 back into 0, so the result is in
  // picture 0. Two pictures are needed because one cannot be read while it is drawn into.
  auto blur = [&](Between(&pictures)[2], float reach) {
    for (int i = 0; i < 2; ++i) {
      Bind(pictures[i]);
      Between& target = pictures[1 - i];
      Run(Find(kBlur), target.framebuffer.Id(), target.width, target.height,
          {i ? 0 : reach, i ? reach : 0, 0, 0}, TexelOf(target.width, target.height));
    }
  };
  blur(state.quarter, radius);
  // The wide part of the bloom needs no detail.
  for (Between& picture : state.sixteenth) Resize(picture, smallWidth / 4, smallHeight / 4);
  Between& wide = state.sixteenth[0];
  Bind(state.quarter[0]);
  // kShrink steps by texels of its source, so it gets the size of the quarter picture, not that of
  // the target.
  Run(Find(kShrink), wide.framebuffer.Id(), wide.width, wide.height, {},
      TexelOf(smallWidth, smallHeight));
  blur(state.sixteenth, radius);
  glEnable(GL_BLEND);
  // Adds the colours and keeps the alpha of the target.
  glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
  // This also takes the source picture off unit 0, which matters when the framebuffer draws into
  // that same picture.
  Bind(state.quarter[0]);
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, wide.texture.Id());
  // The default of 0.35 is split into 0.14 for the narrow glow and 0.21 for the wide one.
  float intensity = bloom.intensity.Or(0.35f);
  Run(Find(kShine), framebuffer, width, height, {intensity * 0.4f, intensity * 0.6f, 0, 0}, {});
}

// Gathers colour and blur amount at half size, softens that into a second picture and lays it over
// the sharp one by how far out of focus a pixel is. Blending stays on afterwards.
void FullScreen::AddDepthOfField(Texture& color, unsigned depthTexture, unsigned framebuffer,
                                 int width, int height, float near, float far, bool orthographic,
                                 const DepthOfField& depthOfField) {
  Passes& state = *s_passes;
  int halfWidth = std::max(1, width / 2), halfHeight = std::max(1, height / 2);
  for (Between& picture : state.half) Resize(picture, halfWidth, halfHeight);
  // With focus at 10 and strength 1, a place at distance 5 gives 5 / (5 * 10) = 0.1, then 0.1 * 4
  // - 0.15 = 0.25. At 20 it is 0.05. The minus sign on far only tells the shader that the depth is
  // orthographic.
  Vec4 values(std::max(0.0f, depthOfField.focusDistance.Or(10)), depthOfField.strength.Or(1), near,
              orthographic ? -far : far);
  // The widest blur is a share of the picture's height.
  Vec4 texel = TexelOf(halfWidth, halfHeight);
  texel.w = 0.016f;
  // Makes the blur round on the screen: at 1920 by 1080, z is 0.009, and 0.009 of the width is as
  // many pixels as 0.016 of the height, about 17.
  texel.z = texel.w * static_cast<float>(height) / static_cast<float>(width);
  auto bindDepth = [&] {
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, depthTexture);
  };
  glDisable(GL_BLEND);
  color.BindTo(0, false);
  bindDepth();
  Run(Find(kGather, true), state.half[0].framebuffer.Id(), halfWidth, halfHeight, values, texel);
  Bind(state.half[0]);
  Run(Find(kSoften), state.half[1].framebuffer.Id(), halfWidth, halfHeight, values, texel);
  glEnable(GL_BLEND);
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
  Bind(state.half[1]);
  bindDepth();
  // A texture may not be read while it belongs to the framebuffer that is drawn into.
  auto attachDepth = [framebuffer](unsigned texture) {
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, texture, 0);
  };
  // The depth is bound for reading on unit 1, so it has to leave the framebuffer before the draw
  // and come back after it, or later drawing would have no depth.
  attachDepth(0);
  Run(Find(kLayOver, true), framebuffer, width, height, values, texel);
  attachDepth(depthTexture);
}
