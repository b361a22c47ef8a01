/*
 * Fills the head of an item's panel from the components of the item. InitializeFrom calls one
 * setter for each part, and a part that doesn't apply is hidden or emptied, so that the view can
 * be given another item later. Weight and size are shown just for things that can be picked up and
 * aren't phantoms. The component views get the item as it is and decide for themselves what to
 * show. The widgets and the settings are used without a null check, so the layout has to assign
 * them.
 */
#include "ui/items/views/item/ItemInformationView.h"

#include <algorithm>

#include "battle/client/localization/CurrencyTexts.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/Numeric.h"
#include "engine/base/TextFormat.h"
#include "engine/ui/Label.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/EconomicComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/components/IRepairableComponent.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemUtils.h"
#include "items/model/StatusesComponent.h"
#include "items/resources/ShoppingUtils.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/items/views/containers/VisualGridView.h"
#include "ui/items/views/item/ItemComponentView.h"
#include "ui/items/views/item/ItemViewSettingsAsset.h"

namespace ui {

static constexpr int32_t kSizeGrid = 4;  // cells each way

void ItemInformationView::Describe(engine::TypeBuilder<ItemInformationView>& t) {
  using V = ItemInformationView;
  t.Base<BaseView>();
  t.Field("_titleLabel", &V::_titleLabel);
  t.Field("_categoryLabel", &V::_categoryLabel);
  t.Field("_massLabel", &V::_massLabel);
  t.Field("_priceLabel", &V::_priceLabel);
  t.Field("_sizeText", &V::_sizeText);
  t.Field("_sizeVisualGrid", &V::_sizeVisualGrid);
  t.Field("_statusMark", &V::_statusMark);
  t.Field("_itemViewSettings", &V::_itemViewSettings);
  t.Field("_componentSpecificViews", &V::_componentSpecificViews);
  t.Field("_rarityStyle", &V::_rarityStyle);
  t.Field("_categoryStyleController", &V::_categoryStyleController);
}

void ItemInformationView::InitializeFrom(const items::Item& item, items::ItemStatusId forceStatuses) const {
  // An item must have a BaseComponent, since the pointer is used unchecked.
  SetTitle(core::LocalizationUtils::CreateLocalizedString(item.GetComponent<items::BaseComponent>()->LocalizedName()));
  const bool isThing =
      item.HasComponent<items::IsPickableComponent>() && !item.HasComponent<items::PhantomItemComponent>();
  SetMass(item, isThing);
  SetSize(item.SizeWithRotation(), isThing);
  for (const auto& view : _componentSpecificViews) view->InitializeFrom(item);
  SetPrice(item);
  SetStatusMark(item, forceStatuses);
  SetCategoryWithRarity(item);
}

void ItemInformationView::SetTitle(const engine::LocalizedString& title) const {
  _titleLabel->SetString(title);
}

void ItemInformationView::SetMass(const items::Item& item, bool show) const {
  engine::Label& label = *_massLabel;
  label.SetEnabled(show);
  // A hidden label gets a weight of 0 and so an empty text, the same as an item that weighs
  // nothing.
  const float weight = show ? items::ItemUtils::CalculateWeight(item) : 0;
  // The rounding works on thousandths of a kilogram: 1.2346 counts as 1235 of them before the
  // division back.
  label.SetText(weight > 0 ? "<sprite=\"TextIcons\" name=\"Weight_0\" tint=1> " +
                                 engine::FormatNumber(engine::RoundHalfEven(weight * 1000) / 1000, "") + " kg"
                           : "");
}

// Shows an item's size as a diagram or, when it is too large for that, as numbers.
void ItemInformationView::SetSize(items::ItemSize size, bool show) const {
  VisualGridView& grid = *_sizeVisualGrid;
  grid.SetVisible(show);
  // One long side is enough: 5x1 is large, while 4x4 still fits the diagram.
  const bool isLarge = size.Width > kSizeGrid || size.Height > kSizeGrid;
  _sizeText->SetEnabled(show && isLarge);
  // The old text and cells may stay, since both widgets are hidden by now.
  if (!show) return;
  _sizeText->SetText(engine::Format("{0}x{1}", size.Width, size.Height));
  // For a large item the diagram stays visible but gets a size of zero, and the text carries the
  // numbers.
  grid.ShowItemSize(kSizeGrid, isLarge ? items::ItemSize::Zero : size);
}

// Shows the price of the whole stack, since the weight is that of the whole stack, too.
void ItemInformationView::SetPrice(const items::Item& item) const {
  const auto* commodity = item.GetComponent<items::CommodityComponent>();
  std::string price;
  if (commodity) {
    // A quantity of 0 or less counts as one piece, so that the price isn't multiplied by zero.
    const int32_t quantity = std::max(items::ItemUtils::GetQuantity(item), 1);
    price = battle::CurrencyTypeUtils::GetAsString(items::ShoppingUtils::Multiply(commodity->Price, quantity));
  }
  // Without a CommodityComponent the empty string wipes the price of the item shown before.
  _priceLabel->SetText(std::move(price));
}

void ItemInformationView::SetStatusMark(const items::Item& item, items::ItemStatusId forceStatuses) const {
  const auto* statuses = item.GetComponent<items::StatusesComponent>();
  // The statuses are flags, joined with a bitwise or. The forced ones count even if the item has
  // no StatusesComponent.
  const auto color =
      _itemViewSettings->GetStatusColor(statuses ? forceStatuses | statuses->CompositeStatuses() : forceStatuses);
  engine::Graphic& mark = *_statusMark;
  mark.SetEnabled(color.has_value());
  if (color) mark.SetColor(*color);
}

void ItemInformationView::SetCategoryWithRarity(const items::Item& item) const {
  const ItemViewSettingsAsset& settings = *_itemViewSettings;
  const auto* repairable = item.GetComponent<items::IRepairableComponent>();
  const bool isDestroyed = repairable && repairable->IsBroken();
  const bool isIncomplete =
      item.HasComponent<items::FirearmComponent>() && !items::EquipmentUtils::IsRequiredPartsEquipped(item);
  // Destroyed goes before incomplete: a broken firearm that also lacks a required part shows
  // DestroyedText.
  _categoryLabel->SetText(isDestroyed    ? settings.DestroyedText.Text()
                          : isIncomplete ? settings.IncompleteText.Text()
                                         : settings.RarityAndCategoryOf(item));
  // Both bad states share one style. Normal is set explicitly to undo the style of the item shown
  // before.
  _categoryStyleController.SetValue(isDestroyed || isIncomplete ? settings.DestroyedTextStyle
                                                                : battle::ItemAttributeViewState::Normal);
  _rarityStyle.SetValue(items::ItemUtils::GetRarity(item));
}

}  // namespace ui
