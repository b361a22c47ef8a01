#pragma once

#include <string>

#include "engine/types/TypeInfo.h"
#include "items/data/PriceDto.h"

// The kinds of prices for actions. Design data and requests contain a price as an IPrice.
namespace meta {

class IPrice {
 public:
  ENGINE_INTERFACE(IPrice)
};

class CurrencyPrice final : public IPrice {
 public:
  ENGINE_TYPE(CurrencyPrice)
  items::PriceDto Price;
};

class ForFree final : public IPrice {
 public:
  ENGINE_TYPE(ForFree)
};

// The price of a product of the platform's store.
class InAppPrice final : public IPrice {
 public:
  ENGINE_TYPE(InAppPrice)
  std::string Sku;
};

// The player has to watch an advertisement to its end.
class WatchRewardedAd final : public IPrice {
 public:
  ENGINE_TYPE(WatchRewardedAd)
};

}  // namespace meta
