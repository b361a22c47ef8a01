#pragma once

#include <string>
#include <vector>

#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"
#include "meta/missions/BaseMissionData.h"

namespace meta {

// What a player has lost in a raid, and what of it can come back.
class InsuranceMissionData final : public BaseMissionData {
 public:
  ENGINE_TYPE(InsuranceMissionData)
  // Known when everybody has left the raid.
  std::vector<items::ItemWithContainerDto> Reward;
  items::PriceDto InsuredItemsPrice;
  std::string SessionId;
  std::vector<items::ItemWithContainerDto> InsuredItems;
  float SessionDuration = 0;  // seconds that the player was there
  bool SessionFinished = false;
};

}  // namespace meta
