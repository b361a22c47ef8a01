/*
 * Derives the raid's remaining time afresh from the start tick and the duration instead of
 * counting down, so a skipped update leaves no lasting error. The system repeats this after
 * prediction, on the timer singleton that the timer message's values fill on a client.
 */
#include "battle/rules/modes/BattleSessionTimer.h"

#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

void BattleSessionTimer::UpdateTimeLeft(const net::GameTime& time) {
  const float timeLeft = Duration - time.DurationSinceTick(StartTick);
  // With a Duration of 600, 45.5 seconds after StartTick give 554.5, while 630 seconds give -30
  // and so 0.
  TimeLeft = timeLeft > 0 ? timeLeft : 0;  // 0 also when the result is NaN
}

void BattleSessionTimerUpdateSystem::Describe(engine::TypeBuilder<BattleSessionTimerUpdateSystem>& t) {
  t.Base<engine::System>();
}
void BattleSessionTimerUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").Requires<net::GlobalGameTime, BattleSessionTimer>();
}

void BattleSessionTimerUpdateSystem::OnUpdate() {
  GetWorld().Single<BattleSessionTimer>()->UpdateTimeLeft(GetWorld().Single<net::GlobalGameTime>()->Time);
}

void SetRaidTimerMessage::Describe(engine::TypeBuilder<SetRaidTimerMessage>& t) {
  t.TypeId("SetRaidTimerMessage").Base<core::AbstractOperation>();
  t.Field("StartTick", &SetRaidTimerMessage::StartTick).Key(0);
  t.Field("Duration", &SetRaidTimerMessage::Duration).Key(1);
}

}  // namespace battle
