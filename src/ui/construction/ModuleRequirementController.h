#pragma once

#include <cstdint>
#include <functional>
#include <span>

#include "engine/locale/LocalizedString.h"
#include "items/model/Item.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/lists/GenericListController.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class LocalizedText;
}

namespace ui {

class ButtonController;
class IItemSelectionController;
class ToggleView;

// One row of a list of requirements: a text, such as a level, or items, which the player can send with the row's
// button. The screen that uses the row decides what can be sent.
class ModuleRequirementController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ModuleRequirementController)

  struct ItemRequirement {
    items::ItemPtr Item;                 // an example of the required item
    bool ShowOnlyRequiredCount = false;  // there is nothing to send
    bool CanSendResource = false;        // the player has some of the items
    int32_t CountRequired = 0;
    int32_t CountSent = 0;
  };

  void InjectFrom(engine::Scope& scope) override;
  // The controller is told about taps on the row's items.
  void InitializeFrom(IItemSelectionController* itemSelectionController) {
    _itemSelectionController = itemSelectionController;
  }

  void SetTextRequirement(bool isComplete, const engine::LocalizedString& text) const;
  void SetStatus(bool isComplete) const;
  void AddItemRequirements(std::span<const ItemRequirement> requirements);
  void SetSendButtonVisible(bool visible) const;
  void SetSendButtonCallback(std::function<void()> callback);
  void SetSendButtonInteractable(bool canSendAnything) const;
  // Hides all parts of the row, except for the send button.
  void Clear() const;

 private:
  void ShowItem(const ItemRequirement& requirement, int32_t index);

  engine::Ref<ToggleView> _toggleView;
  engine::Ref<BaseView> _textBlock;
  engine::Ref<engine::LocalizedText> _textRequirementLocalizeStringEvent;
  engine::Ref<ButtonController> _sendButton;
  engine::Ref<BaseView> _sendButtonBlock;
  engine::Ref<BaseView> _itemsBlock;
  GenericListController _itemsList;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  IItemSelectionController* _itemSelectionController = nullptr;
};

}  // namespace ui
