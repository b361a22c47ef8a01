/*
 * Fills a header line with an item's name and its count of occupied cells, and keeps the count
 * current. InitializeFrom holds the item, subscribes to two events with `this` as the key and sets
 * the name once; both event handlers lead to UpdateAvailableSpace. Shutdown drops the item and the
 * subscriptions together, so the handlers can use `_item` without a check. InjectFrom has to run
 * first, as it supplies the event manager.
 */
#include "ui/items/screens/information/ItemHeaderController.h"

#include <utility>

#include "core/events/EventManager.h"
#include "engine/base/TextFormat.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "items/components/EconomicComponents.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "ui/framework/LocalizationHelper.h"

namespace ui {

// Bodies have slots instead of cells.
static bool IsBody(const items::Item& item) {
  return item.HasComponent<items::EquipmentContainerProvider>();
}

void ItemHeaderController::Describe(engine::TypeBuilder<ItemHeaderController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ItemHeaderController::_view);
  t.Field("_setNameFromItem", &ItemHeaderController::_setNameFromItem);
  t.Field("_setAvailableSpace", &ItemHeaderController::_setAvailableSpace);
  t.Field("_unknownName", &ItemHeaderController::_unknownName);
  t.Field("_unknownBodyName", &ItemHeaderController::_unknownBodyName);
  t.Field("_name", &ItemHeaderController::_name);
  t.Field("_availableSpaceLabel", &ItemHeaderController::_availableSpaceLabel);
}

void ItemHeaderController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager);
}

void ItemHeaderController::InitializeFrom(items::Item* item) {
  // Null returns before Shutdown, so an earlier item stays shown and followed.
  if (!item) return;
  // Ends the subscriptions for the earlier item, which would otherwise add up under the same key.
  Shutdown();
  _item = item->shared_from_this();
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& e) {
        if (e.ContainerItemId == _item->Id()) UpdateAvailableSpace();
      },
      this);
  _eventManager->Subscribe<items::ItemChangedEventArgs>(
      [this](const auto& e) {
        // A changed item counts only if it lies directly in the container, not deeper in a nested
        // one.
        if (_item->IsContainer() && _item->Container()->FindItem(e.ItemId, /*recursively=*/false))
          UpdateAvailableSpace();
      },
      this);
  if (_setNameFromItem) {
    std::shared_ptr<engine::LocalizedVariable> name = LocalizedReferenceUtils::GetName(*item);
    // Only a LocalizedString can be tested for emptiness; other kinds of name are kept as they
    // are.
    const auto* text = dynamic_cast<const engine::LocalizedString*>(name.get());
    if (!name || (text && text->IsEmpty()))
      name = std::make_shared<engine::LocalizedString>(IsBody(*_item) ? _unknownBodyName : _unknownName);
    _name->GetString().Variables().Set("var", std::move(name));
  }
  UpdateAvailableSpace();
}

void ItemHeaderController::Shutdown() {
  // A second call finds no item and does nothing, so OnDestroy may follow an explicit Shutdown.
  if (std::exchange(_item, nullptr)) _eventManager->UnsubscribeByKey(this);
}

void ItemHeaderController::UpdateAvailableSpace() const {
  engine::Label* label = _availableSpaceLabel.Get();
  if (!label) return;
  const items::IItemsContainer* container = _item->Container();
  label->SetEnabled(_setAvailableSpace && !IsBody(*_item) && container && container->IsInspected());
  if (!label->IsEnabled()) return;
  int32_t used = 0;
  for (const items::Item& item : container->GetItems(false)) {
    const auto* commodity = item.GetComponent<items::CommodityComponent>();
    const bool isSoldOut = commodity && !commodity->IsAvailable();  // stays in the merchant's stall, unseen
    // Counts cells, not items: a 2x3 item and a 1x1 item in a container of 20 cells give "7/20".
    if (!isSoldOut) used += item.Size().Width * item.Size().Height;
  }
  label->SetText(
      engine::Format(R"(<sprite="TextIcons" name="Cells_0" tint=1> {0}/{1})", used, container->CellsCount()));
}

}  // namespace ui
