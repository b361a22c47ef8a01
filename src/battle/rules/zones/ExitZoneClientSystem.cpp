/*
 * Applies the server's exit messages to the client's exit entities, and derives the on-screen exit
 * timer from the result. OnUpdate runs in a fixed order: messages set the tags, the tags and the
 * player's presence decide which exits have a countdown, and one of those countdowns goes to the
 * timer. A countdown is stored only as its start tick, so the time left follows from the game
 * clock and nothing has to be decremented. The tags also feed the highlight and notification
 * systems, which run after this one.
 */
#include "battle/rules/zones/ExitZoneClientSystem.h"

#include <algorithm>

#include "battle/rules/modes/GameModeManager.h"
#include "battle/rules/state/TriggerZone.h"
#include "engine/entity/World.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

void ExitZoneClientSystem::Describe(engine::TypeBuilder<ExitZoneClientSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ExitZoneClientSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("TriggerZoneUpdateSystem").On(engine::WorldKind::Client);
  p.Requires<net::GlobalGameTime>();
}

void ExitZoneClientSystem::InjectFrom(engine::Scope& scope) {
  // Optional: without a controller the messages and countdowns are still handled, and UpdateTimer
  // stops early.
  _inGameUiController = scope.TryGet<IInGameUiController>();
}

void ExitZoneClientSystem::OnCreate() {
  _assigned = NewQuery().All<ExitZoneAssignedMessage, engine::ReceivedFrom>();
  _changed = NewQuery().All<ExitZoneStatusChangedMessage, engine::ReceivedFrom>();
  _zones = NewQuery().All<ExitZone>();
  _countdowns = NewQuery().All<ExitZone, ExitCountdown>();
}

void ExitZoneClientSystem::OnUpdate() {
  HandleMessages();
  UpdateCountdown();
  UpdateTimer();
}

// Applies the server's messages. A message waits until the map with its exit is loaded.
void ExitZoneClientSystem::HandleMessages() {
  engine::World& world = GetWorld();
  Each(_assigned, [&](Entity entity) {
    // A copy, because the entity that holds the message is destroyed before the fields are used.
    const ExitZoneAssignedMessage message = *world.Get<ExitZoneAssignedMessage>(entity);
    const Entity zone = FindZone(message.UniqueId);
    if (!zone) return;
    world.Destroy(entity);
    ExitZone& exitZone = *world.Get<ExitZone>(zone);
    exitZone.TimeToExit = message.TimeToExit;
    exitZone.MainExit = message.MainExit;
    exitZone.ActiveZoneHighlightItemTemplateId = message.ActiveZoneHighlightItemTemplateId;
    exitZone.DisabledZoneHighlightItemTemplateId = message.DisabledZoneHighlightItemTemplateId;
    world.Add(zone, ExitZoneAssignedTag());
    SetStatus(zone, message.Active, message.ConditionsAreMet);
  });
  // Comes after the assignments, so when both kinds wait for one exit, the status change has the
  // last word.
  Each(_changed, [&](Entity entity) {
    const ExitZoneStatusChangedMessage message = *world.Get<ExitZoneStatusChangedMessage>(entity);
    const Entity zone = FindZone(message.UniqueId);
    if (!zone) return;
    world.Destroy(entity);
    if (!SetStatus(zone, message.Active, message.ConditionsAreMet) && ContainsLocalPlayer(zone))
      world.Create(ExitZoneNotificationEvent{zone});
  });
}

Entity ExitZoneClientSystem::FindZone(int32_t uniqueId) const {
  Entity found;
  Each(_zones, [&](Entity zone) {
    if (!found && GetWorld().Get<ExitZone>(zone)->UniqueId == uniqueId) found = zone;
  });
  return found;
}

template <class Tag>
static void SetTag(engine::World& world, Entity entity, bool value) {
  if (value) {
    world.Add(entity, Tag());
  } else {
    world.Remove<Tag>(entity);
  }
}

// An exit that is active on the server while the player's conditions aren't met gets no
// ExitZoneActiveTag here, so the client treats it as closed. The separate conditions tag keeps the
// two reasons apart for the notifications.
bool ExitZoneClientSystem::SetStatus(Entity zone, bool isActive, bool conditionsAreMet) {
  SetTag<ExitZoneActiveTag>(GetWorld(), zone, isActive && conditionsAreMet);
  SetTag<ExitZoneConditionsAreMetTag>(GetWorld(), zone, conditionsAreMet);
  GetWorld().Add(zone, ExitZoneChangedTag());
  return isActive && conditionsAreMet;
}

bool ExitZoneClientSystem::ContainsLocalPlayer(Entity zone) const {
  const auto* inside = GetWorld().Get<engine::DynamicList<InsideTriggerZone>>(zone);
  return inside && std::ranges::any_of(*inside, [&](const InsideTriggerZone& one) {
           return GetWorld().Has<net::UnderPlayerControlTag>(one.Entity);
         });
}

void ExitZoneClientSystem::UpdateCountdown() {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  Each(_zones, [&](Entity zone) {
    const bool isLeaving =
        world.Has<ExitZoneAssignedTag>(zone) && world.Has<ExitZoneActiveTag>(zone) && ContainsLocalPlayer(zone);
    if (!isLeaving) return world.Remove<ExitCountdown>(zone);
    // Adding it again would move the start tick forward in each update, and the time would never
    // run down.
    if (!world.Has<ExitCountdown>(zone)) world.Add(zone, ExitCountdown{time.Tick});
  });
}

void ExitZoneClientSystem::UpdateTimer() {
  IExitTimer* timer = _inGameUiController ? _inGameUiController->ExitTimer() : nullptr;
  const Entity zone = _countdowns.Contains(_shownExit) ? _shownExit : _countdowns.First();
  // Starts the timer only for a different exit or when its visibility doesn't fit, so a running
  // countdown isn't restarted in each update.
  if (!timer || (zone == _shownExit && timer->IsVisible() == static_cast<bool>(zone))) return;
  _shownExit = zone;
  if (zone) {
    const float duration = GetWorld().Get<ExitZone>(zone)->TimeToExit;
    const uint32_t start = GetWorld().Get<ExitCountdown>(zone)->CountdownStartTick;
    // With a TimeToExit of 10 and a countdown begun 3 seconds ago, the timer gets 10 and 7.
    timer->StarCountdown(duration, duration - GetWorld().Single<net::GlobalGameTime>()->Time.DurationSinceTick(start));
  }
  timer->SetVisible(static_cast<bool>(zone));
}

}  // namespace battle
