/*
 * Formats cells and sizes for the log and registers their fields with the type system, where the
 * fields of Cell have number keys and those of ItemSize only names.
 */
#include "items/model/Cell.h"

#include "engine/base/TextFormat.h"
#include "engine/types/TypeBuilder.h"

namespace items {

std::string Cell::ToLogText() const {
  return engine::Format("({0}, {1})", I, J);
}

std::string ItemSize::ToLogText() const {
  return engine::Format("Width={0};Height={1}", Width, Height);
}

void Cell::Describe(engine::TypeBuilder<Cell>& t) {
  t.Field("I", &Cell::I).Key(0);
  t.Field("J", &Cell::J).Key(1);
}

void ItemSize::Describe(engine::TypeBuilder<ItemSize>& t) {
  t.Field("Width", &ItemSize::Width);
  t.Field("Height", &ItemSize::Height);
}

}  // namespace items
