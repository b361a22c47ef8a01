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

// How all item cells and panels show what they have in common.
class ItemViewSettingsAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(ItemViewSettingsAsset)

  struct ItemStatus {
    ENGINE_RECORD(ItemStatus)
    items::ItemStatusId Id = items::ItemStatusId::None;
    engine::Color Color;
  };

  std::vector<ItemStatus> ItemStatusSettings;  // the first that an item has is shown
  engine::Color NotEnoughResourceColor{1, 0, 0, 1};
  int32_t LowAmmoPercent = 15;  // below, the number has that colour
  engine::Color LowAmmoColor{1, 0, 0, 1};
  int32_t LowDurabilityPercent = 15;
  engine::Color LowDurabilityColor{1, 0, 0, 1};
  std::string QuantitySeparator = "/";
  // String table and keys, which end with the number.
  std::string LocalizationTable = "ItemInformation";
  std::string RarityPrefix = "ITEM_RARITY_";
  std::string CategoryPrefix = "ITEM_CATEGORY_";
  std::string SubCategoryPrefix = "ITEM_SUBCATEGORY_";
  std::string CaliberTypePrefix = "CALIBER_NAME_";
  engine::LocalizedString DestroyedText;  // instead of the category
  battle::ItemAttributeViewState DestroyedTextStyle = battle::ItemAttributeViewState::Red;

  // Nothing for items without a mark. Being mint has none.
  std::optional<engine::Color> GetStatusColor(items::ItemStatusId statuses) const;
  // Empty for items without one.
  engine::LocalizedString CategoryOf(const items::Item& item) const;
  // In the present language. Common items only show their category.
  std::string RarityAndCategoryOf(const items::Item& item) const;
};

}  // namespace ui
