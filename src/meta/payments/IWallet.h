#pragma once

#include <string>

#include "core/values/UniqueId.h"
#include "items/data/PriceDto.h"

namespace meta {

// The player's currencies, for the client's screens.
class IWallet {
 public:
  virtual ~IWallet() = default;

  virtual core::UniqueId Id() const = 0;  // the account's id
  virtual std::string GetCurrenciesAsString() const = 0;
  virtual bool CanDecreaseCurrencies(const items::PriceDto& totalPrice) const = 0;
};

}  // namespace meta
