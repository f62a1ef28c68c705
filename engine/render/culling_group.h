#pragma once

#include <vector>

#include "engine/core/event.h"
#include "engine/scene/transform.h"

// Watches how far places are from a reference and raises an event when one changes its distance
// band. Band 0 is nearer than the first distance. Every place starts in band 0, so whatever is far
// away is reported at the first look, before the first picture.
class CullingGroup {
 public:
  struct Change {
    int index, band;
  };

  CullingGroup();
  ~CullingGroup();
  CullingGroup(const CullingGroup&) = delete;
  CullingGroup& operator=(const CullingGroup&) = delete;

  void SetPlaces(std::vector<Vec3> places);  // back to band 0
  void SetDistances(std::vector<float> ascending);
  void SetReference(Ref<Transform> reference);  // no events while it is gone

  Event<const Change&> changed;

  void Evaluate();  // the engine does it once a frame, before cameras draw

 private:
  std::vector<Vec3> _places;
  std::vector<int> _bands;
  std::vector<float> _distances;
  Ref<Transform> _reference;
};
