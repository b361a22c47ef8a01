#include "engine/scene/ComponentMemory.h"

#include <new>

namespace engine {

#if defined(__SANITIZE_ADDRESS__)  // the sanitizer finds more when each component has memory of its own

void* ComponentMemory::Take(size_t size) {
  return ::operator new(size);
}
void ComponentMemory::Give(void* memory, size_t) {
  ::operator delete(memory);
}

#else

namespace {

constexpr size_t kStep = 16;  // sizes are rounded up to this, so that classes of about one size share their blocks
constexpr size_t kLargest = 1024;
constexpr size_t kBlock = 64 * 1024;  // size and alignment of a block; by the alignment a piece finds its block

struct FreePiece {
  FreePiece* next;
};

// Memory for components of one size. Begins anew once all its pieces are back, so that the next scene's components lie
// in order again.
struct alignas(kStep) Block {
  size_t pieceSize;
  size_t taken = 0;
  std::byte* rest = First();
  FreePiece* free = nullptr;
  Block* nextWithRoom = nullptr;
  bool isListed = true;

  explicit Block(size_t size) : pieceSize(size) {}

  std::byte* First() { return reinterpret_cast<std::byte*>(this + 1); }
  bool HasRoom() { return free || rest + pieceSize <= reinterpret_cast<std::byte*>(this) + kBlock; }

  void* Take() {
    ++taken;
    if (free) return std::exchange(free, free->next);
    return std::exchange(rest, rest + pieceSize);
  }
  void Give(void* piece) {
    free = new (piece) FreePiece{free};
    if (--taken > 0) return;
    free = nullptr;
    rest = First();
  }
};

Block* withRoom[kLargest / kStep + 1];  // by size; blocks are kept for the next scene

}  // namespace

void* ComponentMemory::Take(size_t size) {
  if (size > kLargest) return ::operator new(size);
  const size_t steps = (size + kStep - 1) / kStep;
  Block*& block = withRoom[steps];
  while (block && !block->HasRoom()) {
    block->isListed = false;
    block = block->nextWithRoom;
  }
  if (!block) block = new (::operator new(kBlock, std::align_val_t(kBlock))) Block(steps * kStep);
  return block->Take();
}

void ComponentMemory::Give(void* memory, size_t size) {
  if (size > kLargest) return ::operator delete(memory);
  auto* block = reinterpret_cast<Block*>(reinterpret_cast<uintptr_t>(memory) & ~(kBlock - 1));
  block->Give(memory);
  if (std::exchange(block->isListed, true)) return;
  Block*& first = withRoom[block->pieceSize / kStep];
  block->nextWithRoom = std::exchange(first, block);
}

#endif

}  // namespace engine
