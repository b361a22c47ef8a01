#pragma once

#include "items/equipment/Equipment.h"
#include "items/model/Item.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/HighlightingView.h"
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

// The common part of the buttons beside the grids, which do something with an item. They light up while an item is
// dragged or held that they would take. Describe derived ones with this as their base.
class ItemReceiverButton : public GenericController<ItemReceiverView>,
                           public ItemReceiverView::IAddItemButtonListener,
                           public IHighlightingHandler {
 public:
  ENGINE_TYPE(ItemReceiverButton)

  // The selection has to outlive it.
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

// Puts items into a container, or into one that lies in it.
class PutToContainerButtonController final : public ItemReceiverButton {
 public:
  ENGINE_TYPE(PutToContainerButtonController)

  void InjectFrom(engine::Scope& scope) override;
  // Null for no container: then it stays hidden.
  void InitializeFrom(items::Item* container, ItemSelectionController& selection);
  using AbstractController::SetVisible;
  // Forgets the container when it is hidden.
  void SetVisible(bool value) override;

  void ProcessReceivedItem(items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item& item) override;

 private:
  bool CanTake(items::Item& item, items::Item& target) const;
  // Null when nothing takes the item, or it is in the container already.
  items::Item* FindTarget(items::Item& item) const;

  items::ItemPtr _container;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
};

// Has a character wear items, or carry them.
class TakeButtonController final : public ItemReceiverButton {
 public:
  ENGINE_TYPE(TakeButtonController)

  void InjectFrom(engine::Scope& scope) override;
  // The equipment has to outlive it. Null: it stays hidden.
  void InitializeFrom(items::Equipment* equipment, ItemSelectionController& selection);
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  void ProcessReceivedItem(items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item& item) override;
  void DisableOutlineHighlighters() override;

 private:
  // Not what the character has already, nor what has to be bought first.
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
  // In the shelter only where the template says so.
  void SetVisible(bool value) override;

  void ProcessReceivedItem(items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item& item) override;

 private:
  bool _showInShelter = false;
  bool _canShow = false;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  ItemActionListManager* _itemActionListManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

// Does what its owner says.
class SwapItemsController final : public ItemReceiverButton {
 public:
  ENGINE_TYPE(SwapItemsController)
  using DropItemCallback = std::function<void(items::Item& item)>;

  void InitializeFrom(ItemSelectionController& selection, DropItemCallback dropItemCallback);
  // Also without an item.
  void Highlight() const { SetHighlighting(HighlightingView::Highlighting::Available); }

  void ProcessReceivedItem(items::Item& item) override;
  void UpdateOutlineHighlighters(items::Item&) override { Highlight(); }

 private:
  DropItemCallback _dropItemCallback;
};

}  // namespace ui
