#pragma once

#include <string_view>

#include "engine/animation/animator.h"

namespace ExtensionsAnimator {

// Seconds; 0 for a clip that is not there.
inline float GetLength(const Animator& animator, std::string_view clipName) {
  return animator.ClipLength(clipName);
}

// The state that is named like the clip.
inline void Play(Animator& animator, const AnimationClip& clip, int layer) {
  animator.Play(clip.Name(), layer);
}

}  // namespace ExtensionsAnimator

namespace ExtensionsDiagnostic {
// A place for a breakpoint.
inline void LogCaller(const Object*, int /*line*/ = 0, std::string_view /*memberName*/ = {},
                      std::string_view /*filePath*/ = {}) {}
}  // namespace ExtensionsDiagnostic
