#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "items/model/AbstractItemComponent.h"
#include "meta/account/MarketTables.h"

// What clients know of the items that stand for offers and traders. Nothing of it is stored or sent.
namespace meta::market {

class MarketLotComponent final : public items::AbstractItemComponent {
 public:
  ENGINE_TYPE(MarketLotComponent)
  core::UniqueId LotId;                   // the item's own id for a merchant's article
  int32_t Count = 0;                      // units left; below 0: any number
  std::optional<engine::UtcTime> Finish;  // when one's own lot goes back, or when the merchant's shop closes
  MarketLotState Status = MarketLotState::ReadyToBuy;
  bool BuyFromShop = false;  // a merchant's article

  MarketLotComponent() = default;
  MarketLotComponent(int32_t count, std::optional<engine::UtcTime> finish) : Count(count), Finish(finish) {}
  // The copy has the count and the time only.
  std::unique_ptr<AbstractItemComponent> Clone() const override;
};

// Who sells: a player's account, or a merchant.
class OwnerComponent final : public items::AbstractItemComponent {
 public:
  ENGINE_TYPE(OwnerComponent)
  OwnerComponent() = default;
  explicit OwnerComponent(const core::UniqueId& accountId) : _accountId(accountId) {}

  const core::UniqueId& AccountId() const { return _accountId; }
  std::unique_ptr<AbstractItemComponent> Clone() const override;

 private:
  core::UniqueId _accountId;
};

// Makes an item the record of a trader. The item has the trader's id.
class TraderAccountComponent final : public items::AbstractItemComponent {
 public:
  ENGINE_TYPE(TraderAccountComponent)
  std::string Nickname;
  float Rating = 0;

  TraderAccountComponent() = default;
  TraderAccountComponent(float rating, std::string nickname) : Nickname(std::move(nickname)), Rating(rating) {}
  std::unique_ptr<AbstractItemComponent> Clone() const override;
};

}  // namespace meta::market
