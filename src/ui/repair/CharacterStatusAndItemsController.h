#pragma once

#include <span>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/base/OrderedMap.h"
#include "items/damage/BodyPartState.h"
#include "items/data/GameplayConstantsData.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/TabBarChecker.h"
#include "ui/screens/ShelterScreen.h"

namespace battle {
class IPhotoStudio;
}
namespace core {
class EventManager;
}
namespace engine {
class LayoutElement;
}
namespace items {
class IHealthDataProvider;
class IItemsOperationProcessor;
class Item;
class RepairScheduler;
}  // namespace items

namespace ui {

class AccountBalanceController;
class CharacterStatusController;
class CountdownWithProgressController;
class DoInstantlyView;
class DraggableItemController;
class ItemActionListController;
class ItemActionListManager;
class ItemSelectionController;
class ItemView;
class ItemsContainerView;
class UiManager;

// The player's body beside all repair kits that he has; those that can't help now are dim. A kit repairs the part on
// which it is put: at home at once, in a raid by an operation that takes its time. At home the body also mends by
// itself, or all of it at once for money.
class CharacterStatusAndItemsController final : public GenericController<BaseView>,
                                                public IShelterScreen,
                                                public INotificationChecker {
 public:
  ENGINE_TYPE(CharacterStatusAndItemsController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  // All of them have to stay until Shutdown. In a raid there is no account, and perhaps no inventory.
  void InitializeFrom(items::Equipment& equipment, items::IItemsContainer* inventory,
                      const items::ItemsOperationContext::IDataProvider& dataProvider,
                      const meta::AccountContext* accountContext);
  void Shutdown() override;

  bool IsShelterMode() const { return _accountContext != nullptr; }
  bool HasNotification() const override;  // at home, while he isn't well

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void OnAfterOpen() override;
  void OnBeforeClose() override;
  void Clear();

  const items::IHealthDataProvider* Health() const;
  const items::RepairScheduler* RepairScheduler() const;
  items::Item* FindItem(const core::UniqueId& itemId) const;

  void InitializeItems();
  void UpdateKit(const core::UniqueId& itemId);
  void UpdateDimOverlay(ItemView& itemView) const;
  bool IsUnusable(const core::UniqueId& kitId) const;
  // What some part of the body needs now, which tells the kits that help.
  void UpdateRepairMask();
  void CheckBodyPartStates();

  void UseKit(const core::UniqueId& itemId, int32_t bodyPartId);
  engine::Task<> RepairBodyPart(core::UniqueId itemId, int32_t bodyPartId);
  void OnInstantRepairClicked();
  engine::Task<> RepairFullBody();
  void UpdateAutoRepairTimer();
  void UpdateInstantRepair();

  float _shelterUpdateInterval = 5;  // seconds
  float _sessionUpdateInterval = 0.25f;
  int32_t _containerWeight = 4;  // columns of the grid
  engine::Ref<CharacterStatusController> _characterStatusController;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ItemsContainerView> _itemsContainerView;
  engine::Ref<engine::LayoutElement> _itemsContainerLayoutElement;
  engine::Ref<BaseView> _noItemsLabel;
  engine::Ref<BaseView> _autoRepairTimerRoot;
  engine::Ref<CountdownWithProgressController> _autoRepairTimer;
  engine::Ref<BaseView> _instantRepairRoot;
  engine::Ref<DoInstantlyView> _doInstantlyView;
  engine::Ref<AccountBalanceController> _accountBalanceController;
  float _timeFakeAnimation = 2;                             // seconds
  battle::MessageBoxConfiguration _repairAllDamageMessage;  // with {money-count}
  battle::MessageBoxConfiguration _conditionIsPerfectMessage;

  items::Equipment* _equipment = nullptr;
  items::IItemsContainer* _inventory = nullptr;
  const items::ItemsOperationContext::IDataProvider* _dataProvider = nullptr;
  const meta::AccountContext* _accountContext = nullptr;

  std::vector<core::UniqueId> _itemsCache;   // the kits, as they are shown
  size_t _unusableRepairKitsStartIndex = 0;  // from there on they lie where repairs don't reach
  engine::OrderedMap<int32_t, items::BodyPartState> _cachedBodyPartStates;
  items::BodyPartStatus _cachedBodyPartStatus = items::BodyPartStatus::Normal;
  core::UniqueId _currentItemId;  // the kit in use; empty without one
  float _sinceUpdate = 0;

  core::EventManager* _eventManager = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  ItemActionListManager* _itemActionListManager = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
  UiManager* _uiManager = nullptr;
  const items::RepairSettingsData* _repairSettings = nullptr;
};

}  // namespace ui
