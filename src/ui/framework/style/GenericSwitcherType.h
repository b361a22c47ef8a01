/*
 * Defines how GenericSwitcher and its entries are described, apart from the class itself, so that
 * only sources that describe a switcher need the type builder. As templates, these definitions
 * have to be visible there.
 */
#pragma once

#include "engine/types/TypeBuilder.h"
#include "ui/framework/style/GenericSwitcher.h"

namespace ui {

template <class T>
void GenericSwitcher<T>::Entry::Describe(engine::TypeBuilder<Entry>& t) {
  t.Field("_alias", &Entry::_alias);
  t.Field("Id", &Entry::Id);
  t.Field("Inverted", &Entry::Inverted);
  t.Field("View", &Entry::View);
}

template <class T>
void GenericSwitcher<T>::Describe(engine::TypeBuilder<GenericSwitcher>& t) {
  t.Field("_objects", &GenericSwitcher::_objects);
}

}  // namespace ui
