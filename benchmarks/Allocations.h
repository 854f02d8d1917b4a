#pragma once

#include <cstdlib>
#include <new>

/// How often this thread has taken memory. Replaces the program's operators: include it in the one
/// file of a benchmark.
inline thread_local long allocations = 0;

// Not inlined, or the compiler would see new and free together and take it for a mistake.
[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
