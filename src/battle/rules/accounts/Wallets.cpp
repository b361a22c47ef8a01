/*
 * Two wallets answer the same questions from different sources. AccountWallet passes them on to
 * the account, while SessionWallet looks up the local player in the session at each call and
 * counts the items found there.
 */
#include "battle/rules/accounts/Wallets.h"

#include "battle/client/localization/CurrencyTexts.h"
#include "battle/rules/session/BattleSession.h"
#include "items/account/AccountUtils.h"
#include "items/model/IItemsContainer.h"
#include "meta/account/Account.h"

namespace battle {

// --- AccountWallet

core::UniqueId AccountWallet::Id() const {
  return _account->GetId();
}

std::string AccountWallet::GetCurrenciesAsString() const {
  return CurrencyTypeUtils::GetCurrenciesAsString(_account->GetCurrencies());
}

bool AccountWallet::CanDecreaseCurrencies(const items::PriceDto& totalPrice) const {
  return _account->CanDecreaseCurrencies(totalPrice);
}

// --- SessionWallet

void SessionWallet::InitializeFrom(const BattleSession& battleSession) {
  _battleSession = &battleSession;
  // The number is kept rather than the player, since GetCurrencies looks the player up anew each
  // time.
  _localPlayerId = battleSession.GetLocalPlayerId();
  const BattleSession::Player* player = battleSession.FindPlayer(_localPlayerId);
  const core::UniqueId accountId = player ? player->Account.GetId() : core::UniqueId::Empty;
  // Without a player or account id the wallet gets a fresh id, so Id() isn't empty. It is chosen
  // once and stays the same if the player turns up later.
  _id = accountId.IsEmpty() ? core::UniqueId::New() : accountId;
}

std::vector<items::Item*> SessionWallet::GetCurrencies() const {
  // A missing player or container gives an empty list, so the wallet then acts as one without any
  // currency.
  const BattleSession::Player* player = _battleSession->FindPlayer(_localPlayerId);
  const items::IItemsContainer* currencies = player ? player->SessionCurrenciesContainer() : nullptr;
  return currencies ? currencies->GetItems(false).ToList() : std::vector<items::Item*>();
}

std::string SessionWallet::GetCurrenciesAsString() const {
  return CurrencyTypeUtils::GetCurrenciesAsString(GetCurrencies());
}

bool SessionWallet::CanDecreaseCurrencies(const items::PriceDto& totalPrice) const {
  return items::AccountUtils::CanDecreaseCurrencies(GetCurrencies(), totalPrice);
}

}  // namespace battle
