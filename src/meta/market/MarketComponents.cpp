/*
 * Gives the market's item components their type ids and their copies. Each Clone builds a new
 * component through the constructor with values, so only what that constructor takes reaches the
 * copy.
 */
#include "meta/market/MarketComponents.h"

#include "engine/types/TypeBuilder.h"

namespace meta::market {

void MarketLotComponent::Describe(engine::TypeBuilder<MarketLotComponent>& t) {
  t.TypeId("MarketLotComponent").Base<AbstractItemComponent>();
}

// LotId, Status and BuyFromShop start from their defaults: the copy reads ReadyToBuy whatever
// state the original has.
std::unique_ptr<items::AbstractItemComponent> MarketLotComponent::Clone() const {
  return std::make_unique<MarketLotComponent>(Count, Finish);
}

void OwnerComponent::Describe(engine::TypeBuilder<OwnerComponent>& t) {
  t.TypeId("OwnerComponent").Base<AbstractItemComponent>();
}

std::unique_ptr<items::AbstractItemComponent> OwnerComponent::Clone() const {
  return std::make_unique<OwnerComponent>(_accountId);
}

void TraderAccountComponent::Describe(engine::TypeBuilder<TraderAccountComponent>& t) {
  t.TypeId("TraderAccountComponent").Base<AbstractItemComponent>();
}

std::unique_ptr<items::AbstractItemComponent> TraderAccountComponent::Clone() const {
  return std::make_unique<TraderAccountComponent>(Rating, Nickname);
}

}  // namespace meta::market
