/*
 * Declares the controller that starts a craft process with items chosen by the player, built on
 * the general item selection for interactive objects.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "battle/raid/hud/IHudDataProvider.h"
#include "core/values/LocalizedReference.h"
#include "ui/items/screens/character/InteractiveObjectItemsController.h"

namespace items {
class AbstractItemOperation;
class IItemsOperationProcessor;
}  // namespace items
namespace meta {
class CraftProcessDescription;
}

namespace ui {

using battle::ProcessInteractionInfo;

class CraftProcessInteractionController final : public InteractiveObjectItemsController {
 public:
  ENGINE_TYPE(CraftProcessInteractionController)

  void InjectFrom(engine::Scope& scope) override;
  // Must be called before ShowItemsSelection, which reads the stored info.
  void InitializeFrom(ProcessInteractionInfo info, std::function<void()> serverConfirmationCallback,
                      SetState setStateHandler, const engine::LocalizedString& localizedName);
  void ShowItemsSelection();

 private:
  void OnConfirmClick(const MultipleItemsSelectionController::ItemIds& selectedItems) override;
  // Takes null when the start was cancelled or failed. The response is only read during the call.
  void OnResult(const items::AbstractItemOperation* response);

  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  // Kept by value, since the recipe and the object's id are needed again when the player confirms.
  ProcessInteractionInfo _info;
};

}  // namespace ui
