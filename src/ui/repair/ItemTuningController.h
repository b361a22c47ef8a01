#pragma once

#include <span>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/screens/ShelterScreen.h"

namespace core {
class EventManager;
}
namespace items {
class Item;
}
namespace meta {
class IAlertNotificationManager;
}

namespace ui {

class ButtonController;
class IItemsInteractionManager;
class ItemActionListController;
class ItemSelectionController;
class ItemView;
class ItemsContainerController;
class PageItemsContainerController;
class QuestGuidelineManager;
class SlotItemsContainerInformationController;
class UiItemController;
class UiManager;

// A module of the shelter in which the player works on one item at a time: the workbench for weapons, the workshop for
// body parts. The player drags the item from the stash into the module, and parts from the stash onto the item; items
// that don't fit are dimmed. If an item stays there, the screen asks for a confirmation before closing.
class ItemTuningController final : public GenericController<BaseView>, public IShelterScreen {
 public:
  ENGINE_TYPE(ItemTuningController)

  enum class Workshop { Weapons = 0, BodyParts = 1 };
  enum class MoveToStorageState { Enabled = 0, Locked = 1 };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

  using AbstractController::SetVisible;
  void SetVisible(bool value, const std::function<void()>& successCallback) override;
  bool CanBecomeInvisible() const override;

  void OnCreate() override;

 private:
  void OnAfterOpen() override;
  void OnBeforeClose() override;
  std::span<Widget> Widgets() override { return {&_inventoryWidget, 1}; }

  // Searches for the module each time, since an upgrade replaces its item. Null if the module isn't built.
  items::IItemsContainer* WorkshopContainer() const;
  items::Item* ItemInWork() const;
  items::Item* FindItem(const core::UniqueId& itemId) const;

  void ShowWorkshop();
  void OnContainerChanged(const core::UniqueId& containerItemId);
  void UpdateReturnButton() const;
  void UpdateDimOverlay(ItemView& itemView) const;
  void UpdateGuidelines();
  void MoveToStorage();

  Workshop _workshop = Workshop::Weapons;
  engine::Ref<BaseView> _noItemLabel;
  engine::Ref<ButtonController> _returnButtonController;
  Widget _inventoryWidget;
  engine::Ref<ItemsContainerController> _workshopSpace;
  engine::Ref<ItemSelectionController> _selection;
  engine::Ref<SlotItemsContainerInformationController> _itemInfo;
  engine::Ref<UiItemController> _itemVisual;
  battle::MessageBoxConfiguration _leavePopupMessage;
  UiStyleConfig<MoveToStorageState, ColorButtonStylePresetAsset> _moveToStorageButtonStyles;

  items::IItemsContainer* _inventoryContainer = nullptr;
  const meta::AccountContext* _accountContext = nullptr;
  engine::Ref<PageItemsContainerController> _inventory;  // null while the screen is closed

  core::EventManager* _eventManager = nullptr;
  UiManager* _uiManager = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};
void Describe(engine::TypeBuilder<ItemTuningController::Workshop>& t);
void Describe(engine::TypeBuilder<ItemTuningController::MoveToStorageState>& t);

}  // namespace ui
