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

// The account builds a module, or has built it.
class ShelterModuleUpgradeEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleUpgradeEventArgs)
  core::UniqueId AccountId;
  core::UniqueId ShelterModuleFoundationId;
  int32_t Level = 0;  // the one that is built
  items::ShelterModuleStatus Status = items::ShelterModuleStatus::Ready;
};

// The account has brought items that a module needs for its next level.
class ShelterModuleItemsSentEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleItemsSentEventArgs)
  core::UniqueId AccountId;
  core::UniqueId ShelterModuleFoundationId;
  int32_t Level = 0;
  bool AllItemsSent = false;
};

}  // namespace meta
