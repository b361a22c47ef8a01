#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "core/values/LocalizedReference.h"
#include "engine/base/OrderedMap.h"
#include "items/model/AbstractItemComponent.h"
#include "items/resources/ShoppingUtils.h"
#include "meta/state/ShopDto.h"

namespace meta {

struct NpcBioData;

// Makes an item a shop: what is inside is for sale. The meta side has one as long as somebody buys or sells, the client
// one for each shop that it knows.
class ShopComponent final : public items::AbstractItemComponent {
 public:
  ENGINE_TYPE(ShopComponent)
  std::shared_ptr<const PricelistDto> Pricelist;  // null until the commodities are loaded
  // The other data of the shop that clients receive.
  ShopDto Shop;
  const NpcBioData* Npc = nullptr;  // the merchant; only clients know them

  // The shop's money, by the currencies' templates.
  void IncreaseBalance(const items::ShoppingUtils::Amounts& currencies);
  bool CanDecreaseBalance(const items::ShoppingUtils::Amounts& currencies) const;
  // False, without any change, if the shop has too little money.
  bool TryDecreaseBalance(const items::ShoppingUtils::Amounts& currencies);

  std::unique_ptr<AbstractItemComponent> Clone() const override;  // throws: shops can't be copied
};

}  // namespace meta
