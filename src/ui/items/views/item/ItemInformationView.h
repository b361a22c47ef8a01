#pragma once

#include <vector>

#include "battle/client/localization/LocalizationConstants.h"
#include "engine/assets/AssetService.h"
#include "engine/locale/LocalizedString.h"
#include "items/model/Cell.h"
#include "items/model/ItemStatusId.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class Graphic;
class Label;
class LocalizedText;
}  // namespace engine
namespace items {
class Item;
}

namespace ui {

class ItemComponentView;
class ItemViewSettingsAsset;
class VisualGridView;

// The head of an item's panel: the name, rarity and category, status, weight, size and price.
class ItemInformationView final : public BaseView {
 public:
  ENGINE_TYPE(ItemInformationView)

  // Shows `forceStatuses` in addition to the item's own statuses.
  void InitializeFrom(const items::Item& item, items::ItemStatusId forceStatuses) const;
  void SetTitle(const engine::LocalizedString& title) const;

 private:
  void SetMass(const items::Item& item, bool show) const;
  void SetSize(items::ItemSize size, bool show) const;
  void SetPrice(const items::Item& item) const;
  void SetStatusMark(const items::Item& item, items::ItemStatusId forceStatuses) const;
  void SetCategoryWithRarity(const items::Item& item) const;

  engine::Ref<engine::LocalizedText> _titleLabel;
  engine::Ref<engine::Label> _categoryLabel;
  engine::Ref<engine::Label> _massLabel;
  engine::Ref<engine::Label> _priceLabel;
  engine::Ref<engine::Label> _sizeText;
  engine::Ref<VisualGridView> _sizeVisualGrid;  // a diagram with 4 by 4 cells
  engine::Ref<engine::Graphic> _statusMark;
  engine::AssetRef<ItemViewSettingsAsset> _itemViewSettings;
  std::vector<engine::Ref<ItemComponentView>> _componentSpecificViews;
  UiStyleGroupConfig<int32_t> _rarityStyle;
  UiStyleConfig<battle::ItemAttributeViewState, TextStylePresetAsset> _categoryStyleController;
};

}  // namespace ui
