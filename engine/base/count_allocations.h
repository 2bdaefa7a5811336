// Counts what a program takes from memory. For one source file of a test or a benchmark: it replaces the program's operator new.
#pragma once

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<long> allocationCount = 0;  // since the start, of all threads

void* operator new(std::size_t size) {
  ++allocationCount;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {  // a sanitizer would bring one that free doesn't know
  ++allocationCount;
  return std::malloc(size);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
