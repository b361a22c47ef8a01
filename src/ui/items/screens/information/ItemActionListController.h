#pragma once

#include <functional>
#include <optional>

#include "core/values/UniqueId.h"
#include "engine/math/Color.h"
#include "ui/framework/GrowOnlyBehaviourPool.h"
#include "ui/items/screens/information/ItemInformationController.h"

namespace engine {
class CanvasGroup;
class Image;
}  // namespace engine

namespace ui {

class ButtonController;
class QuestGuidelineManager;
class SplitItemController;

// What the player gets on tapping an item: the panel that tells all about it, or first a few buttons beside its cell
// that open the panel. There is one panel for the player's own items and one for those of somebody else, which can both
// be open. What the player wants done with the item becomes an operation here; when that is refused, a message box says
// why.
class ItemActionListController final : public GenericController<BaseView>,
                                       public ItemInformationController::IEventsHandler {
 public:
  ENGINE_TYPE(ItemActionListController)

  using ItemCheck = std::function<bool(const items::Item& item)>;
  // Checks that are missing answer as the comments say.
  struct Options {
    ItemCheck InfoOnlyAvailableCheck;     // no: the player can act on the item
    ItemCheck ShowContainerViewCheck;     // yes: the panel shows what is in it
    ItemCheck CanShowInformationCheck;    // yes: there is a panel for it
    ItemCheck ShowDescriptionFirstCheck;  // no: the panel opens on the main facts
    ItemsContainerController::AdditionalOnDropItemHandler AdditionalOnDropHandler;  // of grids in the panels
  };

  void InjectFrom(engine::Scope& scope) override;
  // The selection controller has to outlive it.
  void InitializeFrom(ItemSelectionController& itemSelectionController, Options options);
  void Shutdown();

  // `target` is the cell of the item. Without `autoExpandInfo` the buttons come first.
  void StartInteraction(items::Item& item, bool autoExpandInfo, engine::RectTransform& target, bool victimEquipment,
                        std::optional<items::ItemStatusId> additionalStatuses, bool doNotUpdateItemPrice);
  // Hides the panel of that item.
  void StopInteraction(const core::UniqueId& itemId);
  void StopInteractionIfNotContainer();
  void HideExpandButton();

  bool IsShowItemInfo(const core::UniqueId& itemId) const;
  bool IsShowParent(const items::Item& item) const;  // of an item in a panel
  bool IsShowContainer() const;

  void OverridePreferableInfoAlignmentToRight(bool right);
  // Closing a panel leads back to the buttons.
  void SetHideInfoOnClose(bool hideInfoOnClose) { _hideInfoOnClose = hideInfoOnClose; }
  // Whether it can be seen and touched; it stays open meanwhile.
  void SetShowState(bool show) const;

  void OnCreate() override;
  void OnStart() override;
  void OnLateUpdate() override;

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
  void PlaceButtons(size_t side) const;
  void HideIfNothingIsShown();

  // Searches a container, and calls when its panel can be shown: in a raid at once, for it shows the progress.
  void Inspect(const items::Item& item, std::function<void()> continuation);
  items::ItemOperationPtr MakeInspection(const items::Item& item) const;
  void CancelInspection(const ItemInformationController& panel) const;
  // False when it was refused here.
  bool Execute(const items::ItemOperationPtr& operation,
               items::IItemsOperationProcessor::ResultCallback resultCallback = {}) const;

  GrowOnlyBehaviourPool _panels;
  engine::Ref<engine::SceneObject> _panelsRoot;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::RectTransform> _buttonsRoot;  // beside the cell; of the three at most one is shown
  engine::Ref<ButtonController> _expandButton;
  engine::Ref<ButtonController> _infoButton;
  engine::Ref<ButtonController> _inspectButton;

  ItemInformationController* _mainPanel = nullptr;
  ItemInformationController* _alternativePanel = nullptr;  // for what belongs to somebody else
  ItemSelectionController* _itemSelectionController = nullptr;
  Options _options;
  bool _hideInfoOnClose = false;
  bool _alignToLeft = true;
  size_t _buttonsSide = 0;                                        // of the cell
  engine::Ref<engine::RectTransform> _targetButtonRectTransform;  // the cell
  std::function<void()> _onExpandCallback;                        // what the buttons do

  battle::IUiManager* _uiManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  SplitItemController* _splitItemController = nullptr;
};

}  // namespace ui
