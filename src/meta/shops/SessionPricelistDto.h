#pragma once

#include <string>

#include "engine/types/TypeInfo.h"

namespace meta {

// The selling prices of a raid.
struct SessionPricelistDto {
  ENGINE_RECORD(SessionPricelistDto)
  float AuthenticatorChipLevelCoefficient = 0;
  std::string SellToShopDatasJson;  // a list of SellToShopData as JSON
};

}  // namespace meta
