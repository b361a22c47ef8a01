#include "ui/screens/UiEvents.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void AllPopupMessageClosedEventArgs::Describe(engine::TypeBuilder<AllPopupMessageClosedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace ui
