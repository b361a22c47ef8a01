#pragma once

#include <vector>

#include "ui/items/screens/dragging/ItemReceiverButtons.h"

namespace items {
class IItemsContainer;
class ItemsOperationContext;
}  // namespace items

namespace ui {

class ItemActionListController;

// Exchanges the dragged or held item for an item that the character wears, or for an item of the other side. If there
// are several such items, each gets its own button, as long as the template has enough buttons.
class SwapButtonsPanelController final : public GenericController<BaseView>, public IHighlightingHandler {
 public:
  ENGINE_TYPE(SwapButtonsPanelController)

  // The other side of the exchange. All objects have to outlive the panel.
  struct Options {
    items::Equipment* OtherEquipment = nullptr;
    items::IItemsContainer* Container = nullptr;
    bool CanSwapFromEquipment = false;  // allows exchanging equipped items for items in the container
  };

  void InjectFrom(engine::Scope& scope) override;
  // `itemActionList` may be null.
  void InitializeFrom(items::Equipment& equipment, ItemSelectionController& selectionController,
                      ItemActionListController* actionListController, const Options& options);
  // Whether there is another side: a character, or a container that was searched. Otherwise, the panel does nothing.
  bool Initialized() const;
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;  // stays hidden without another side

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
