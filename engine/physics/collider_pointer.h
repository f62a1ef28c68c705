#pragma once

// Lets a component react to the mouse on the colliders of its object, right after OnUpdate. The
// nearest collider under the mouse gets the calls, a 2D one before a 3D one.
class IColliderPointer {
 public:
  virtual ~IColliderPointer() = default;
  virtual void OnMouseEnter() {}
  virtual void OnMouseOver() {}  // each frame
  virtual void OnMouseExit() {}
  virtual void OnMouseDown() {}  // left button
  virtual void OnMouseUp() {}    // goes to the one that got the down, wherever the mouse is
};
