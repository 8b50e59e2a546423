// Counts every request for memory in this program.
#include <atomic>
#include <cstdlib>
#include <new>

#include "Benchmarks/Figure.h"

namespace {

std::atomic<int64_t> gCount = 0;

void* Allocate(size_t size, size_t alignment) {
    gCount.fetch_add(1, std::memory_order_relaxed);
    void* memory = std::aligned_alloc(alignment, (size + alignment - 1) / alignment * alignment);
    if (!memory) throw std::bad_alloc();
    return memory;
}

}  // namespace

int64_t quenrel::AllocationCount() { return gCount; }

void* operator new(size_t size) { return Allocate(size + !size, alignof(std::max_align_t)); }
void* operator new(size_t size, std::align_val_t alignment) {
    return Allocate(size + !size, static_cast<size_t>(alignment));
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
void operator delete(void* memory, std::align_val_t) noexcept { std::free(memory); }
void operator delete(void* memory, size_t, std::align_val_t) noexcept { std::free(memory); }
