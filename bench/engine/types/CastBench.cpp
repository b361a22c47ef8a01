/*
 * Compares two ways from one interface of an object to another: As, which relies on what the
 * Describe methods declare, and dynamic_cast. Both benchmarks hold a High as an IFirst and ask for
 * ISecond, which comes in one level up at Middle, beside the branch that leads to IFirst.
 */
#include <benchmark/benchmark.h>

#include "engine/types/TypeBuilder.h"

// Asking an object for one of its interfaces: by its description against dynamic_cast.
namespace engine {

namespace {

class IFirst {
 public:
  ENGINE_INTERFACE(IFirst)
};
class ISecond {
 public:
  ENGINE_INTERFACE(ISecond)
};
class IThird {
 public:
  ENGINE_INTERFACE(IThird)
};
class Low : public IFirst {
 public:
  ENGINE_TYPE(Low)
};
class Middle : public Low, public ISecond {
 public:
  ENGINE_TYPE(Middle)
};
class High : public Middle, public IThird {
 public:
  ENGINE_TYPE(High)
};
void Low::Describe(TypeBuilder<Low>& t) {
  t.Implements<IFirst>();
}
void Middle::Describe(TypeBuilder<Middle>& t) {
  t.Base<Low>().Implements<ISecond>();
}
void High::Describe(TypeBuilder<High>& t) {
  t.Base<Middle>().Implements<IThird>();
}

void ByDescription(benchmark::State& state) {
  High object;
  IFirst* first = &object;
  for (auto _ : state) {
    // Makes the pointer opaque to the compiler, which could otherwise work out the cast once and
    // leave the loop empty.
    benchmark::DoNotOptimize(first);
    benchmark::DoNotOptimize(As<ISecond>(first));
  }
}
BENCHMARK(ByDescription);

void ByDynamicCast(benchmark::State& state) {
  High object;
  IFirst* first = &object;
  for (auto _ : state) {
    benchmark::DoNotOptimize(first);
    benchmark::DoNotOptimize(dynamic_cast<ISecond*>(first));
  }
}
BENCHMARK(ByDynamicCast);

}  // namespace
}  // namespace engine
