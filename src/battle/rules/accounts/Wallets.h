#pragma once

#include <vector>

#include "items/model/Item.h"
#include "meta/payments/IWallet.h"

namespace meta {
class Account;
}

namespace battle {

class BattleSession;

// The player's wallet in the shelter: counts the currencies in the account's inventory.
class AccountWallet final : public meta::IWallet {
 public:
  // Call it before any other method. The account has to outlive the wallet.
  void InitializeFrom(const meta::Account& account) { _account = &account; }

  core::UniqueId Id() const override;
  std::string GetCurrenciesAsString() const override;
  bool CanDecreaseCurrencies(const items::PriceDto& totalPrice) const override;

 private:
  const meta::Account* _account = nullptr;
};

// The player's wallet in a raid: counts the currencies that the player has brought along for the raid's traders.
class SessionWallet final : public meta::IWallet {
 public:
  // Call it before any other method. The session has to outlive the wallet.
  void InitializeFrom(const BattleSession& battleSession);

  core::UniqueId Id() const override { return _id; }
  std::string GetCurrenciesAsString() const override;
  bool CanDecreaseCurrencies(const items::PriceDto& totalPrice) const override;

 private:
  std::vector<items::Item*> GetCurrencies() const;

  const BattleSession* _battleSession = nullptr;
  int32_t _localPlayerId = -1;
  core::UniqueId _id;
};

}  // namespace battle
