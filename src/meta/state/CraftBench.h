#pragma once

#include <cstdint>
#include <optional>

#include "core/events/NotificationData.h"
#include "core/values/UniqueId.h"
#include "engine/base/Numeric.h"
#include "engine/base/Time.h"
#include "items/components/OriginComponents.h"

namespace meta {

enum class CraftBenchStatus : int32_t {
  ReadyForCraft = 0,
  Crafting = 1,
  Done = 2,  // the results can be taken
  Canceled = 3,
  Locked = 4  // the account doesn't meet the recipe's requirement
};
void Describe(engine::TypeBuilder<CraftBenchStatus>& t);

// A craft bench, which makes the results of one recipe.
struct CraftBenchDto {
  ENGINE_RECORD(CraftBenchDto)
  core::UniqueId Id;
  core::UniqueId CraftRecipeDataId;  // each bench has a different recipe
  CraftBenchStatus Status = CraftBenchStatus::ReadyForCraft;
  float DurationLeft = 0;  // seconds without a boost; negative if the last tick was too long
  // These three come from a bought item that was used for the craft.
  core::UniqueId TrackingId;
  core::UniqueId OriginItemTemplateId;
  items::TrackingType TrackingType = items::TrackingType::None;
  int32_t StackableMultiplier = 0;  // how often the recipe is made at once

  bool IsInProgress() const { return Status == CraftBenchStatus::Crafting || Status == CraftBenchStatus::Done; }
  // Also true if the time is over, but no tick has set the status yet.
  bool IsReadyToTake() const {
    return Status == CraftBenchStatus::Done ||
           (Status == CraftBenchStatus::Crafting && DurationLeft < engine::kSmallestFloat);
  }
  bool IsIdle() const { return Status == CraftBenchStatus::ReadyForCraft || Status == CraftBenchStatus::Locked; }
  // Copies all fields except for the ids.
  void UpdateStatusFrom(const CraftBenchDto& other);
};

// The saved data of a bench.
struct CraftBenchData {
  ENGINE_RECORD(CraftBenchData)
  core::UniqueId Id;
  core::UniqueId CraftRecipeDataId;
  core::UniqueId TrackingId;
  core::UniqueId OriginItemTemplateId;
  items::TrackingType TrackingType = items::TrackingType::None;
  CraftBenchStatus Status = CraftBenchStatus::ReadyForCraft;
  float DurationLeft = 0;
  int32_t Multiplier = 0;

  static CraftBenchData CreateFrom(const CraftBenchDto& bench);
  CraftBenchDto CreateDto() const;
};

// The results of a bench can be taken.
class CraftNotification final : public core::INotificationData,
                                public core::IDelayedDelivery,
                                public core::ICompareNotificationData<core::UniqueId> {
 public:
  ENGINE_TYPE(CraftNotification)
  core::UniqueId Id;  // of the bench
  core::UniqueId CraftRecipeDataId;
  core::UniqueId ModuleFoundationId;  // empty when the recipe no longer exists
  std::optional<engine::UtcTime> DeliveryTimeUtc;

  bool Equals(const core::INotificationData& other) const override;
  engine::UtcTime GetDeliveryTimeUtc() const override { return DeliveryTimeUtc.value_or(engine::UtcTime::Min()); }
  bool CompareData(const core::UniqueId& key) const override {
    return key == Id || key == CraftRecipeDataId || key == ModuleFoundationId;
  }
};

}  // namespace meta
