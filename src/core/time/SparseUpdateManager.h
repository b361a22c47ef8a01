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

// Something that needs to be updated a few times a second only.
class ISparseTickable {
 public:
  // How often objects are updated; what they ask for is rounded up to one of these.
  enum class Frequency : uint8_t { One = 1, Two = 2, Five = 5, Ten = 10, Fifteen = 15, Thirty = 30 };

  virtual ~ISparseTickable() = default;

  // The same as long as it is registered.
  virtual int32_t GetUpdateFrequencyPerSecond() const = 0;
  // Gets the seconds since its last update, or since it was added.
  virtual void SparseTick(float deltaTime) = 0;
};

// Updates its objects as often as they ask for, and spreads those of one frequency over the frames between.
class SparseUpdateManager final : public engine::ITickable {
 public:
  // As a rule all ISparseTickable of a scope.
  explicit SparseUpdateManager(std::span<ISparseTickable* const> tickables = {});

  // Both also while objects are updated.
  void Add(ISparseTickable& tickable);
  void Remove(ISparseTickable& tickable);

  void Tick() override;
  // For owners with a time of their own.
  void ManualTick(float deltaTime);

 private:
  struct UpdateData {
    double LastUpdatedAt;
  };
  struct Bucket {
    ISparseTickable::Frequency Frequency;
    double NearestUpdateAt = 0;  // all these times are on the manager's timer
    double UpdateSequenceStartedAt = 0;
    size_t CurrentUpdateIndex = 0;
    std::vector<ISparseTickable*> Queue;
  };

  Bucket* FindBucket(ISparseTickable::Frequency frequency) const;
  void Update(Bucket& bucket, int32_t frameRate);
  void Update(ISparseTickable& tickable);

  std::unordered_map<ISparseTickable*, UpdateData> _tickables;
  std::vector<std::unique_ptr<Bucket>> _updateBuckets;  // as they were needed
  double _timer = 0;                                    // seconds; a float would stand still after days
};

// A manager for all ISparseTickable that the scope sees: one scope of a chain has it, or some are updated twice.
void AddSparseUpdateManager(engine::ScopeBuilder& builder);

}  // namespace core
