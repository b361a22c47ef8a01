/*
 * Translates a product's components into the fields of a store entry and builds the UI items of
 * its pack. InitializeFrom pushes the values through OnNext and routes the entry's purchase event
 * to the callback. CreateItems works out the items to show from the purchase operation. Clear is
 * the counterpart: it returns those items to the manager and ends the event subscription.
 */
#include "ui/shops/InAppEntryMapper.h"

#include <iterator>

#include "core/locale/LocalizationUtils.h"
#include "items/data/RewardData.h"
#include "items/model/BaseComponent.h"
#include "meta/purchases/PurchaseItemsOperation.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/rewards/RewardItemsList.h"

namespace ui {

using VisualType = InAppStoreEntryViewData::VisualType;

static SpriteData ToSprite(std::pair<std::string, std::string> atlasAndSprite) {
  return {std::move(atlasAndSprite.first), std::move(atlasAndSprite.second)};
}

void InAppEntryMapper::InitializeFrom(const items::ItemPtr& product, InAppStoreEntryViewData& view) {
  const auto* purchase = product->GetComponent<meta::InAppPurchaseComponent>();
  // A product without the purchase component leaves the view as it was.
  if (!purchase) return;
  if (const auto* base = product->GetComponent<items::BaseComponent>()) {
    // With an empty description the view gets an empty string and ShowDescription false, so the
    // text of an earlier product can't remain.
    const auto description = core::LocalizationUtils::CreateLocalizedStringOrNullIfEmpty(base->LocalizedDescription());
    view.Description.OnNext(description.value_or(engine::LocalizedString()));
    view.ShowDescription.OnNext(description.has_value());
    view.Name.OnNext(core::LocalizationUtils::CreateLocalizedString(base->LocalizedName()));
  }
  view.Type.OnNext(purchase->PaymentType());
  view.Price.OnNext(purchase->LocalizedPriceString);
  view.OldPrice.OnNext(purchase->BasePurchaseLocalizedPriceString);
  view.Purchasing = view.Purchase.Subscribe([this, product](const Unit&) { _purchase(product); });

  const bool isPurchased = purchase->State == meta::InAppPurchaseState::Purchased;
  view.ShowPrice.OnNext(!isPurchased || purchase->ShowPriceIfPurchased());
  view.Purchased.OnNext(isPurchased);
  view.Color.OnNext(core::ToColor(purchase->Color()));
  // Without a header color the view gets the default one; HeaderIsColored tells this apart from a
  // chosen color.
  view.HeaderColor.OnNext(core::ToColor(purchase->HeaderColor().value_or(core::ColorData())));
  view.HeaderIsColored.OnNext(purchase->HeaderColor().has_value());
  view.ImageInAtlas.OnNext(ToSprite(purchase->SpriteData()));
  view.CustomStickerImageInAtlas.OnNext(ToSprite(purchase->StickerSpriteData()));
  // An offer that is already bought gets the normal style and no sticker.
  const bool isOffer = purchase->IsOffer() && !isPurchased;
  view.Style.OnNext(isOffer ? VisualType::Offer : VisualType::Normal);
  view.StickerVisible.OnNext(isOffer);

  view.Items.AddController(_packItems);
  view.Items.InitializeFrom(CreateItems(*purchase));
}

std::vector<items::ItemPtr> InAppEntryMapper::CreateItems(const meta::InAppPurchaseComponent& purchase) const {
  std::vector<items::ItemPtr> items;
  const auto* product = engine::As<meta::PurchaseItems>(purchase.ProductViaOperation());
  if (purchase.HideRewards() || !product) return items;
  std::vector<items::ItemWithOptionalContainer> descriptions;
  // A non-empty list of chosen items replaces the rewards altogether; an empty one counts as none.
  if (const auto& chosen = purchase.ItemsToShow(); chosen && !chosen->empty()) {
    descriptions = *chosen;
  } else {
    for (const items::RewardDataPtr& reward : product->Rewards) {
      const auto* things = engine::As<items::ItemsRewardData>(reward.get());
      if (!things) continue;
      std::ranges::copy(things->ItemRewards, std::back_inserter(descriptions));
      // Preset items go straight into `items` while the others wait in `descriptions`, so presets
      // come first, whatever the order of the rewards.
      items::ItemPresetUtils::GenerateItemsFromRewards(things->ItemPresetRewards, _itemPresetDataRepository,
                                                       _itemTemplatesRepository, _uiItemsManager.Manager(), items,
                                                       false);
    }
  }
  for (const items::ItemWithOptionalContainer& description : descriptions)
    std::ranges::copy(_uiItemsManager.CreateItems(description), std::back_inserter(items));
  return items;
}

void InAppEntryMapper::Clear(InAppStoreEntryViewData& view) {
  std::vector<items::ItemPtr> shown;
  // Copied first, because clearing the list drops the entries whose items have to be released.
  for (const auto& entry : view.Items.GetAll()) shown.push_back(entry.Data);
  view.Items.Clear();
  ReleaseUiItems(_uiItemsManager, shown);
  view.Purchasing.End();
}

}  // namespace ui
