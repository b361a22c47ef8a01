#pragma once

#include <string>

#include "engine/types/TypeInfo.h"
#include "items/data/PriceDto.h"

// What an action can cost. Design data and requests hold any of these as an IPrice.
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

// A product of the platform's store.
class InAppPrice final : public IPrice {
 public:
  ENGINE_TYPE(InAppPrice)
  std::string Sku;
};

// One advertisement, seen to its end.
class WatchRewardedAd final : public IPrice {
 public:
  ENGINE_TYPE(WatchRewardedAd)
};

}  // namespace meta
