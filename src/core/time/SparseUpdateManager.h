#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/scope/EntryPoints.h"

namespace engine {
class ScopeBuilder;
}

namespace core {

// An object that needs only a few updates per second.
class ISparseTickable {
 public:
  // The possible update frequencies; other values are rounded up to one of these.
  enum class Frequency : uint8_t { One = 1, Two = 2, Five = 5, Ten = 10, Fifteen = 15, Thirty = 30 };

  virtual ~ISparseTickable() = default;

  // Has to stay the same while the object is registered.
  virtual int32_t GetUpdateFrequencyPerSecond() const = 0;
  // `deltaTime` is in seconds, since the object's last update or since it was added.
  virtual void SparseTick(float deltaTime) = 0;
};

// Updates its objects with their own frequencies, and spreads objects of the same frequency over several frames.
class SparseUpdateManager final : public engine::ITickable {
 public:
  // `tickables` are usually all ISparseTickable of a scope.
  explicit SparseUpdateManager(std::span<ISparseTickable* const> tickables = {});

  // Both functions may be called during an update.
  void Add(ISparseTickable& tickable);
  void Remove(ISparseTickable& tickable);

  void Tick() override;
  // For owners with a clock of their own.
  void ManualTick(float deltaTime);

 private:
  struct UpdateData {
    double LastUpdatedAt;
  };
  struct Bucket {
    ISparseTickable::Frequency Frequency;
    double NearestUpdateAt = 0;  // all times are on the manager's timer
    double UpdateSequenceStartedAt = 0;
    size_t CurrentUpdateIndex = 0;
    std::vector<ISparseTickable*> Queue;
  };

  Bucket* FindBucket(ISparseTickable::Frequency frequency) const;
  void Update(Bucket& bucket, int32_t frameRate);
  void Update(ISparseTickable& tickable);

  std::unordered_map<ISparseTickable*, UpdateData> _tickables;
  std::vector<std::unique_ptr<Bucket>> _updateBuckets;  // in the order in which they were first needed
  double _timer = 0;                                    // seconds; a float would lose its precision after some days
};

// Adds a manager for all ISparseTickable of the scope and its parents. Only use it once in a chain of scopes.
void AddSparseUpdateManager(engine::ScopeBuilder& builder);

}  // namespace core
