#pragma once

#include <string>
#include <vector>

#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"
#include "meta/state/BaseMissionData.h"

namespace meta {

// The items that a player has lost in a raid, and those of them that can be returned.
class InsuranceMissionData final : public BaseMissionData {
 public:
  ENGINE_TYPE(InsuranceMissionData)
  // Set when all players have left the raid.
  std::vector<items::ItemWithContainerDto> Reward;
  items::PriceDto InsuredItemsPrice;
  std::string SessionId;
  std::vector<items::ItemWithContainerDto> InsuredItems;
  float SessionDuration = 0;  // seconds that the player was in the raid
  bool SessionFinished = false;
};

}  // namespace meta
