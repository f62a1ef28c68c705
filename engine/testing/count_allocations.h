#pragma once

#include <atomic>
#include <cstdlib>
#include <new>

// Counts every allocation of a program. Only one of its files can include this.
inline std::atomic<long> allocationCount = 0;

#ifndef __SANITIZE_ADDRESS__  // which brings its own operators: the count stays at 0
[[gnu::noinline]] void* operator new(size_t size) {
  ++allocationCount;
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif
