/*
 * Declares the controller for placing quest items in an object, built on the shared item selection
 * of its base class.
 */
#pragma once

#include "battle/raid/hud/IHudDataProvider.h"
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

using battle::HudPlaceItemsInfo;

// The handler base is private, so outside code can't pass this object as an operation handler; it
// registers itself in InjectFrom.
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

  // Null before injection and after Shutdown, which uses it to tell whether there is a
  // registration to remove.
  core::OperationProcessor* _operationProcessor = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  // Kept from InitializeFrom, because both the selection and the request are built from it later.
  HudPlaceItemsInfo _info;
};

}  // namespace ui
