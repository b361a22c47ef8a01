#pragma once

#include "items/equipment/Equipment.h"
#include "items/model/Item.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/HighlightingView.h"
#include "ui/items/screens/dragging/ItemReceiverView.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"

namespace battle {
class IUiManager;
}
namespace items {
class IItemsOperationProcessor;
}

namespace ui {

class IItemsInteractionManager;
class ItemActionListManager;
class QuestGuidelineManager;

// The base of the buttons beside the grids, which do something with an item. While the player drags or holds an item
// that the button accepts, it lights up. Derived classes have to describe this class as their base.
class ItemReceiverButton : public GenericController<ItemReceiverView>,
                           public ItemReceiverView::IAddItemButtonListener,
                           public IHighlightingHandler {
 public:
  ENGINE_TYPE(ItemReceiverButton)

  // The selection controller has to outlive the button.
  void InitializeFrom(ItemSelectionController& selection);

  void UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item& item) final {
    UpdateOutlineHighlighters(item);
  }
  void DisableOverlayHighlighters() final { DisableOutlineHighlighters(); }
  void DisableOutlineHighlighters() override { SetHighlighting(HighlightingView::Highlighting::Normal); }

 protected:
  void SetHighlighting(HighlightingView::Highlighting highlighting) const;

  ItemSelectionController* _selection = nullptr;

 private:
  engine::Ref<HighlightingView> _highlighting;
};

// Puts items into a container, or into a container inside.
class PutToContainerButtonController final : public ItemReceiverButton {
 public:
  ENGINE_TYPE(PutToContainerButtonController)

  void InjectFrom(engine::Scope& scope) override;
  // With a null container, the button stays hidden.
  void InitializeFrom(items::Item* container, ItemSelectionController& selection);
  using AbstractController::SetVisible;
  // Hiding the button also clears its container.
  void SetVisible(bool value) override;

  void ProcessReceivedItem(items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item& item) override;

 private:
  bool CanTake(items::Item& item, items::Item& target, items::ErrorInfo& refusal) const;
  // The container that takes the item. Null if there is none, or if the item is already in the container: then there is
  // no refusal, either.
  items::Item* FindTarget(items::Item& item, items::ErrorInfo& refusal) const;

  items::ItemPtr _container;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  battle::IUiManager* _uiManager = nullptr;
};

// Lets a character wear or carry items.
class TakeButtonController final : public ItemReceiverButton {
 public:
  ENGINE_TYPE(TakeButtonController)

  void InjectFrom(engine::Scope& scope) override;
  // The equipment has to outlive the button. With null, the button stays hidden.
  void InitializeFrom(items::Equipment* equipment, ItemSelectionController& selection);
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  void ProcessReceivedItem(items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item& item) override;
  void DisableOutlineHighlighters() override;

 private:
  // False for items that the character already has, and for items that the player has to buy first.
  bool IsForTaking(items::Item& item) const;

  items::Equipment* _equipment = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  battle::IUiManager* _uiManager = nullptr;
};

// Throws items away.
class RemoveItemController final : public ItemReceiverButton {
 public:
  ENGINE_TYPE(RemoveItemController)

  void InjectFrom(engine::Scope& scope) override;
  using AbstractController::SetVisible;
  // In the shelter, the button is only shown if the template allows it.
  void SetVisible(bool value) override;

  void ProcessReceivedItem(items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item& item) override;

 private:
  bool _showInShelter = false;
  bool _canShow = false;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  ItemActionListManager* _itemActionListManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  battle::IUiManager* _uiManager = nullptr;
};

// Calls a function of its owner with the item.
class SwapItemsController final : public ItemReceiverButton {
 public:
  ENGINE_TYPE(SwapItemsController)
  using DropItemCallback = std::function<void(items::Item& item)>;

  void InitializeFrom(ItemSelectionController& selection, DropItemCallback dropItemCallback);
  // Lights the button up, also without an item.
  void Highlight() const { SetHighlighting(HighlightingView::Highlighting::Available); }

  void ProcessReceivedItem(items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item&) override { Highlight(); }

 private:
  DropItemCallback _dropItemCallback;
};

}  // namespace ui
