#pragma once

#include <optional>
#include <vector>

#include "items/model/Item.h"
#include "items/model/ItemStatusId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/items/screens/ItemsContainerController.h"

namespace engine {
class RectTransform;
}

namespace ui {

class ItemSelectionController;

// The panel that shows an item in detail next to its cell, with buttons for what can be done with it. An item that is
// opened inside of a shown container is a step, from which the player can go back. It changes nothing itself: its
// handler decides on all that.
class ItemInformationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ItemInformationController)

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;

    virtual bool ShowDescriptionFirst(const items::Item& item) const = 0;
    virtual bool IsNeedShowContainerView(const ItemInformationController& panel, const items::Item& item) const = 0;

    virtual void SetItem(ItemInformationController& panel, items::Item& item) = 0;  // it is going to be shown
    virtual void Close(ItemInformationController& panel) = 0;
    virtual void Back(ItemInformationController& panel) = 0;

    // The player's wishes.
    virtual void SplitItem(ItemInformationController& panel, items::Item& item) = 0;
    virtual void UnloadCartridges(ItemInformationController& panel, items::Item& item) = 0;
    virtual void RotateItem(ItemInformationController& panel, items::Item& item) = 0;
    virtual void InspectItem(ItemInformationController& panel, items::Item& item) = 0;
  };

  void InjectFrom(engine::Scope& scope) override;
  // Both have to outlive it. The drop handler is that of the content's grid.
  void InitializeFrom(IEventsHandler& eventsHandler, ItemSelectionController& itemSelectionController,
                      ItemsContainerController::AdditionalOnDropItemHandler additionalOnDropItemHandler,
                      bool isBattleSession);
  void Shutdown();

  // With `infoOnly` the player can do nothing with the item.
  void ShowInfo(items::Item& item, std::optional<items::ItemStatusId> additionalStatuses, bool infoOnly,
                bool doNotUpdateItemPrice, const engine::RectTransform& target);
  items::Item* CurrentItem() const;  // null while nothing is shown
  // One step back, out of a description, too.
  void OnBackClick();

  // The side of the cell on which it appears when there is room.
  void SetPreferableAlignmentRight(bool right);
  void SetRemoveButtonInteractable(bool interactable) const;
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
};

}  // namespace ui
