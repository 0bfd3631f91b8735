#include "data/node_pool.h"

#include <cstdint>
#include <mutex>
#include <new>
#include <vector>

#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(begin, size) (void)0
#define ASAN_UNPOISON_MEMORY_REGION(begin, size) (void)0
#endif

namespace game {
namespace {

constexpr uint32_t pileSize = 512;

struct Piece {
  Piece* next;
};

struct Pile {
  Piece* top = nullptr;
  uint32_t count = 0;
};

// Full piles that no thread holds. It outlives every static tree.
struct Store {
  std::mutex lock;
  std::vector<Pile> full;
  std::vector<void*> blocks;  // all memory ever taken, so that it stays reachable
};

Store& store() {
  static Store& store = *new Store;
  return store;
}

// Not destroyed when its thread ends: trees in static variables are freed later still.
struct Hand {
  Pile current, spare;
};
constinit thread_local Hand hand;

void putAway(Pile& pile) {
  if (!pile.top) return;
  std::lock_guard hold(store().lock);
  store().full.push_back(std::exchange(pile, {}));
}

// Empties the hand of a thread that ends.
struct LastWill {
  ~LastWill() {
    putAway(hand.current);
    putAway(hand.spare);
  }
};

void promiseToPutAway() { static thread_local LastWill will; }

Pile fresh() {
  auto* block = static_cast<char*>(::operator new(pileSize* NodePool::pieceSize));
  Pile pile;
  for (uint32_t k = pileSize; k-- > 0;) {
    auto* piece = reinterpret_cast<Piece*>(block + k * NodePool::pieceSize);
    piece->next = std::exchange(pile.top, piece);
    ASAN_POISON_MEMORY_REGION(piece, NodePool::pieceSize);
  }
  pile.count = pileSize;
  store().blocks.push_back(block);
  return pile;
}

void refill() {
  promiseToPutAway();
  if (hand.spare.top) {
    hand.current = std::exchange(hand.spare, {});
    return;
  }
  std::lock_guard hold(store().lock);
  auto& full = store().full;
  if (full.empty()) {
    hand.current = fresh();
  } else {
    hand.current = full.back();
    full.pop_back();
  }
}

void makeRoom() {
  promiseToPutAway();
  putAway(hand.spare);
  hand.spare = std::exchange(hand.current, {});
}

}  // namespace

void* NodePool::take() {
  auto& pile = hand.current;
  if (!pile.top) refill();
  Piece* piece = pile.top;
  ASAN_UNPOISON_MEMORY_REGION(piece, pieceSize);
  pile.top = piece->next;
  --pile.count;
  return piece;
}

void NodePool::give(void* memory) {
  auto& pile = hand.current;
  if (pile.count == pileSize) makeRoom();
  auto* piece = static_cast<Piece*>(memory);
  piece->next = std::exchange(pile.top, piece);
  ++pile.count;
  ASAN_POISON_MEMORY_REGION(piece, pieceSize);
}

}  // namespace game
