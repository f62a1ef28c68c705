#pragma once

#include "engine/scene/component.h"

class Transform;

// Joins two places that no ground connects, such as the ends of a ladder or a gap. Agents cross
// it both ways. Its ends are read after the scene's first OnStart.
class NavigationLink : public Component {
 public:
  void Describe(Fields& fields) override;

  const Ref<Transform>& Start() const { return _start; }  // none: its own object
  void SetStart(Ref<Transform> start) { _start = start; }
  const Ref<Transform>& End() const { return _end; }
  void SetEnd(Ref<Transform> end) { _end = end; }

 private:
  Ref<Transform> _start, _end;
};
