#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/IItemsFilter.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "items/resources/ItemWithOptionalContainer.h"

// Products that are paid outside the game are item templates with this component.
namespace meta {

// The content of a product.
class IPurchase {
 public:
  ENGINE_INTERFACE(IPurchase)
  // Makes the operation by which the meta server grants the product to an account. `trackingId` names the purchase.
  virtual items::ItemOperationPtr CreateOperation(const core::UniqueId& trackingId) const = 0;
};

enum class InAppPurchaseState : int32_t { Unavailable = 0, Available = 1, InProgress = 2, Purchased = 3 };
void Describe(engine::TypeBuilder<InAppPurchaseState>& t);
// How the product is paid.
enum class PaymentType : int32_t { Store = 0, RewardedAd = 1, Free = 2 };
void Describe(engine::TypeBuilder<PaymentType>& t);
enum class StoreProductType : int32_t { NonConsumable = 0, Consumable = 1 };
void Describe(engine::TypeBuilder<StoreProductType>& t);

struct InAppPurchaseComponentData {
  ENGINE_RECORD(InAppPurchaseComponentData)
  std::string Sku;  // the product's id in the store, and in messages to the meta server
  bool IsOffer = false;
  core::UniqueId BaseInAppPurchaseId;  // for offers: the product that is sold at another price
  StoreProductType Type = StoreProductType::NonConsumable;
  meta::PaymentType PaymentType = meta::PaymentType::Store;
  std::shared_ptr<const IPurchase> ProductViaOperation;
  items::ItemsFilterPtr UnlockRequirement;  // for the account's items

  // --- How the store's screen shows the product

  std::string AtlasName;
  std::string SpriteName;
  core::ColorData PanelColor;
  std::optional<core::ColorData> HeaderColor;
  bool ShowPriceIfPurchased = false;
  bool HideRewards = false;
  int32_t Priority = 0;  // lower ones come first
  std::string StickerAtlasName;
  std::string StickerSpriteName;
  std::optional<std::vector<items::ItemWithOptionalContainer>> ItemsToShow;
};

class InAppPurchaseComponent final : public items::DataComponent<InAppPurchaseComponent, InAppPurchaseComponentData> {
 public:
  ENGINE_TYPE(InAppPurchaseComponent)
  using DataComponent::DataComponent;

  const std::string& Sku() const { return _data->Sku; }
  bool IsOffer() const { return _data->IsOffer; }
  // Empty for products that are no offers.
  const core::UniqueId& BaseInAppPurchaseId() const {
    return IsOffer() ? _data->BaseInAppPurchaseId : core::UniqueId::Empty;
  }
  StoreProductType Type() const { return _data->Type; }
  meta::PaymentType PaymentType() const { return _data->PaymentType; }
  const items::ItemsFilterPtr& UnlockRequirement() const { return _data->UnlockRequirement; }
  // Name of the atlas and of the sprite.
  std::pair<std::string, std::string> SpriteData() const { return {_data->AtlasName, _data->SpriteName}; }
  std::pair<std::string, std::string> StickerSpriteData() const {
    return {_data->StickerAtlasName, _data->StickerSpriteName};
  }
  const core::ColorData& Color() const { return _data->PanelColor; }
  const std::optional<core::ColorData>& HeaderColor() const { return _data->HeaderColor; }
  bool ShowPriceIfPurchased() const { return _data->ShowPriceIfPurchased; }
  bool HideRewards() const { return _data->HideRewards; }
  int32_t Priority() const { return _data->Priority; }
  const std::optional<std::vector<items::ItemWithOptionalContainer>>& ItemsToShow() const { return _data->ItemsToShow; }
  const IPurchase* ProductViaOperation() const { return _data->ProductViaOperation.get(); }
  bool HasItemsInPurchase() const;

  // --- Set by the client, from the store

  std::string LocalizedPriceString;
  std::string BasePurchaseLocalizedPriceString;  // for offers: the usual price
  InAppPurchaseState State = InAppPurchaseState::Unavailable;
};

}  // namespace meta
