#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/core/task.h"

namespace Game {

class Keyboard;
class PlatformFade;

// Cuts a large grid into rectangles that are built as fields of their own.
class Keyboard_Chunk_Planner {
 public:
  struct Rect {
    int RowStart, ColStart, Rows, Cols;
    bool operator==(const Rect&) const = default;
  };
  // The field's size is columns, rows. The rectangles cover it exactly, in order.
  static std::vector<Rect> Plan(const IVec2& fieldSize, int mostKeysPerChunk);
};

// Lets all parts of a large field fade together.
class Keyboard_Chunk_Group : public MonoCached {
 public:
  void Register(const Ref<PlatformFade>& fade);
  // Times of -1 mean each platform's own.
  void NotifyFade(float fadeDuration = -1, float appearDelay = -1, float fadeInDuration = -1);

 private:
  std::vector<Ref<PlatformFade>> _memberFades;
  bool _isNotifying = false;
};

// Lets other platforms, such as the floor below, fade with this key field.
class Keyboard_Linked_Fade : public MonoCached {
 public:
  void NotifyLinkedFades();

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Task<> HookWhenBuilt(CancelToken token);

  Ref<Keyboard> _keyboard;
  std::vector<Ref<PlatformFade>> _linkedFades;
  Ref<PlatformFade> _ownFade;
  CancelToken _cancel;
  bool _isNotifying = false;
};

}  // namespace Game
