#pragma once

#include <array>

#include "ui/items/screens/character/SwapButtonsPanelController.h"
#include "ui/items/screens/dragging/ItemReceiverButtons.h"
#include "ui/items/screens/dragging/SellItemController.h"

namespace core {
class EventManager;
}

namespace ui {

// The buttons at the side of a character's screen, for the dragged or held item: swap, throw away, take, put away,
// sell. Buttons that have no use on a screen stay hidden.
class ItemControlPanelController final : public GenericController<BaseView>, public IHighlightingHandler {
 public:
  ENGINE_TYPE(ItemControlPanelController)

  // The other side beside the player's equipment: nothing, a container, or a character that the player loots.
  struct Options {
    items::Item* Container = nullptr;
    items::Equipment* VictimEquipment = nullptr;
    bool CanSwapFromEquipment = false;  // allows exchanging equipped items for items in the container
  };

  void InjectFrom(engine::Scope& scope) override;
  // All arguments have to stay valid until the next call, or the end of the panel. `itemActionList` may be null.
  void InitializeFrom(items::Equipment& equipment, ItemSelectionController& itemSelectionController,
                      ItemActionListController* actionListController, const Options& options);
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  void UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item& item) override {
    UpdateOutlineHighlighters(item);
  }
  void DisableOverlayHighlighters() override { DisableOutlineHighlighters(); }
  // If the item is being processed, the buttons light up when that is done.
  void UpdateOutlineHighlighters(items::Item& item) override;
  void DisableOutlineHighlighters() override;

  void OnDestroy() override { Unsubscribe(); }

 private:
  template <class T>  // a class that all buttons have as a base
  std::array<T*, 6> Buttons() const;
  void Unsubscribe();

  engine::Ref<SwapButtonsPanelController> _swapOtherItemsController;
  engine::Ref<RemoveItemController> _removeItemController;
  engine::Ref<SellItemController> _sellItemController;
  engine::Ref<TakeButtonController> _takeButtonController;
  engine::Ref<TakeButtonController> _putToEquipment;  // puts items into the victim's equipment
  engine::Ref<PutToContainerButtonController> _putToContainer;

  core::EventManager* _eventManager = nullptr;
  bool _isSubscribed = false;  // pools keep this object longer than its subscriptions
  items::ItemPtr _pendingItem;
  int32_t _pendingItemOperationId = -1;
};

}  // namespace ui
