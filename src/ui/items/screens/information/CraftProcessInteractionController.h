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

// A machine in a raid that processes items from the player.
struct ProcessInteractionInfo {
  items::ItemPtr ItemForInteract;                // the machine
  std::vector<items::ItemPtr> PreselectedItems;  // the items to choose from; all are selected at first
  std::shared_ptr<const meta::CraftProcessDescription> Recipe;
  core::LocalizedReference InteractionName;
  core::LocalizedReference CantStartMessage;
  std::optional<std::pair<std::string, std::string>> IconSettings;  // the names of the atlas and the sprite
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
