#pragma once

#include "base/ui/animation/animation_sequence.h"
#include "legacy/components.h"

namespace Yarnkit {

using Parlex::ActionOnDisable;
using Parlex::ActionOnEnable;

// Plays authored steps, the same ones as in the base library. The sequence is built at its first
// use and plays at once; to drive it by hand, advance it.
class AnimationSequence : public MonoCached {
 public:
  Sequence sequence() { return _plan.Get(); }

  // These do nothing while there is no sequence.
  void Play() { _plan.Current().Play(); }
  void Restart() { _plan.Current().Restart(); }

  void Describe(Fields& fields) override { _plan.Describe(fields); }
  void OnEnable() override { _plan.OnEnable(); }
  void OnDisable() override { _plan.OnDisable(); }
  void OnDestroy() override { _plan.Current().Kill(); }

 private:
  Parlex::AnimationSequencePlan _plan{*this,
                                      {.pausesWhenBuilt = false,
                                       .buildsOnEnable = false,
                                       .leavesTargetsAtEnd = false,
                                       .transformsAlwaysStart = false,
                                       .measuresTheWay = false}};
};

}  // namespace Yarnkit
