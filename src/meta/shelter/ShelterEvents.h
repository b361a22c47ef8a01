#pragma once

#include <cstdint>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "items/components/ShelterComponents.h"
#include "items/dto/ItemDto.h"

namespace meta {

// Modules of the shelter have changed. Contains the new modules.
class ShelterModuleChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleChangedEventArgs)
  std::vector<items::ItemWithContainerDto> ShelterModuleDtos;
};

// A cheat has sped up builds. Contains the changed modules.
class ApplyBoostBuildingCheatEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ApplyBoostBuildingCheatEventArgs)
  std::vector<items::ItemWithContainerDto> UpdatedShelterModules;
};

// The account has started or finished the build of a module.
class ShelterModuleUpgradeEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleUpgradeEventArgs)
  ShelterModuleUpgradeEventArgs() = default;
  ShelterModuleUpgradeEventArgs(const core::UniqueId& accountId, const core::UniqueId& foundationId, int32_t level,
                                items::ShelterModuleStatus status)
      : AccountId(accountId), ShelterModuleFoundationId(foundationId), Level(level), Status(status) {}
  core::UniqueId AccountId;
  core::UniqueId ShelterModuleFoundationId;
  int32_t Level = 0;  // the level that is built
  items::ShelterModuleStatus Status = items::ShelterModuleStatus::Ready;
};

// The account has sent items for the next level of a module.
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

// For scripts: opens the screen that moves items to the inventory after a raid.
class MoveItemsToInventoryAfterSessionEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(MoveItemsToInventoryAfterSessionEventArgs)
};

}  // namespace meta
