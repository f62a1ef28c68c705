#pragma once

#include "engine/core/fields.h"

namespace Game {

// What is saved of a trail.
class ZTL_Trail_Data {
 public:
  bool IsUnlocked() const { return _isUnlocked; }
  void Unlock() { _isUnlocked = true; }
  void Describe(Fields& fields) { fields("_isUnlocked", _isUnlocked); }

 private:
  bool _isUnlocked = false;
};

}  // namespace Game
