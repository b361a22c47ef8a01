#pragma once

#include <vector>

#include "ui/items/screens/dragging/ItemReceiverButtons.h"

namespace items {
class IItemsContainer;
class ItemsOperationContext;
}  // namespace items

namespace ui {

class ItemActionListController;

// Exchanges the item that is dragged or held for one that the character wears, or for one on the other side. Where
// there are several, each gets a button of its own, as far as the template has some.
class SwapButtonsPanelController final : public GenericController<BaseView>, public IHighlightingHandler {
 public:
  ENGINE_TYPE(SwapButtonsPanelController)

  // What can be on the other side. All of it has to outlive the panel.
  struct Options {
    items::Equipment* OtherEquipment = nullptr;
    items::IItemsContainer* Container = nullptr;
    bool CanSwapFromEquipment = false;  // what the character wears for what is in the container
  };

  void InjectFrom(engine::Scope& scope) override;
  // The list of actions may be null.
  void InitializeFrom(items::Equipment& equipment, ItemSelectionController& selectionController,
                      ItemActionListController* actionListController, const Options& options);
  // With somebody on the other side, or a container that was searched. Until then it does nothing.
  bool Initialized() const;

  void UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item& item) override {
    UpdateOutlineHighlighters(item);
  }
  void DisableOverlayHighlighters() override { DisableOutlineHighlighters(); }
  void UpdateOutlineHighlighters(items::Item& item) override;
  void DisableOutlineHighlighters() override;

 private:
  std::vector<items::Item*> FindCandidates(items::Item& item) const;
  void Offer(SwapItemsController& button, const items::Item& candidate);
  void Swap(const core::UniqueId& candidateId, items::Item& droppedItem);

  std::vector<engine::Ref<SwapItemsController>> _slotSpecificButtons;
  engine::Ref<SwapItemsController> _defaultSwapButton;

  items::Equipment* _equipment = nullptr;
  Options _options;
  ItemSelectionController* _selection = nullptr;
  engine::Ref<ItemActionListController> _itemActionListController;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  items::ItemsOperationContext* _itemsOperationContext = nullptr;
};

}  // namespace ui
