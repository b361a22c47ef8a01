#pragma once

#include <cstdint>
#include <optional>

#include "core/events/NotificationData.h"
#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "meta/state/ShelterTabId.h"

namespace meta {

// A level of a shelter module.
struct ModuleLeveledId {
  core::UniqueId FoundationId;
  int32_t Level = 0;

  friend bool operator==(const ModuleLeveledId&, const ModuleLeveledId&) = default;
};

// The build of a module's level is over.
class BuildShelterModuleNotification final : public core::INotificationData,
                                             public core::IDelayedDelivery,
                                             public core::ICompareNotificationData<ModuleLeveledId> {
 public:
  ENGINE_TYPE(BuildShelterModuleNotification)
  core::UniqueId ShelterModuleFoundationId;
  int32_t ShelterModuleLevel = 0;
  std::optional<engine::UtcTime> DeliveryTimeUtc;  // the end of the build

  bool Equals(const core::INotificationData& other) const override;
  engine::UtcTime GetDeliveryTimeUtc() const override { return DeliveryTimeUtc.value_or(engine::UtcTime::Min()); }
  bool CompareData(const ModuleLeveledId& module) const override {
    return module == ModuleLeveledId{ShelterModuleFoundationId, ShelterModuleLevel};
  }
};

// A tab of the shelter's screen has news for the player.
class ShelterTabNotification final : public core::INotificationData,
                                     public core::ICompareNotificationData<ShelterTabId> {
 public:
  ENGINE_TYPE(ShelterTabNotification)
  ShelterTabId TabId = ShelterTabId::Inventory;

  bool Equals(const core::INotificationData& other) const override;
  bool CompareData(const ShelterTabId& tabId) const override { return TabId == tabId; }
};

}  // namespace meta
