#pragma once

#include "base/core/components/mono_cached.h"
#include "base/ui/view/view_core.h"

namespace Parlex {

// Goes on a part of a view that moves when the view appears and disappears.
class ViewTransitionEntity : public MonoBase, public ViewPart {
 public:
  void Describe(Fields& fields) override { DescribePart(fields); }
};

class View : public BasicView<MonoCached, ViewRules> {
 public:
  void Describe(Fields& fields) override;
};

}  // namespace Parlex
