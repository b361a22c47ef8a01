#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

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

// A machine in a raid that makes something of what the player gives it.
struct ProcessInteractionInfo {
  items::ItemPtr ItemForInteract;                // the machine
  std::vector<items::ItemPtr> PreselectedItems;  // what is offered; all of it is selected at first
  std::shared_ptr<const meta::CraftProcessDescription> Recipe;
  core::LocalizedReference InteractionName;
  core::LocalizedReference CantStartMessage;
  std::optional<std::pair<std::string, std::string>> IconSettings;  // atlas and sprite
};

class CraftProcessInteractionController final : public InteractiveObjectItemsController {
 public:
  ENGINE_TYPE(CraftProcessInteractionController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(ProcessInteractionInfo info, std::function<void()> serverConfirmationCallback,
                      SetState setStateHandler, const engine::LocalizedString& localizedName);
  void ShowItemsSelection();

 private:
  void OnConfirmClick(const MultipleItemsSelectionController::ItemIds& selectedItems) override;
  void OnResult(const items::AbstractItemOperation* response);

  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  ProcessInteractionInfo _info;
};

}  // namespace ui
