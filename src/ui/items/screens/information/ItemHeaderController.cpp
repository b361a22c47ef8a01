#include "ui/items/screens/information/ItemHeaderController.h"

#include <utility>

#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "items/components/BaseComponent.h"
#include "items/containers/IItemsContainer.h"
#include "items/events/ItemEvents.h"

namespace ui {

void ItemHeaderController::Describe(engine::TypeBuilder<ItemHeaderController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ItemHeaderController::_view);
  t.Field("_setNameFromItem", &ItemHeaderController::_setNameFromItem);
  t.Field("_setAvailableSpace", &ItemHeaderController::_setAvailableSpace);
  t.Field("_unknownName", &ItemHeaderController::_unknownName);
  t.Field("_name", &ItemHeaderController::_name);
  t.Field("_availableSpaceLabel", &ItemHeaderController::_availableSpaceLabel);
}

void ItemHeaderController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _eventManager = &scope.Get<core::EventManager>();
}

void ItemHeaderController::InitializeFrom(items::Item* item) {
  if (!item) return;
  Shutdown();
  _item = item->shared_from_this();
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& e) {
        if (e.ContainerItemId == _item->Id()) UpdateAvailableSpace();
      },
      this);
  if (_setNameFromItem) {
    const core::LocalizedReference& name = item->GetComponent<items::BaseComponent>()->LocalizedName();
    engine::LocalizedString& title = _name.Get()->GetString();
    title.Variables().Set(
        "var",
        std::make_shared<engine::LocalizedString>(
            name.IsEmpty() ? _unknownName : engine::LocalizedString(*name.TableReference, name.TableEntryReference)));
  }
  UpdateAvailableSpace();
}

void ItemHeaderController::Shutdown() {
  if (std::exchange(_item, nullptr)) _eventManager->UnsubscribeByKey(this);
}

void ItemHeaderController::UpdateAvailableSpace() const {
  engine::Label* label = _availableSpaceLabel.Get();
  if (!label) return;
  const items::IItemsContainer* container = _item->Container();
  label->SetEnabled(_setAvailableSpace && container && container->IsInspected());
  if (!label->IsEnabled()) return;
  int32_t used = 0;
  for (const items::Item& item : container->GetItems(false)) used += item.Size().Width * item.Size().Height;
  label->SetText(std::to_string(used) + "/" + std::to_string(container->CellsCount()));
}

}  // namespace ui
