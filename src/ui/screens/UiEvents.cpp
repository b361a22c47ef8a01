#include "ui/screens/UiEvents.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void AllPopupMessageClosedEventArgs::Describe(engine::TypeBuilder<AllPopupMessageClosedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemSelectedEventArgs::Describe(engine::TypeBuilder<ItemSelectedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemDragStartedEventArgs::Describe(engine::TypeBuilder<ItemDragStartedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ItemDragFinishedEventArgs::Describe(engine::TypeBuilder<ItemDragFinishedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace ui
