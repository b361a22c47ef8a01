/*
 * Registers the sequence player as a type of the tween module.
 */
#include "engine/tween/Register.h"

#include "engine/tween/SequencePlayer.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

void RegisterTweenTypes(TypeRegistry& r) {
  r.Module("tween");
  r.Add<SequencePlayer>();
}

}  // namespace engine
