#pragma once

#include <functional>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/WidgetPooledFactory.h"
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

// What a character wears, beside a container: at home the player's stash, in raids what is being looted. Items go from
// one to the other.
class CharacterLootingItemsContainerController final : public GenericController<BaseView>, public IShelterScreen {
 public:
  ENGINE_TYPE(CharacterLootingItemsContainerController)

  struct Settings {
    core::UniqueId OwnerCharacterTemplateId;
    items::Equipment* OwnerEquipment = nullptr;
    items::IAttributesDataProvider* AttributesDataProvider = nullptr;
    items::IItemsContainer* TargetItemsContainer = nullptr;
    bool AutoInspectContainer = false;         // begins to search it when the screen opens
    bool ShowAsList = false;                   // in raids
    const items::IAccount* Account = nullptr;  // at home
    std::function<void()> OnCancelInspect;
    std::function<void()> OnTargetContainerMove;  // somebody has picked it up
    // Something that didn't fit any more fell to the ground, with what is in it.
    std::function<void(items::IItemsContainer& container, bool autoInspect)> ContainerChangedCallback;
    std::function<void(items::Item& item)> Dissect;
  };

  void InjectFrom(engine::Scope& scope) override;
  // Before it is opened. All that is given has to stay until Shutdown, or the next call.
  void InitializeFrom(Settings settings);
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

  items::IItemsContainer* TargetItemsContainer() const { return _settings.TargetItemsContainer; }
  // While it is open: shows a tab beside the pages of the stash that leads to more of them, marked while the check says
  // so. Without a callback there is none.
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
  engine::Ref<engine::RectTransform> _overrideItemInformationPosition;  // of the panel for what is worn
  engine::Ref<engine::RectTransform> _overrideContainerItemInformationPosition;
  engine::Ref<AccountBalanceController> _accountBalanceController;
  engine::Ref<DropdownButtonsListController> _inventoryOperationButtons;

  Settings _settings;
  engine::Ref<PageItemsContainerController> _pageItemsContainerController;  // while it is open

  core::EventManager* _eventManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace ui
