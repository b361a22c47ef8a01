/*
 * Registers the item view settings with the type system and picks the colour for an item's
 * statuses. The two Describe methods tie each field to a string name; GetStatusColor walks the
 * configured status entries and answers with the colour of one of them, or with nothing.
 */
#include "ui/items/views/ItemViewSettingsAsset.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void ItemViewSettingsAsset::ItemStatus::Describe(engine::TypeBuilder<ItemStatus>& t) {
  t.Field("Id", &ItemStatus::Id);
  t.Field("Color", &ItemStatus::Color);
}

void ItemViewSettingsAsset::Describe(engine::TypeBuilder<ItemViewSettingsAsset>& t) {
  using A = ItemViewSettingsAsset;
  t.Base<engine::SettingsAsset>();
  t.Field("ItemStatusSettings", &A::ItemStatusSettings);
  t.Field("NotEnoughResourceColor", &A::NotEnoughResourceColor);
  t.Field("LowAmmoPercent", &A::LowAmmoPercent);
  t.Field("LowAmmoColor", &A::LowAmmoColor);
  t.Field("LowDurabilityPercent", &A::LowDurabilityPercent);
  t.Field("LowDurabilityColor", &A::LowDurabilityColor);
  t.Field("QuantitySeparator", &A::QuantitySeparator);
  t.Field("LocalizationTable", &A::LocalizationTable);
  t.Field("RarityPrefix", &A::RarityPrefix);
  t.Field("CategoryPrefix", &A::CategoryPrefix);
  t.Field("SubCategoryPrefix", &A::SubCategoryPrefix);
  t.Field("CaliberTypePrefix", &A::CaliberTypePrefix);
  t.Field("DestroyedText", &A::DestroyedText);
  t.Field("DestroyedTextStyle", &A::DestroyedTextStyle);
}

std::optional<engine::Color> ItemViewSettingsAsset::GetStatusColor(items::ItemStatusId statuses) const {
  // Mint is masked out before the search, so it plays no part in the choice of a colour.
  statuses = statuses & ~items::ItemStatusId::Mint;
  // The first match wins, so the order of the entries is their priority: if an item has the
  // statuses of both the first and the second entry, it gets the first colour.
  for (const ItemStatus& status : ItemStatusSettings)
    if (items::HasStatus(statuses, status.Id)) return status.Color;
  return std::nullopt;
}

}  // namespace ui
