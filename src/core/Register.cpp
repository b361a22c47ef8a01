#include "core/Register.h"

#include "core/values/LocalizedReference.h"
#include "core/values/NamedIds.h"
#include "engine/types/TypeRegistry.h"

namespace core {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("core");
  r.Add<NamedIds, LocalizedReferenceCompressedData>();
}

}  // namespace core
