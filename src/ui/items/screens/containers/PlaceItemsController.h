#pragma once

#include "battle/rules/session/QuestMessages.h"
#include "core/wire/IOperationHandler.h"
#include "ui/items/screens/character/InteractiveObjectItemsController.h"

namespace core {
class OperationProcessor;
}
namespace items {
class IItemsManager;
}

namespace ui {

// A place in a raid where the player should leave items for a quest.
struct HudPlaceItemsInfo {
  int32_t DestinationId = 0;  // the id of the object in the scene
  core::UniqueId QuestId;
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;
  std::vector<items::ItemPtr> ItemsForSelector;
  std::vector<core::UniqueId> PreselectedItems;
  int32_t RequiredItemCount = 0;  // the number of units, not of stacks
};

class PlaceItemsController final : public InteractiveObjectItemsController,
                                   private core::GenericOperationHandler<battle::PlaceItemResponse> {
 public:
  ENGINE_TYPE(PlaceItemsController)

  void InjectFrom(engine::Scope& scope) override;
  void Shutdown();
  void InitializeFrom(HudPlaceItemsInfo info, std::function<void()> serverConfirmationCallback,
                      SetState setStateHandler, const engine::LocalizedString& localizedName);
  void ShowItemsSelection();

  void OnDestroy() override { Shutdown(); }

 private:
  void OnConfirmClick(const MultipleItemsSelectionController::ItemIds& selectedItems) override;
  void HandleOperation(const battle::PlaceItemResponse& operation, const core::ConnectionIdPtr& sender) override;

  engine::LocalizedString _placeItemStatusLabel;

  core::OperationProcessor* _operationProcessor = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  HudPlaceItemsInfo _info;
};

}  // namespace ui
