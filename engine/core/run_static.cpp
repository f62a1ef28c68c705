/*
 * A linked stack of touched states; those touched during a Reset are drained too.
 */
#include "engine/core/run_static.h"

namespace {
RunStaticBase* first = nullptr;
}

void RunStaticBase::Touched() {
  _next = first;
  first = this;
}

void RunStaticBase::ResetAll() {
  while (RunStaticBase* state = first) {
    first = state->_next;
    state->Reset();
  }
}
