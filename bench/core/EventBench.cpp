#include <benchmark/benchmark.h>

#include "core/events/EventManager.h"
#include "engine/types/TypeBuilder.h"

// A frame's events, published and delivered: the time of each must not grow with their number.
namespace core {

namespace {

class Hit : public GameEventArgs {
 public:
  ENGINE_TYPE(Hit)
  explicit Hit(int64_t damage) : Damage(damage) {}
  int64_t Damage;
};
void Hit::Describe(engine::TypeBuilder<Hit>& t) {
  t.Base<GameEventArgs>();
}

void Frame(benchmark::State& state) {
  EventManager events;
  int64_t sum = 0;
  events.Subscribe<Hit>([&](const Hit& hit) { sum += hit.Damage; }, &events);
  for (auto _ : state) {
    for (int64_t i = 0; i < state.range(0); ++i) events.Publish(Hit(i));
    events.ProcessEvents(0.016f);
  }
  state.SetItemsProcessed(state.iterations() * state.range(0));
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(Frame)->Arg(1000)->Arg(10'000)->Arg(100'000);

}  // namespace

}  // namespace core
