/*
 * Updates registered objects in buckets, one for each frequency in use. ManualTick advances the
 * timer and visits the buckets that are due; each visit updates a slice of the queue, and the
 * index carries the pass over to the next frame. A map holds the last update time of each object,
 * from which its own delta time follows.
 */
#include "core/time/SparseUpdateManager.h"

#include <algorithm>
#include <exception>

#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/scope/ScopeBuilder.h"

namespace core {

namespace {

using Frequency = ISparseTickable::Frequency;

const engine::Logger kLog = engine::Logger::Get("SparseUpdateManager");

// A wish of 3 becomes Five, and 0 becomes One. Anything above 15 becomes Thirty, even 60.
Frequency FrequencyOf(const ISparseTickable& tickable) {
  const int32_t wanted = tickable.GetUpdateFrequencyPerSecond();
  for (Frequency frequency : {Frequency::One, Frequency::Two, Frequency::Five, Frequency::Ten, Frequency::Fifteen})
    if (wanted <= static_cast<int32_t>(frequency)) return frequency;
  return Frequency::Thirty;
}

// Rounds the quotient up, and returns at least 1, so the result can be a divisor.
int32_t DivideUp(int32_t a, int32_t b) {
  return std::max((a + b - 1) / b, 1);
}

}  // namespace

SparseUpdateManager::SparseUpdateManager(std::span<ISparseTickable* const> tickables) {
  for (ISparseTickable* tickable : tickables) Add(*tickable);
}

void SparseUpdateManager::Add(ISparseTickable& tickable) {
  // The timer's current value becomes the last update time, so the first delta time counts from
  // here.
  if (!_tickables.try_emplace(&tickable, UpdateData{_timer}).second) {
    kLog.Error("Tickable is already added");
    return;
  }
  const Frequency frequency = FrequencyOf(tickable);
  Bucket* bucket = FindBucket(frequency);
  if (!bucket) bucket = _updateBuckets.emplace_back(new Bucket{frequency}).get();
  bucket->Queue.push_back(&tickable);
}

// Asks the object for its frequency to find its bucket, so the object must still be alive. Unknown
// objects are ignored.
void SparseUpdateManager::Remove(ISparseTickable& tickable) {
  if (!_tickables.erase(&tickable)) return;
  std::vector<ISparseTickable*>& queue = FindBucket(FrequencyOf(tickable))->Queue;
  *std::ranges::find(queue, &tickable) = queue.back();
  queue.pop_back();
}

SparseUpdateManager::Bucket* SparseUpdateManager::FindBucket(Frequency frequency) const {
  const auto found =
      std::ranges::find_if(_updateBuckets, [&](const auto& bucket) { return bucket->Frequency == frequency; });
  return found == _updateBuckets.end() ? nullptr : found->get();
}

void SparseUpdateManager::Tick() {
  ManualTick(engine::FrameClock::Get().UnscaledDelta());
}

void SparseUpdateManager::ManualTick(float deltaTime) {
  _timer += deltaTime;
  const int32_t frameRate = deltaTime > 0 ? engine::TruncToInt32(1 / deltaTime) : 59;
  // Uses an index because an update may add a bucket and move the vector's storage. The buckets
  // themselves stay in place.
  for (size_t i = 0; i < _updateBuckets.size(); ++i) {
    Bucket& bucket = *_updateBuckets[i];
    if (_timer >= bucket.NearestUpdateAt && !bucket.Queue.empty()) Update(bucket, frameRate);
  }
}

// Updates a part of the queue, so large that the whole queue is updated within one period.
void SparseUpdateManager::Update(Bucket& bucket, int32_t frameRate) {
  if (bucket.CurrentUpdateIndex == 0) bucket.UpdateSequenceStartedAt = _timer;
  const auto frequency = static_cast<int32_t>(bucket.Frequency);
  // At 60 frames per second and frequency 10, a period has 6 frames; 20 objects then need 4
  // updates per frame.
  const int32_t framesInPeriod = DivideUp(frameRate, frequency);
  size_t remaining = static_cast<size_t>(DivideUp(static_cast<int32_t>(bucket.Queue.size()), framesInPeriod));
  for (; remaining > 0 && bucket.CurrentUpdateIndex < bucket.Queue.size(); --remaining)
    Update(*bucket.Queue[bucket.CurrentUpdateIndex++]);
  // An update may have removed the last object, and a modulo by zero must not happen.
  bucket.CurrentUpdateIndex = bucket.Queue.empty() ? 0 : bucket.CurrentUpdateIndex % bucket.Queue.size();
  // The period counts from the start of the pass: at frequency 2, a pass begun at 10.0 s repeats
  // from 10.5 s. Until the pass is complete, the old time stays and the bucket remains due.
  if (bucket.CurrentUpdateIndex == 0) bucket.NearestUpdateAt = bucket.UpdateSequenceStartedAt + 1.0 / frequency;
}

void SparseUpdateManager::Update(ISparseTickable& tickable) {
  double& lastUpdatedAt = _tickables.at(&tickable).LastUpdatedAt;
  const auto deltaTime = static_cast<float>(_timer - lastUpdatedAt);
  // Stored before the call, because the object may remove itself there, which would invalidate the
  // reference.
  lastUpdatedAt = _timer;
  try {
    tickable.SparseTick(deltaTime);
  } catch (const std::exception& exception) {
    kLog.Error(exception, "A sparse update failed");
  }
}

void AddSparseUpdateManager(engine::ScopeBuilder& builder) {
  builder
      .Make<SparseUpdateManager>(
          [](engine::Scope& scope) { return std::make_unique<SparseUpdateManager>(scope.GetAll<ISparseTickable>()); })
      .EntryPoint();
}

}  // namespace core
