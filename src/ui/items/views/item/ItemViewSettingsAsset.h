#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/client/localization/LocalizationConstants.h"
#include "engine/math/Color.h"
#include "engine/scene/TemplateReader.h"
#include "items/model/ItemStatusId.h"

namespace items {
class Item;
}

namespace ui {

// The settings that all cells and panels of items share.
class ItemViewSettingsAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(ItemViewSettingsAsset)

  struct ItemStatus {
    ENGINE_RECORD(ItemStatus)
    items::ItemStatusId Id = items::ItemStatusId::None;
    engine::Color Color;
  };

  std::vector<ItemStatus> ItemStatusSettings;  // the first status in this list that the item has is shown
  engine::Color NotEnoughResourceColor{1, 0, 0, 1};
  int32_t LowAmmoPercent = 15;  // below this percentage, the number gets LowAmmoColor
  engine::Color LowAmmoColor{1, 0, 0, 1};
  int32_t LowDurabilityPercent = 15;
  engine::Color LowDurabilityColor{1, 0, 0, 1};
  std::string QuantitySeparator = "/";
  std::string SpareAmmoSeparator = "+";  // before the cartridges that a weapon without loose magazines can still load
  // The string table, and the beginnings of its keys, which end with a number.
  std::string LocalizationTable = "ItemInformation";
  std::string RarityPrefix = "ITEM_RARITY_";
  std::string CategoryPrefix = "ITEM_CATEGORY_";
  std::string SubCategoryPrefix = "ITEM_SUBCATEGORY_";
  std::string CaliberTypePrefix = "CALIBER_NAME_";
  // Shown in place of the category, in this style: for destroyed items, and for weapons without a part that they need.
  engine::LocalizedString DestroyedText, IncompleteText;
  battle::ItemAttributeViewState DestroyedTextStyle = battle::ItemAttributeViewState::Red;

  // Returns nothing for items without a mark. Mint items have no mark.
  std::optional<engine::Color> GetStatusColor(items::ItemStatusId statuses) const;
  // Returns an empty text for items without a category.
  engine::LocalizedString CategoryOf(const items::Item& item) const;
  // The text in the current language. Common items only show their category.
  std::string RarityAndCategoryOf(const items::Item& item) const;
};

}  // namespace ui
