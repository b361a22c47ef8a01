#pragma once

#include <array>

#include "ui/items/screens/character/SwapButtonsPanelController.h"
#include "ui/items/screens/dragging/ItemReceiverButtons.h"
#include "ui/items/screens/dragging/SellItemController.h"

namespace core {
class EventManager;
}

namespace ui {

// The buttons at the side of a character's screen, for the item that is dragged or held: swap, throw away, take, put
// away, sell. Those that have no meaning on a screen stay hidden.
class ItemControlPanelController final : public GenericController<BaseView>, public IHighlightingHandler {
 public:
  ENGINE_TYPE(ItemControlPanelController)

  // What lies beside the player's equipment: nothing, a container, or somebody who is looted. At most one of the two.
  struct Options {
    items::Item* Container = nullptr;
    items::Equipment* VictimEquipment = nullptr;
    bool CanSwapFromEquipment = false;  // what is worn for what is in the container
  };

  void InjectFrom(engine::Scope& scope) override;
  // All of it has to outlive the panel, or the next call. The list of actions may be null.
  void InitializeFrom(items::Equipment& equipment, ItemSelectionController& itemSelectionController,
                      ItemActionListController* actionListController, const Options& options);
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  void UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item& item) override {
    UpdateOutlineHighlighters(item);
  }
  void DisableOverlayHighlighters() override { DisableOutlineHighlighters(); }
  // An item that is being worked on lights them up when that is done.
  void UpdateOutlineHighlighters(items::Item& item) override;
  void DisableOutlineHighlighters() override;

  void OnDestroy() override { Unsubscribe(); }

 private:
  template <class T>  // what they all are
  std::array<T*, 6> Buttons() const;
  void Unsubscribe();

  engine::Ref<SwapButtonsPanelController> _swapOtherItemsController;
  engine::Ref<RemoveItemController> _removeItemController;
  engine::Ref<SellItemController> _sellItemController;
  engine::Ref<TakeButtonController> _takeButtonController;
  engine::Ref<TakeButtonController> _putToEquipment;  // the victim's
  engine::Ref<PutToContainerButtonController> _putToContainer;

  core::EventManager* _eventManager = nullptr;
  bool _isSubscribed = false;  // pools keep this longer than the events last
  items::ItemPtr _pendingItem;
  int32_t _pendingItemOperationId = -1;
};

}  // namespace ui
