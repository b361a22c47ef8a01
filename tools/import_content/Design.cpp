/*
 * Turns design data with readable names into the bytes the program loads: names of things and
 * texts become ids first, then those of types.
 */
#include <string>

#include "Import.h"
#include "app/Types.h"
#include "core/data/DesignNames.h"
#include "engine/serial/TypeNames.h"
#include "engine/types/TypeInfo.h"
#include "engine/types/TypeRegistry.h"

namespace importer {

Bytes ImportDesign(std::string text, const core::DesignNames& names) {
  // The types are registered once, at the first call.
  static const engine::TypeRegistry& types = [] {
    app::RegisterTypes(engine::TypeRegistry::Shared());
    return std::ref(engine::TypeRegistry::Shared());
  }();
  text = engine::WithTypeIds(names.WithIds(std::move(text)), [](std::string_view name) {
    const engine::TypeInfo* type = types.FindById(engine::TypeRegistry::ComputeId(name));
    // Comparing the text keeps out a name that merely shares its computed id with a registered
    // type.
    return type && type->TypeIdText() == name;
  });
  return {text.begin(), text.end()};
}

}  // namespace importer
