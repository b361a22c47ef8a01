#pragma once

#include <vector>

#include "core/events/GameEventArgs.h"
#include "items/dto/ItemDto.h"

namespace meta {

// Modules of the shelter were replaced by these.
class ShelterModuleChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleChangedEventArgs)
  std::vector<items::ItemWithContainerDto> ShelterModuleDtos;
};

}  // namespace meta
