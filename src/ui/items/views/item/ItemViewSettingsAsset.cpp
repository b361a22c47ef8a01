/*
 * Turns an item's statuses, category and rarity into the colors and texts that item views show.
 * The colors and the key prefixes come from the asset's fields. A text is found by appending a
 * numeric id to a prefix and looking the key up in LocalizationTable, so the table's keys have to
 * match the prefixes and ids. RarityAndCategoryOf builds on CategoryOf and puts the rarity in
 * front.
 */
#include "ui/items/views/item/ItemViewSettingsAsset.h"

#include "battle/client/localization/LocalizedTexts.h"
#include "engine/base/Text.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/model/ItemUtils.h"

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
  t.Field("SpareAmmoSeparator", &A::SpareAmmoSeparator);
  t.Field("LocalizationTable", &A::LocalizationTable);
  t.Field("RarityPrefix", &A::RarityPrefix);
  t.Field("CategoryPrefix", &A::CategoryPrefix);
  t.Field("SubCategoryPrefix", &A::SubCategoryPrefix);
  t.Field("CaliberTypePrefix", &A::CaliberTypePrefix);
  t.Field("DestroyedText", &A::DestroyedText);
  t.Field("IncompleteText", &A::IncompleteText);
  t.Field("DestroyedTextStyle", &A::DestroyedTextStyle);
}

std::optional<engine::Color> ItemViewSettingsAsset::GetStatusColor(items::ItemStatusId statuses) const {
  // Mint is removed first so that it never decides the color; an item with no other status gets
  // none.
  statuses = statuses & ~items::ItemStatusId::Mint;
  // The first entry that shares a status with the item wins, so the order in the asset is the
  // priority when an item has several.
  for (const ItemStatus& status : ItemStatusSettings)
    if (HasAny(statuses, status.Id)) return status.Color;
  return std::nullopt;
}

engine::LocalizedString ItemViewSettingsAsset::CategoryOf(const items::Item& item) const {
  const auto* component = item.GetComponent<items::CategoryComponent>();
  if (!component) return {};
  const int32_t subCategory = component->SubCategoryId();
  // A subcategory replaces the category, and 0 means there is none: subcategory 12 gives
  // SubCategoryPrefix + "12", while subcategory 0 in category 4 gives CategoryPrefix + "4".
  engine::LocalizedString category(LocalizationTable, subCategory != 0
                                                          ? SubCategoryPrefix + std::to_string(subCategory)
                                                          : CategoryPrefix + std::to_string(component->CategoryId()));
  const auto* sight = item.GetComponent<items::SightComponent>();
  const float magnification = sight && !sight->MagnificationIsHidden() ? sight->Magnification() : 0;
  // Set for sights and other items alike, so a text that uses the variable always finds a value.
  // It is 0 without a sight or when the sight hides its magnification.
  category.Variables().Set("magnification", std::make_shared<engine::FloatVariable>(magnification));
  return category;
}

std::string ItemViewSettingsAsset::RarityAndCategoryOf(const items::Item& item) const {
  const int32_t rarity = items::ItemUtils::GetRarity(item);
  std::string category = CategoryOf(item).Text();
  // Rarities of 0 and below have no text of their own, so the category stands alone and starts the
  // line.
  if (rarity <= 0) {
    // The category's text is made for the middle of a line.
    if (!category.empty()) category.replace(0, 1, engine::ToUpperInvariant(category.substr(0, 1)));
    return category;
  }
  // Rarity 3 gives the text of RarityPrefix + "3", a space and the category as the table spells
  // it.
  return battle::TextOf(LocalizationTable, RarityPrefix + std::to_string(rarity)) + " " + category;
}

}  // namespace ui
