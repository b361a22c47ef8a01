/*
 * Times batches of ray casts against the world's current collision data. Each sample runs every
 * row of kTests in turn, through the job or by a direct call, and records the milliseconds in the
 * counter with the same index. Both ways end in the same casting function, which restarts its
 * random numbers in each call. After the last sample the averages are logged and the system stops.
 */
#include "battle/raid/debug/RayCastPerformanceTestSystem.h"

#include "battle/rules/world/CollisionCasts.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::CollisionWorld;
using engine::Vec3;

namespace {

const engine::Logger kLog = engine::Logger::Get("RayCastPerformanceTestSystem");

constexpr int32_t kTicksPerSample = 10;
// With ten ticks for each sample, a full run takes at least 5010 updates.
constexpr int32_t kSamples = 501;

struct Test {
  int32_t Rays;
  bool UseCompiledJob;
  bool FixedCast;  // towards one of four points; else towards any point in a quarter of the plane
};
// Every combination of ray count, job and target kind. One sample casts 44,400 rays in a single
// update: 11,100 for each of the four combinations of job and target kind.
constexpr Test kTests[] = {
    {100, true, false},   {1000, true, false},   {10000, true, false}, {100, false, false},
    {1000, false, false}, {10000, false, false}, {100, true, true},    {1000, true, true},
    {10000, true, true},  {100, false, true},    {1000, false, true},  {10000, false, true},
};

// Casts the same rays each time. Returns how many hit something.
int32_t PerformRayCastWithoutJob(const CollisionWorld& collisionWorld, int32_t rayCastsCount, bool fixedCast) {
  constexpr Vec3 kStart{0, 0.5f, 0};
  constexpr Vec3 kTargets[] = {{100, 0.5f, 0}, {-100, 0.5f, 0}, {0, 0.5f, 100}, {0, 0.5f, -100}};
  // The fixed state gives the job and the direct call identical rays, so their times and hits can
  // be compared.
  auto random = engine::Xorshift32::FromState(1672977111);
  int32_t hits = 0;
  for (int32_t i = 0; i < rayCastsCount; ++i) {
    Vec3 end = kStart;
    if (fixedCast) {
      end = kTargets[random.NextIndex(std::size(kTargets))];
    } else {
      // The end keeps the start's height of 0.5, so the rays are level. A random 0.5 gives 75
      // here.
      end.x = 50 + 50 * random.NextFloat();
      end.z = 50 + 50 * random.NextFloat();
    }
    engine::CollisionHit hit;
    hits += collisionWorld.CastRay(kStart, end, kMapRay, hit);
  }
  return hits;
}

// Holds references to the collision world and the hit count, so both must outlive the job.
struct PerformRayCastsJob {
  const engine::CollisionWorld& CollisionWorld;
  int32_t RayCastsCount;
  bool FixedCast;
  int32_t& HitsCount;

  void Execute() const { HitsCount = PerformRayCastWithoutJob(CollisionWorld, RayCastsCount, FixedCast); }
};

void PerformRayCastTest(const CollisionWorld& collisionWorld, const Test& test, core::PerformanceCounter& counter) {
  constexpr float kSampleTime = 0.01f;
  const engine::Stopwatch stopwatch;
  int32_t hits = 0;
  if (test.UseCompiledJob) {
    // Execute runs here on the calling thread, so hits is filled before the stopwatch is read.
    PerformRayCastsJob{collisionWorld, test.Rays, test.FixedCast, hits}.Execute();
  } else {
    hits = PerformRayCastWithoutJob(collisionWorld, test.Rays, test.FixedCast);
  }
  // Read before recording and logging, so that their cost isn't measured.
  const int64_t nanoseconds = stopwatch.Nanoseconds();
  const double milliseconds = static_cast<double>(nanoseconds) / 1e6;
  counter.RecordValue(static_cast<float>(milliseconds), kSampleTime);
  kLog.Info("Rays cast (count={Count};job={Job};ns={Nanoseconds};ms={Milliseconds};hits={Hits})", test.Rays,
            test.UseCompiledJob, nanoseconds, milliseconds, hits);
}

}  // namespace

void RayCastPerformanceTestSystem::Describe(engine::TypeBuilder<RayCastPerformanceTestSystem>& t) {
  t.Base<engine::System>();
}
void RayCastPerformanceTestSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).ByHand();
}

RayCastPerformanceTestSystem::RayCastPerformanceTestSystem()
    : _performanceCounters(std::size(kTests), core::PerformanceCounter(500, 300, true)) {}

void RayCastPerformanceTestSystem::OnUpdate() {
  if (++_tickPassed < kTicksPerSample) return;
  _tickPassed = 0;
  // Without the physics system there is nothing to measure. The sample isn't counted, and the next
  // attempt comes ten ticks later.
  if (!GetWorld().Find<engine::BuildPhysicsSystem>()) return;
  const CollisionWorld& collisionWorld = GetWorld().Physics().Collisions();
  for (size_t i = 0; i < std::size(kTests); ++i) PerformRayCastTest(collisionWorld, kTests[i], _performanceCounters[i]);

  if (++_samplesCount < kSamples) return;
  // Stops further updates, so the averages are logged once.
  SetEnabled(false);
  for (size_t i = 0; i < std::size(kTests); ++i)
    kLog.Info("Average of rays (count={Count};job={Job};fixed={Fixed};ms={Milliseconds})", kTests[i].Rays,
              kTests[i].UseCompiledJob, kTests[i].FixedCast, _performanceCounters[i].AverageValue());
}

}  // namespace battle
