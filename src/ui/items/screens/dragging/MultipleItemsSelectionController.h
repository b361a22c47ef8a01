#pragma once

#include <functional>
#include <span>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/DataRecords.h"
#include "engine/locale/LocalizedString.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/items/views/item/ItemView.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class LayoutElement;
class ScrollView;
}  // namespace engine
namespace items {
class Equipment;
}

namespace ui {

class ItemsContainerView;
class UiManager;

// Lets the player choose items until a requirement is covered, such as fuel, or the items for a recipe or a quest. If
// the player taps one item too many, it replaces the last chosen item. The caller sets the window up before showing it.
class MultipleItemsSelectionController final : public GenericController<BaseView>,
                                               public ItemView::IClickEventsHandler {
 public:
  ENGINE_TYPE(MultipleItemsSelectionController)

  enum class Selection { AllowPartial = 0, AllowOnlyFull = 1 };  // whether an incomplete selection can be confirmed
  enum class ConfirmState { Enabled = 0, Locked = 1 };           // its look; the button can always be tapped

  using Items = std::vector<items::ItemPtr>;
  using ItemIds = std::vector<core::UniqueId>;
  using OnConfirmClickDelegate = std::function<void(const ItemIds& selectedItems)>;
  using OnAsyncConfirmClickDelegate = std::function<engine::Task<>(ItemIds selectedItems)>;
  // Returns whether the player may choose the item. With `showError`, also tells the player why not.
  using ValidateOnSelectItemDelegate = std::function<bool(const items::Item& item, bool showError)>;

  void InjectFrom(engine::Scope& scope) override;

  // Requires these counts of the templates; an empty id in the first entry stands for any item. Callbacks may be empty.
  void InitializeFrom(Items items, std::span<const core::CountedUniqueId> requiredItemsCount,
                      Selection allowedSelection, std::function<void()> onCancelClick,
                      ValidateOnSelectItemDelegate validateOnSelectItem = {});
  void InitializeFrom(Items items, int32_t requiredItemsCount, Selection allowedSelection,
                      std::function<void()> onCancelClick, ValidateOnSelectItemDelegate validateOnSelectItem = {});
  // Replaces the current selection. If the player then taps one item too many, the selection begins anew.
  void SetPreselectedItems(std::span<const core::UniqueId> preselectedItems);
  // Names the items that the character wears or carries, so that the player doesn't give them away unseen.
  void MarkWornItems(const items::Equipment& equipment);

  void SetOnConfirmClick(OnConfirmClickDelegate onConfirmClick) { _onConfirmClick = std::move(onConfirmClick); }
  // Confirming starts the task. The button is busy until the task has ended.
  void SetAsyncOnConfirmClick(OnAsyncConfirmClickDelegate onConfirmClick);
  void SetOperationInProgress(bool inProgress) const;

  // Shows the window. If a single item or only stacks are on offer, and all of that is preselected, there is nothing to
  // choose: confirms it at once instead, unless the character wears it.
  void Open();

  // Offers the items that are resources. Without a preselection, selects the first items that cover the resources.
  void InitializeFromResources(std::span<items::Item* const> items,
                               std::span<const items::ItemAsResource> requiredResources, Selection selection,
                               const ItemIds* preselectedItems = nullptr);
  // Opens the window for resources, and hides it when the player has confirmed.
  void PickResources(std::span<items::Item* const> items, std::span<const items::ItemAsResource> requiredResources,
                     Selection selection, OnConfirmClickDelegate onConfirm, const ItemIds* preselectedItems = nullptr);

  void OnItemClick(engine::PointerEvent& e, ItemView& itemView, bool enableClickInteraction, bool& playSound) override;
  void ResetClick(engine::PointerEvent&, ItemView&) override {}

  void OnCreate() override;

 private:
  struct Requirement {
    core::CountedUniqueId Items;
    int32_t SelectedCount = 0;
    bool IsMet() const { return SelectedCount >= Items.Count; }
  };

  void ShowItems();
  void ShowItem(const items::Item& item, items::Cell position);
  void FitSize(items::ItemSize gridSize);

  const items::Item* FindItem(const core::UniqueId& itemId) const;
  Requirement* FindRequirement(const items::Item& item);
  void Select(const items::Item& item, Requirement& requirement);
  void Deselect(size_t index);
  void DeselectAll();
  void MakeRoomFor(const Requirement& requirement);
  void SetSelected(const core::UniqueId& itemId, bool selected) const;

  bool CanConfirm() const;
  bool CheckSelection() const;  // tells the player if the selection isn't complete
  void UpdateConfirmStyle() const;
  engine::Task<> ConfirmAsync();

  items::ItemSize _maxSize = {7, 2147483647};  // the greatest size of the grid; the width is in columns
  items::ItemSize _maxViewSize = {7, 7};       // the greatest visible size; a higher grid scrolls
  battle::MessageBoxConfiguration _selectContainerWithItemsError;
  engine::LocalizedString _wornItemName;
  engine::Ref<engine::LayoutElement> _listViewLayoutElement;
  engine::Ref<ItemsContainerView> _containerView;
  engine::Ref<engine::ScrollView> _containerScrollRect;
  engine::Ref<ButtonController> _cancelButton;
  engine::Ref<ButtonController> _confirmButton;
  UiStyleConfig<ConfirmState, ColorButtonStylePresetAsset> _uiStyleConfig;  // the look of the confirm button

  std::vector<items::ItemPtr> _items;
  std::vector<Requirement> _requirements;
  ItemIds _selectedItems;         // in the order of selection
  bool _hasPreselection = false;  // the player hasn't changed the preselected items yet
  bool _hasWornItems = false;
  Selection _allowedSelection = Selection::AllowPartial;
  OnConfirmClickDelegate _onConfirmClick;
  OnAsyncConfirmClickDelegate _onConfirmClickAsync;
  std::function<void()> _onCancelClick;
  ValidateOnSelectItemDelegate _validateOnSelectItem;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  UiManager* _uiManager = nullptr;
};
void Describe(engine::TypeBuilder<MultipleItemsSelectionController::ConfirmState>& t);

}  // namespace ui
