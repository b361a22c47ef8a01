#include "battle/Register.h"

#include "battle/scene/DisableAfter.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("battle");
  r.Add<DisableAfter>();
}

}  // namespace battle
