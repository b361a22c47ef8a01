/*
 * Registers a component without fields, which serves only as a marker.
 */
#include "ui/shelter/BackButton.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void BackButton::Describe(engine::TypeBuilder<BackButton>& t) {
  t.Base<Component>();
}

}  // namespace ui
