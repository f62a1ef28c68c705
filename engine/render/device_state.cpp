/*
 * Passes a setting on to OpenGL only where it differs from the last one. The methods compare
 * through Changes, which stores the new value in the same step. What is remembered holds only
 * while nobody else touches the same state, so after foreign calls a fresh DeviceState is needed.
 */
#include "engine/render/device_state.h"

#include <utility>

#include "engine/render/blending.h"
#include "engine/render/draw_item.h"

namespace {

template <class T, class Value>
bool Changes(T& last, Value now) {
  return std::exchange(last, static_cast<T>(now)) != static_cast<T>(now);
}

void Switch(unsigned ability, bool on) { on ? glEnable(ability) : glDisable(ability); }

unsigned DeviceFactor(int factor) {
  switch (factor) {
    case BlendFactor::Zero: return GL_ZERO;
    case BlendFactor::SourceAlpha: return GL_SRC_ALPHA;
    case BlendFactor::OneMinusSourceAlpha: return GL_ONE_MINUS_SRC_ALPHA;
    default: return GL_ONE;
  }
}

}  // namespace

void DeviceState::UseProgram(unsigned program) {
  if (Changes(_program, program)) glUseProgram(program);
}

void DeviceState::UseArray(unsigned array) {
  if (Changes(_array, array)) glBindVertexArray(array);
}

void DeviceState::UseTexture(size_t unit, Texture& texture, bool asSeen) {
  if (Changes(_textures[unit], &texture)) texture.BindTo(static_cast<int>(unit), asSeen);
}

void DeviceState::UseBody(unsigned buffer, int body) {
  constexpr auto kBytes = static_cast<GLsizeiptr>(DrawContent::kBodyVectors * sizeof(Vec4));
  // Only the number of the body is compared, so the buffer has to stay the same for as long as
  // this state is in use.
  if (Changes(_body, body)) glBindBufferRange(GL_UNIFORM_BUFFER, 1, buffer, body * kBytes, kBytes);
}

void DeviceState::SetFaces(Cull cull, bool isMirrored) {
  if (Changes(_cull, cull)) {
    Switch(GL_CULL_FACE, cull != Cull::Off);
    if (cull != Cull::Off) glCullFace(cull == Cull::Back ? GL_BACK : GL_FRONT);
  }
  // A mirrored matrix turns the winding around, so the opposite one has to count as the front.
  if (Changes(_isMirrored, isMirrored)) glFrontFace(isMirrored ? GL_CCW : GL_CW);
}

void DeviceState::SetDepth(bool test, bool write) {
  if (Changes(_depthTest, test)) Switch(GL_DEPTH_TEST, test);
  if (Changes(_depthWrite, write)) glDepthMask(write);
}

void DeviceState::SetBlend(int source, int target, bool isMarked) {
  bool isNew = Changes(_source, source);
  // With || the later calls could be left out, and their values would not be remembered.
  isNew |= Changes(_target, target);
  isNew |= Changes(_isMarked, isMarked);
  if (!isNew) return;
  // One and Zero together just replace the target, which needs no blending.
  const bool blends = source != BlendFactor::One || target != BlendFactor::Zero;
  Switch(GL_BLEND, blends);
  if (!blends) return;
  // The target's own alpha is the share that is covered, for pictures without a background.
  const bool adds = target == BlendFactor::One;
  // Covered shares add up: 0.5 over 0.5 leaves 0.5 + 0.5 * (1 - 0.5) = 0.75. Adding light leaves
  // the target's alpha alone. A marked draw of 0.5 lowers it from 1 to 0.5.
  glBlendFuncSeparate(DeviceFactor(source), DeviceFactor(target),
                      adds || isMarked ? GL_ZERO : GL_ONE, adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}
