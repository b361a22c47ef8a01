/*
 * Follows the money of one player on the client's side: the wallet is set up from a client session
 * that knows no currencies yet, then the session is given some, and the payment service is asked
 * before and after whether a price can be paid.
 */
#include "battle/rules/accounts/Wallets.h"
#include "battle/rules/session/BattleSession.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/RunningRaid.h"
#include "core/wire/IOperationSender.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "meta/payments/PaymentServices.h"

namespace battle {

TEST_F(RunningRaidTest, ClientsKnowTheMoneyOfTheirPlayer) {
  const core::UniqueId coins = core::UniqueId::Parse("17e00000-0000-4000-8000-000000000001").value();
  Player& player = Join();
  core::EventManager events;
  core::NullOperationSender nobody;
  BattleSession client{false, player.client.GetWorld(), *repositories->GetRepository<items::IItemTemplatesRepository>(),
                       nobody, events};
  const int32_t playerId = player.playerIds.at(0);
  client.SetLocalPlayerId(playerId);
  SessionWallet wallet;
  wallet.InitializeFrom(client);
  EXPECT_FALSE(wallet.Id().IsEmpty());
  meta::ClientCurrencyPaymentService payments(wallet);
  meta::CurrencyPrice price;
  price.Price.Items = {{coins, 30}};
  EXPECT_EQ(payments.CanPay(price), items::ErrorCodes::NotEnoughZazoruInPlayer);

  // The stack is made outside the client's session, which gets to know it as a DTO.
  const items::ItemPtr purse = session->ItemsManager().Create(coins);
  purse->GetComponent<items::StackableComponent>()->SetQuantity(30);
  client.EnsurePlayerExist(playerId);
  client.SetSessionCurrencies(playerId, std::vector{items::ItemFactory::CreateDtoFrom(*purse)});
  // The wallet sees the new money without another InitializeFrom, and exactly 30 is enough for a
  // price of 30.
  EXPECT_EQ(payments.CanPay(price), items::ErrorCodes::None);
  EXPECT_EQ(payments.CanPay(meta::ForFree()), items::ErrorCodes::NotCompatibleItems);
  EXPECT_NE(wallet.GetCurrenciesAsString().find("30"), std::string::npos);
  // One more than the player has.
  price.Price.Items[0].Count = 31;
  EXPECT_EQ(payments.CanPay(price), items::ErrorCodes::NotEnoughZazoruInPlayer);
}

}  // namespace battle
