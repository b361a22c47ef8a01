/*
 * Registers the layout types with the engine's type system under fixed text names and supplies the
 * lookup of one element by its id. The descriptions nest: a layout holds its list of elements, and
 * each element holds a position type whose values have names of their own.
 */
#include "core/prefs/LayoutSettings.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace core {

// Parsed during static initialization and dereferenced at once, so the text has to stay a
// well-formed id.
const UniqueId LayoutPresetRepository::DefaultPresetId = *UniqueId::Parse("0b0b7641-fb46-4f41-a0cd-3e47d884f836");

void Describe(engine::TypeBuilder<LayoutSettings::ElementSettings::PositionTypes>& t) {
  using Types = LayoutSettings::ElementSettings::PositionTypes;
  t.Value("Local", Types::Local)
      .Value("World", Types::World)
      .Value("Anchored", Types::Anchored)
      .Value("LocalToLayoutController", Types::LocalToLayoutController);
}

void LayoutSettings::ElementSettings::Describe(engine::TypeBuilder<ElementSettings>& t) {
  t.Field("Id", &ElementSettings::Id);
  t.Field("PositionType", &ElementSettings::PositionType);
  t.Field("PositionX", &ElementSettings::PositionX);
  t.Field("PositionY", &ElementSettings::PositionY);
  t.Field("PositionZ", &ElementSettings::PositionZ);
  t.Field("Scale", &ElementSettings::Scale);
  t.Field("Opacity", &ElementSettings::Opacity);
}

void LayoutSettings::Describe(engine::TypeBuilder<LayoutSettings>& t) {
  t.Field("Id", &LayoutSettings::Id);
  t.Field("Name", &LayoutSettings::Name);
  t.Field("Elements", &LayoutSettings::Elements);
}

// Linear search: with duplicate ids the first element wins. The pointer leads into Elements, so
// adding or removing elements can invalidate it.
const LayoutSettings::ElementSettings* LayoutSettings::FindElement(int32_t id) const {
  const auto found = std::ranges::find(Elements, id, &ElementSettings::Id);
  return found == Elements.end() ? nullptr : &*found;
}

}  // namespace core
