/*
 * Registers the two session events with the engine's type system and decides when another event
 * counts as a match for a ready event.
 */
#include "battle/session/SessionEvents.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void ReadyForBattleEventArgs::Describe(engine::TypeBuilder<ReadyForBattleEventArgs>& t) {
  t.TypeId("ReadyForBattleEventArgs").Base<GameEventArgs>().Implements<core::IEquitableGameEventArgs>();
  t.Field("PlayerId", &ReadyForBattleEventArgs::PlayerId);
  t.Field("ShelterMode", &ReadyForBattleEventArgs::ShelterMode);
}

bool ReadyForBattleEventArgs::IsMatched(const GameEventArgs& other) const {
  // Only the type counts: player 1 matches player 2, whatever their ShelterMode.
  return other.GetType().IsA<ReadyForBattleEventArgs>();
}

void CharacterSpawnedEventArgs::Describe(engine::TypeBuilder<CharacterSpawnedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

}  // namespace battle
