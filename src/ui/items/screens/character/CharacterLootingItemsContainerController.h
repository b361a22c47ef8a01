#pragma once

#include <functional>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/operations/processing/ErrorInfo.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/screens/ShelterScreen.h"

namespace core {
class EventManager;
}
namespace engine {
class RectTransform;
}
namespace items {
class ContinuousOperationStartedEventArgs;
class DropItemEventArgs;
class Equipment;
class IAccount;
class IAttributesDataProvider;
class IItemsContainer;
class IItemsManager;
class IItemsOperationProcessor;
class Item;
}  // namespace items
namespace meta {
class IAlertNotificationManager;
}

namespace ui {

class AccountBalanceController;
class CharacterVisualController;
class DropdownButtonsListController;
class EquipmentController;
class ItemActionListController;
class ItemControlPanelController;
class ItemHeaderController;
class ItemSelectionController;
class OverallWeightController;
class PageItemsContainerController;
class QuestGuidelineManager;

// A character's equipment beside a container: at home the player's stash, in raids the container that the player loots.
// The player can move items between them.
class CharacterLootingItemsContainerController final : public GenericController<BaseView>, public IShelterScreen {
 public:
  ENGINE_TYPE(CharacterLootingItemsContainerController)

  struct Settings {
    core::UniqueId OwnerCharacterTemplateId;
    items::Equipment* OwnerEquipment = nullptr;
    items::IAttributesDataProvider* AttributesDataProvider = nullptr;
    items::IItemsContainer* TargetItemsContainer = nullptr;
    bool AutoInspectContainer = false;         // begins to search the container when the screen opens
    bool ShowAsList = false;                   // for raids
    const items::IAccount* Account = nullptr;  // for the shelter
    std::function<void()> OnCancelInspect;
    // Called when the rules forbid the search, or end it early.
    std::function<void(const items::ErrorInfo& reason)> OnInspectRefused;
    std::function<void()> OnTargetContainerMove;  // called when the container was moved
    // Called with a container that fell to the ground with its content, because it no longer fitted.
    std::function<void(items::IItemsContainer& container, bool autoInspect)> ContainerChangedCallback;
    std::function<void()> Dissect;  // takes what the player loots apart
  };

  void InjectFrom(engine::Scope& scope) override;
  // Call it before the screen opens. All settings have to stay valid until Shutdown or the next call.
  void InitializeFrom(Settings settings);
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

  items::IItemsContainer* TargetItemsContainer() const { return _settings.TargetItemsContainer; }
  // Call it while the screen is open: shows a tab beside the pages of the stash that leads to more pages, marked while
  // the check returns true. An empty callback hides the tab.
  void SetUpgradeButtonCallback(std::function<void()> callback, std::function<bool()> check) const;

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  bool CanBecomeInvisible() const override;

 private:
  void OnAfterOpen() override;
  void OnBeforeClose() override;
  std::span<Widget> Widgets() override { return {&_containerWidget, 1}; }

  items::Item* FindItem(const core::UniqueId& itemId) const;
  bool IsShop() const;
  bool IsStash() const;

  void SetupTarget();
  bool RefreshShop();
  void Inspect();
  void ShowInspection(float duration, engine::UtcTime endDateTime);
  void SetupContainerActions();

  void UpdateGuidelines();
  void OnOperationStarted(const items::ContinuousOperationStartedEventArgs& eventArgs);
  void OnContainerChanged(const core::UniqueId& containerItemId);
  void OnItemDropped(const items::DropItemEventArgs& eventArgs);

  Widget _containerWidget;
  engine::Ref<EquipmentController> _characterEquipmentController;
  engine::Ref<CharacterVisualController> _characterVisualController;
  engine::Ref<ItemHeaderController> _itemHeaderController;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<OverallWeightController> _overallWeightController;
  engine::Ref<ItemControlPanelController> _itemControlPanelController;
  engine::Ref<engine::RectTransform> _overrideItemInformationPosition;  // the place of the panel for equipped items
  engine::Ref<engine::RectTransform> _overrideContainerItemInformationPosition;
  engine::Ref<AccountBalanceController> _accountBalanceController;
  engine::Ref<DropdownButtonsListController> _inventoryOperationButtons;

  Settings _settings;
  engine::Ref<PageItemsContainerController> _pageItemsContainerController;  // null while the screen is closed

  core::EventManager* _eventManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace ui
