#pragma once

#include <functional>
#include <span>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/DataRecords.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/UiStyleConfig.h"
#include "ui/items/views/item/ItemView.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class LayoutElement;
class ScrollView;
}  // namespace engine

namespace ui {

class ItemsContainerView;
class UiManager;

// Lets the player choose items until something is covered: fuel, what a recipe takes, what a quest asks for. A tap on
// an item too many takes the place of the one that was chosen last. Whoever shows it sets it up first.
class MultipleItemsSelectionController final : public GenericController<BaseView>,
                                               public ItemView::IClickEventsHandler {
 public:
  ENGINE_TYPE(MultipleItemsSelectionController)

  enum class Selection { AllowPartial = 0, AllowOnlyFull = 1 };  // what can be confirmed
  enum class ConfirmState { Enabled = 0, Locked = 1 };           // how the button looks; it can be tapped in any case

  using Items = std::vector<items::ItemPtr>;
  using ItemIds = std::vector<core::UniqueId>;
  using OnConfirmClickDelegate = std::function<void(const ItemIds& selectedItems)>;
  using OnAsyncConfirmClickDelegate = std::function<engine::Task<>(ItemIds selectedItems)>;
  // Whether the item may be chosen; with `showError` it also tells the player why not.
  using ValidateOnSelectItemDelegate = std::function<bool(const items::Item& item, bool showError)>;

  void InjectFrom(engine::Scope& scope) override;

  // So many of each template; an empty id in the first place stands for any item. The callbacks may be empty.
  void InitializeFrom(Items items, std::span<const core::CountedUniqueId> requiredItemsCount,
                      Selection allowedSelection, std::function<void()> onCancelClick,
                      ValidateOnSelectItemDelegate validateOnSelectItem = {});
  void InitializeFrom(Items items, int32_t requiredItemsCount, Selection allowedSelection,
                      std::function<void()> onCancelClick, ValidateOnSelectItemDelegate validateOnSelectItem = {});
  // In place of what is selected. The next tap on an item too many begins anew.
  void SetPreselectedItems(std::span<const core::UniqueId> preselectedItems);

  void SetOnConfirmClick(OnConfirmClickDelegate onConfirmClick) { _onConfirmClick = std::move(onConfirmClick); }
  // The button is busy until the task has ended.
  void SetAsyncOnConfirmClick(OnAsyncConfirmClickDelegate onConfirmClick);
  void SetOperationInProgress(bool inProgress) const;

  // Shows it for resources, and hides it afterwards. Without a preselection, the first items that cover them are
  // selected.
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
  bool CheckSelection() const;  // tells the player when it isn't enough
  void UpdateConfirmStyle() const;
  engine::Task<> ConfirmAsync();

  items::ItemSize _maxSize = {7, 2147483647};  // columns of the grid
  items::ItemSize _maxViewSize = {7, 7};       // rows before it scrolls
  battle::MessageBoxConfiguration _selectContainerWithItemsError;
  engine::Ref<engine::LayoutElement> _listViewLayoutElement;
  engine::Ref<ItemsContainerView> _containerView;
  engine::Ref<engine::ScrollView> _containerScrollRect;
  engine::Ref<ButtonController> _cancelButton;
  engine::Ref<ButtonController> _confirmButton;
  UiStyleConfig<ConfirmState, ColorButtonStylePresetAsset> _uiStyleConfig;  // of the confirm button

  std::vector<items::ItemPtr> _items;
  std::vector<Requirement> _requirements;
  ItemIds _selectedItems;         // in the order of selection
  bool _hasPreselection = false;  // the player hasn't changed it yet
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
