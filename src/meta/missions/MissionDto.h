#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Time.h"
#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"

namespace meta {

// A mission for its player's client: in the list of missions, and in the answer to the start of a mission.
struct MissionDto {
  ENGINE_RECORD(MissionDto)
  core::UniqueId Id;
  core::UniqueId TemplateId;
  engine::UtcTime CreatedAtUtc;
  engine::UtcTime WillBeExpiredAtUtc;  // if nobody starts it; only in the list
  std::optional<items::PriceDto> InsuredItemsPrice;
  std::optional<engine::UtcTime> StartedAtUtc;
  std::optional<engine::UtcTime> WillBeDoneAtUtc;
  // The changes by the payment; only in the answer to a start.
  std::optional<std::vector<core::UniqueId>> DeletedItemIds;
  std::optional<std::vector<items::ItemDto>> ChangedItemDtos;
  std::string MapName;
  std::optional<std::vector<items::ItemWithContainerDto>> InsuredItems;  // only in the list
};

struct GetMissionsResultDto {
  ENGINE_RECORD(GetMissionsResultDto)
  std::vector<MissionDto> Missions;
  int32_t CurrentUnitsCount = 0;
  int32_t MaxUnitsCount = 0;
};

}  // namespace meta
