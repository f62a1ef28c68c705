#pragma once

#include "engine/core/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"

namespace Parlex {

// The canvas in the world that holds floating texts. It outlives the scenes; a scene may offer its
// own.
class WorldCanvasManager {
 public:
  static Ref<Transform> Root();
  static void SetRoot(const Ref<Transform>& root);

  static void Bootstrap();     // at every start of the game
  static void ForceRefresh();  // makes the canvas when it is missing
  static void Refresh();       // gives it the size of the screen's orientation

 private:
  static void EnsureCanvas();
};

// Offers its object as the root, until its scene ends.
class WorldCanvasRootSetter : public Component {
 public:
  void OnEnable() override { WorldCanvasManager::SetRoot(&GetTransform()); }
};

class WorldCanvasUtility {
 public:
  static void Push(const Ref<Transform>& transform);  // below the root, with its local values
  static void CheckCanvas();
};

}  // namespace Parlex
