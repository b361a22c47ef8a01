#pragma once

#include <span>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/base/OrderedMap.h"
#include "items/data/GameplayConstantsData.h"
#include "items/model/BodyPartState.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/tabs/TabBarChecker.h"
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

// The player's body beside all repair kits that the player has; kits that can't help now are dimmed. The player puts a
// kit on a body part to repair it: in the shelter at once, in a raid by an operation that takes time. In the shelter,
// the body also recovers by itself, or at once for money.
class CharacterStatusAndItemsController final : public GenericController<BaseView>,
                                                public IShelterScreen,
                                                public INotificationChecker {
 public:
  ENGINE_TYPE(CharacterStatusAndItemsController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  // All arguments have to stay valid until Shutdown. In raids, the account is null, and the inventory may be.
  void InitializeFrom(items::Equipment& equipment, items::IItemsContainer* inventory,
                      const items::ItemsOperationContext::IDataProvider& dataProvider,
                      const meta::AccountContext* accountContext);
  void Shutdown() override;

  bool IsShelterMode() const { return _accountContext != nullptr; }
  bool HasNotification() const override;  // in the shelter, while the character is hurt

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
  // Updates the damage that the body has now, which decides which kits help.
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
  int32_t _containerWeight = 4;  // the columns of the grid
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
  battle::MessageBoxConfiguration _repairAllDamageMessage;  // contains {money-count}
  battle::MessageBoxConfiguration _conditionIsPerfectMessage;

  items::Equipment* _equipment = nullptr;
  items::IItemsContainer* _inventory = nullptr;
  const items::ItemsOperationContext::IDataProvider* _dataProvider = nullptr;
  const meta::AccountContext* _accountContext = nullptr;

  std::vector<core::UniqueId> _itemsCache;   // the kits, in the order of the grid
  size_t _unusableRepairKitsStartIndex = 0;  // from this index on, repairs can't use the kits because of their place
  engine::OrderedMap<int32_t, items::BodyPartState> _cachedBodyPartStates;
  items::BodyPartStatus _cachedBodyPartStatus = items::BodyPartStatus::Normal;
  core::UniqueId _currentItemId;  // the repair kit in use; empty for none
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
