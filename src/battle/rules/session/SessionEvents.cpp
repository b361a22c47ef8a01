/*
 * Registers the spawn event with the type system as a GameEventArgs.
 */
#include "battle/rules/session/SessionEvents.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void CharacterSpawnedEventArgs::Describe(engine::TypeBuilder<CharacterSpawnedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

}  // namespace battle
