/*
 * Keeps the money of a shop, by currency, and refuses payments that it can't make in full. A
 * currency without an entry counts as 0.
 */
#include "meta/state/ShopComponent.h"

#include <algorithm>

#include "core/values/MathUtils.h"
#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace meta {

void ShopComponent::Describe(engine::TypeBuilder<ShopComponent>& t) {
  t.TypeId("ShopComponent").Base<AbstractItemComponent>();
}

void ShopComponent::IncreaseBalance(const items::ShoppingUtils::Amounts& currencies) {
  for (const auto& [templateId, amount] : currencies) {
    // Creates an entry of 0 for a currency that the shop didn't have yet.
    int32_t& balance = Shop.Balance[templateId];
    // Added in 64 bits, since the sum of two large amounts could overflow an int32_t before it is
    // limited.
    balance = core::MathUtils::Saturate<int32_t>(int64_t{balance} + amount);
  }
}

bool ShopComponent::CanDecreaseBalance(const items::ShoppingUtils::Amounts& currencies) const {
  return std::ranges::all_of(currencies, [&](const auto& entry) {
    const int32_t* balance = Shop.Balance.Find(entry.first);
    return (balance ? *balance : 0) >= entry.second;
  });
}

bool ShopComponent::TryDecreaseBalance(const items::ShoppingUtils::Amounts& currencies) {
  if (!CanDecreaseBalance(currencies)) return false;
  // Runs only after all currencies were checked, so a payment is never made in part. With 30
  // coins, a payment of 20 leaves 10, and a second one fails and leaves these 10.
  for (const auto& [templateId, amount] : currencies) Shop.Balance[templateId] -= amount;
  return true;
}

std::unique_ptr<items::AbstractItemComponent> ShopComponent::Clone() const {
  throw engine::NotImplemented("Runtime component without clone ability");
}

}  // namespace meta
