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
  Done = 2,  // the results wait to be taken
  Canceled = 3,
  Locked = 4  // until the account fulfils the recipe's requirement
};
void Describe(engine::TypeBuilder<CraftBenchStatus>& t);

// Makes the results of one recipe, one batch after the other.
struct CraftBenchDto {
  ENGINE_RECORD(CraftBenchDto)
  core::UniqueId Id;
  core::UniqueId CraftRecipeDataId;  // tells benches apart
  CraftBenchStatus Status = CraftBenchStatus::ReadyForCraft;
  float DurationLeft = 0;  // seconds without a boost; negative by what the last tick was too long
  // Of a bought item that was used up for it.
  core::UniqueId TrackingId;
  core::UniqueId OriginItemTemplateId;
  items::TrackingType TrackingType = items::TrackingType::None;
  int32_t StackableMultiplier = 0;  // how many recipes at once

  bool IsInProgress() const { return Status == CraftBenchStatus::Crafting || Status == CraftBenchStatus::Done; }
  // Also when its time has run out and no tick has seen that yet.
  bool IsReadyToTake() const {
    return Status == CraftBenchStatus::Done ||
           (Status == CraftBenchStatus::Crafting && DurationLeft < engine::kSmallestFloat);
  }
  bool IsIdle() const { return Status == CraftBenchStatus::ReadyForCraft || Status == CraftBenchStatus::Locked; }
  // All but the ids.
  void UpdateStatusFrom(const CraftBenchDto& other);
};

// A bench as it is stored.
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
  core::UniqueId ModuleFoundationId;  // empty when there is no such recipe any more
  std::optional<engine::UtcTime> DeliveryTimeUtc;

  bool Equals(const core::INotificationData& other) const override;
  engine::UtcTime GetDeliveryTimeUtc() const override { return DeliveryTimeUtc.value_or(engine::UtcTime::Min()); }
  bool CompareData(const core::UniqueId& key) const override {
    return key == Id || key == CraftRecipeDataId || key == ModuleFoundationId;
  }
};

}  // namespace meta
