/*
 * Gives the engine's type system a description of the six matchmaking events. Each Describe names
 * core::GameEventArgs as the base and adds no field, so the map name of a click and the error flag
 * of a failed search can be read in C++ but don't appear in the type description.
 */
#include "battle/client/home/MatchmakingEvents.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void ToBattleButtonClickedEventArgs::Describe(engine::TypeBuilder<ToBattleButtonClickedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}
void CancelToBattleButtonClickedEventArgs::Describe(engine::TypeBuilder<CancelToBattleButtonClickedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}
void MatchmakingSuccessfulEventArgs::Describe(engine::TypeBuilder<MatchmakingSuccessfulEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}
void MatchmakingFailedEventArgs::Describe(engine::TypeBuilder<MatchmakingFailedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}
void MatchmakingCanceledEventArgs::Describe(engine::TypeBuilder<MatchmakingCanceledEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}
void MatchmakingCancellationFailedEventArgs::Describe(engine::TypeBuilder<MatchmakingCancellationFailedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace battle
