#pragma once

#include <string>

#include "engine/types/TypeInfo.h"

namespace meta {

// What a player can sell in a raid.
struct SessionPricelistDto {
  ENGINE_RECORD(SessionPricelistDto)
  float AuthenticatorChipLevelCoefficient = 0;
  std::string SellToShopDatasJson;  // a list of SellToShopData
};

}  // namespace meta
