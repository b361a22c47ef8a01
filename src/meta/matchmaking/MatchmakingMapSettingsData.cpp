/*
 * Registers the fields of the matchmaking settings of a map, and of the nested wait durations,
 * with the type builder under their member names. A new member stays unknown to the builder until
 * it gets its own line here.
 */
#include "meta/matchmaking/MatchmakingMapSettingsData.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void MatchmakingMapSettingsData::NonBotPlayersCount::Describe(engine::TypeBuilder<NonBotPlayersCount>&) {}

void MatchmakingMapSettingsData::WaitDuration::Describe(engine::TypeBuilder<WaitDuration>& t) {
  t.Field("MinWaitInQueueDuration", &WaitDuration::MinWaitInQueueDuration);
  t.Field("MaxWaitInQueueDuration", &WaitDuration::MaxWaitInQueueDuration);
  t.Field("UnlockRequirement", &WaitDuration::UnlockRequirement);
}

void MatchmakingMapSettingsData::Describe(engine::TypeBuilder<MatchmakingMapSettingsData>& t) {
  t.Field("MapName", &MatchmakingMapSettingsData::MapName);
  t.Field("NonBotPlayersCounts", &MatchmakingMapSettingsData::NonBotPlayersCounts);
  t.Field("WaitDurations", &MatchmakingMapSettingsData::WaitDurations);
}

}  // namespace meta
