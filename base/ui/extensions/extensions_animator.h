#pragma once

#include <string_view>

#include "engine/animation/animator.h"

namespace ExtensionsAnimator {

// In seconds; 0 for a missing clip.
inline float GetLength(const Animator& animator, std::string_view clipName) {
  return animator.ClipLength(clipName);
}

// Plays the state that has the clip's name.
inline void Play(Animator& animator, const AnimationClip& clip, int layer) {
  animator.Play(clip.Name(), layer);
}

}  // namespace ExtensionsAnimator

namespace ExtensionsDiagnostic {
// A place for a breakpoint.
inline void LogCaller(const Object*, int /*line*/ = 0, std::string_view /*memberName*/ = {},
                      std::string_view /*filePath*/ = {}) {}
}  // namespace ExtensionsDiagnostic
