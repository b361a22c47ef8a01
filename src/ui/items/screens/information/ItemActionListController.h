#pragma once

#include <functional>
#include <optional>

#include "core/values/UniqueId.h"
#include "engine/math/Color.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/items/screens/information/ItemInformationController.h"

namespace engine {
class CanvasGroup;
class Image;
}  // namespace engine

namespace ui {

class ButtonController;
class QuestGuidelineManager;
class SplitItemController;

// Opens the panel with all information about an item when the player taps the item, or first shows a few buttons beside
// the item's cell, which open the panel. The player's own items and the items of others have separate panels, which can
// be open at the same time. The player's actions in the panel become operations here; if the rules refuse an operation,
// a message box tells the reason.
class ItemActionListController final : public GenericController<BaseView>,
                                       public ItemInformationController::IEventsHandler {
 public:
  ENGINE_TYPE(ItemActionListController)

  using ItemCheck = std::function<bool(const items::Item& item)>;
  // The comments tell what an empty check stands for.
  struct Options {
    ItemCheck InfoOnlyAvailableCheck;     // empty: false, the player can act on the item
    ItemCheck ShowContainerViewCheck;     // empty: true, the panel shows the item's content
    ItemCheck CanShowInformationCheck;    // empty: true, there is a panel for the item
    ItemCheck ShowDescriptionFirstCheck;  // empty: false, the panel opens with the main facts
    ItemsContainerController::AdditionalOnDropItemHandler AdditionalOnDropHandler;  // for drops on grids in the panels
  };

  void InjectFrom(engine::Scope& scope) override;
  // The selection controller has to outlive this object.
  void InitializeFrom(ItemSelectionController& itemSelectionController, Options options);
  void Shutdown();

  // `target` is the cell of the item. Without `autoExpandInfo`, the buttons are shown first.
  void StartInteraction(items::Item& item, bool autoExpandInfo, engine::RectTransform& target, bool victimEquipment,
                        std::optional<items::ItemStatusId> additionalStatuses, bool doNotUpdateItemPrice);
  // Hides the panel of that item.
  void StopInteraction(const core::UniqueId& itemId);
  void StopInteractionIfNotContainer();
  void HideExpandButton();

  bool IsShowItemInfo(const core::UniqueId& itemId) const;
  bool IsShowParent(const items::Item& item) const;  // whether an open panel shows an item from inside this one
  bool IsShowContainer() const;

  void OverridePreferableInfoAlignmentToRight(bool right);
  // With true, closing a panel shows the buttons again.
  void SetHideInfoOnClose(bool hideInfoOnClose) { _hideInfoOnClose = hideInfoOnClose; }
  // Shows or hides the panel and its input. A hidden panel stays open.
  void SetShowState(bool show) const;

  void OnCreate() override;
  void OnStart() override;
  void OnLateUpdate() override;
  void OnRectChanged() override;

  bool ShowDescriptionFirst(const items::Item& item) const override;
  bool IsNeedShowContainerView(const ItemInformationController& panel, const items::Item& item) const override;
  void SetItem(ItemInformationController& panel, items::Item& item) override;
  void Close(ItemInformationController& panel) override;
  void Back(ItemInformationController& panel) override;
  void SplitItem(ItemInformationController& panel, items::Item& item) override;
  void UnloadCartridges(ItemInformationController& panel, items::Item& item) override;
  void RotateItem(ItemInformationController& panel, items::Item& item) override;
  void InspectItem(ItemInformationController& panel, items::Item& item) override;

 protected:
  void OnBeforeClose() override;

 private:
  void ShowExpandButton(const items::Item& item);
  void Expand();
  void ChooseButtonsSide();
  void PlaceButtons(size_t side) const;
  bool AreButtonsOnScreen() const;
  void HideIfNothingIsShown();
  void CloseLostItems();

  // Searches a container, and calls back when its panel can be shown: in a raid at once, to show the progress.
  void Inspect(const items::Item& item, std::function<void()> continuation);
  items::ItemOperationPtr MakeInspection(const items::Item& item) const;
  void CancelInspection(const ItemInformationController& panel) const;
  // Returns false if the operation was refused on the client.
  bool Execute(const items::ItemOperationPtr& operation,
               items::IItemsOperationProcessor::ResultCallback resultCallback = {}) const;

  GrowOnlyBehaviourPool _panels;
  engine::Ref<engine::SceneObject> _panelsRoot;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::RectTransform> _buttonsRoot;  // beside the cell; shows at most one of the three buttons
  engine::Ref<ButtonController> _expandButton;
  engine::Ref<ButtonController> _infoButton;
  engine::Ref<ButtonController> _inspectButton;

  ItemInformationController* _mainPanel = nullptr;
  ItemInformationController* _alternativePanel = nullptr;  // for items of others
  ItemSelectionController* _itemSelectionController = nullptr;
  Options _options;
  bool _hideInfoOnClose = false;
  bool _alignToLeft = true;
  size_t _buttonsSide = 0;                                        // the side of the cell with the buttons
  engine::Ref<engine::RectTransform> _targetButtonRectTransform;  // the item's cell
  std::function<void()> _onExpandCallback;                        // the action of the buttons

  battle::IUiManager* _uiManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  SplitItemController* _splitItemController = nullptr;
};

}  // namespace ui
