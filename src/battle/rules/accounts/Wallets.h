#pragma once

#include <vector>

#include "items/model/Item.h"
#include "meta/payments/IWallet.h"

namespace meta {
class Account;
}

namespace battle {

class BattleSession;

// In the shelter: what lies in the inventory.
class AccountWallet final : public meta::IWallet {
 public:
  // The account has to outlive it, and is there before anything is asked.
  void InitializeFrom(const meta::Account& account) { _account = &account; }

  core::UniqueId Id() const override;
  std::string GetCurrenciesAsString() const override;
  bool CanDecreaseCurrencies(const items::PriceDto& totalPrice) const override;

 private:
  const meta::Account* _account = nullptr;
};

// In a raid: what this client's player has brought along for its traders.
class SessionWallet final : public meta::IWallet {
 public:
  // The session has to outlive it, and is there before anything is asked.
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
