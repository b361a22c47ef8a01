#pragma once

#include <cstdint>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "items/components/ShelterComponents.h"
#include "items/dto/ItemDto.h"

namespace meta {

// Modules of the shelter were replaced by these.
class ShelterModuleChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleChangedEventArgs)
  std::vector<items::ItemWithContainerDto> ShelterModuleDtos;
};

// Builds were sped up, and have left these modules.
class ApplyBoostBuildingCheatEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ApplyBoostBuildingCheatEventArgs)
  std::vector<items::ItemWithContainerDto> UpdatedShelterModules;
};

// The account builds a module, or has built it.
class ShelterModuleUpgradeEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleUpgradeEventArgs)
  ShelterModuleUpgradeEventArgs() = default;
  ShelterModuleUpgradeEventArgs(const core::UniqueId& accountId, const core::UniqueId& foundationId, int32_t level,
                                items::ShelterModuleStatus status)
      : AccountId(accountId), ShelterModuleFoundationId(foundationId), Level(level), Status(status) {}
  core::UniqueId AccountId;
  core::UniqueId ShelterModuleFoundationId;
  int32_t Level = 0;  // the one that is built
  items::ShelterModuleStatus Status = items::ShelterModuleStatus::Ready;
};

// The account has brought items that a module needs for its next level.
class ShelterModuleItemsSentEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleItemsSentEventArgs)
  ShelterModuleItemsSentEventArgs() = default;
  ShelterModuleItemsSentEventArgs(const core::UniqueId& accountId, const core::UniqueId& foundationId, int32_t level,
                                  bool allItemsSent)
      : AccountId(accountId), ShelterModuleFoundationId(foundationId), Level(level), AllItemsSent(allItemsSent) {}
  core::UniqueId AccountId;
  core::UniqueId ShelterModuleFoundationId;
  int32_t Level = 0;
  bool AllItemsSent = false;
};

// For scripts: the screen that moves items to the inventory after a raid has to open.
class MoveItemsToInventoryAfterSessionEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(MoveItemsToInventoryAfterSessionEventArgs)
};

}  // namespace meta
