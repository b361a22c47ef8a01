/*
 * Compares the body parts of living player characters with a remembered copy on each server update
 * and reports the differences to the experience manager. OnUpdate goes through the bodies and then
 * through the sprinting characters. TrackBodyParts makes the copy the first time and from then on
 * passes each part to TrackBodyPart, which reports and updates the copy. Restored health and cured
 * statuses go to the owner, caused statuses to the player behind the last hit.
 */
#include "battle/raid/experience/ServerExperienceProgressSystem.h"

#include <cmath>

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/statistics/IServerExperienceManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using items::BodyPartStatus;

void ProgressSystemGroup::Describe(engine::TypeBuilder<ProgressSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kDisableInShelter);
}
void ProgressSystemGroup::Place(engine::SystemPlace& p) {
  p.In("BroadphaseBusySystemGroup");
}

void ServerExperienceProgressSystemGroup::Describe(engine::TypeBuilder<ServerExperienceProgressSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kDisableInShelter);
}
// The server restriction is repeated on the system itself; the outer ProgressSystemGroup has none.
void ServerExperienceProgressSystemGroup::Place(engine::SystemPlace& p) {
  p.In("ProgressSystemGroup").On(engine::WorldKind::Server);
}

void ServerExperienceProgressSystem::Describe(engine::TypeBuilder<ServerExperienceProgressSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ServerExperienceProgressSystem::Place(engine::SystemPlace& p) {
  p.In("ServerExperienceProgressSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}

// Has to run before the first update, which uses the manager without a null check.
void ServerExperienceProgressSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_serverExperienceManager);
  _lastHitKillTrackingDuration =
      scope.Get<items::IGameplayConstantsDataRepository>().GetData().DamageSetting.LastHitKillTrackingDuration;
}

// Looks at one flag only. From Jammed and Leaking to Leaking and Disabled, Jammed is Resorted,
// Disabled is Caused and Leaking is NotChanged.
ServerExperienceProgressSystem::StatusChangeType ServerExperienceProgressSystem::GetStatusChange(
    BodyPartStatus lastStatus, BodyPartStatus currentStatus, BodyPartStatus flag) {
  const bool had = HasStatus(lastStatus, flag);
  const bool has = HasStatus(currentStatus, flag);
  if (had == has) return StatusChangeType::NotChanged;
  return had ? StatusChangeType::Resorted : StatusChangeType::Caused;
}

void ServerExperienceProgressSystem::OnCreate() {
  // The components required here are dereferenced without checks in TrackBodyParts, so the query
  // and that method have to change together.
  _bodies = NewQuery().All<BodyPartsList, net::PlayerId, DamageLastHit>().None<IsDeadState>();
  _characters = NewQuery().All<net::PlayerId, CharacterState, CharacterBase>().None<IsDeadState>();
}

void ServerExperienceProgressSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime gameTime = net::GlobalGameTimeProvider(world).GetGameTime();
  Each(_bodies, [&](Entity character) { TrackBodyParts(character, gameTime); });
  Each(_characters, [&](Entity character) {
    // Adds the length of this update, so the sum over the updates is the sprinting time in
    // seconds.
    if (world.Get<CharacterState>(character)->ControlModeType == ControlModeType::Sprint)
      _serverExperienceManager->HandlePlayerSprinted(world.Get<net::PlayerId>(character)->Value, world.Time().delta);
  });
}

void ServerExperienceProgressSystem::TrackBodyParts(Entity character, const net::GameTime& gameTime) {
  engine::World& world = GetWorld();
  const BodyPartsList& parts = *world.Get<BodyPartsList>(character);
  auto* counted = world.Get<TrackedBodyParts>(character);
  // With no copy yet, or another number of parts, the current state becomes the new starting point
  // and nothing is reported for this update. The index pairing below relies on equal counts.
  if (!counted || counted->Count() != parts.Count()) {
    TrackedBodyParts first;
    for (const BodyPart& part : parts) first.Add({part.ItemId, part.State.Health, part.State.Status});
    // Goes through the command buffer, because adding a component directly would change the entity
    // while the query is running.
    return Commands().Add(character, std::move(first));
  }
  const int32_t ownerId = world.Get<net::PlayerId>(character)->Value;
  const int32_t assaulterId = GetAssaulterId(*world.Get<DamageLastHit>(character), gameTime);
  for (int i = 0; i < parts.Count(); ++i) TrackBodyPart(parts[i], (*counted)[i], ownerId, assaulterId);
}

void ServerExperienceProgressSystem::TrackBodyPart(const BodyPart& bodyPart, BodyPartTrackingState& counted,
                                                   int32_t ownerId, int32_t assaulterId) {
  if (counted.ItemId != bodyPart.ItemId) {  // swapped for another part, which isn't healing
    counted = {bodyPart.ItemId, bodyPart.State.Health, bodyPart.State.Status};
    return;
  }
  // Small changes leave LastHealth alone, so slow healing adds up instead of getting lost: from
  // 50, a rise to 50.06 is ignored, and at 50.12 the whole 0.12 is reported.
  if (std::abs(counted.LastHealth - bodyPart.State.Health) > kHealthRestoreTolerance) {
    if (bodyPart.State.Health > counted.LastHealth)
      _serverExperienceManager->HandleHealthRestore(ownerId, bodyPart.State.Health - counted.LastHealth);
    // Also follows damage down, without a report, so that later healing is measured from the
    // lowered value.
    counted.LastHealth = bodyPart.State.Health;
  }
  if (counted.LastStatus == bodyPart.State.Status) return;
  for (const BodyPartStatus flag : {BodyPartStatus::Jammed, BodyPartStatus::Disabled, BodyPartStatus::Leaking}) {
    const StatusChangeType change = GetStatusChange(counted.LastStatus, bodyPart.State.Status, flag);
    if (change == StatusChangeType::Resorted) _serverExperienceManager->HandleStatusRestore(ownerId, flag);
    // Statuses without a recent player assaulter, and those that players cause on themselves, earn
    // nothing.
    if (change == StatusChangeType::Caused && assaulterId != -1 && assaulterId != ownerId)
      _serverExperienceManager->HandleStatusCause(assaulterId, flag);
  }
  counted.LastStatus = bodyPart.State.Status;
}

int32_t ServerExperienceProgressSystem::GetAssaulterId(const DamageLastHit& lastHit,
                                                       const net::GameTime& gameTime) const {
  const auto* assaulterId = GetWorld().Get<net::PlayerId>(lastHit.Assaulter);
  // The assaulter may be an entity without a player id, which gives -1 just like a hit that is too
  // old.
  const bool isRecent = gameTime.DurationSinceTick(lastHit.DamageTick) < _lastHitKillTrackingDuration;
  return assaulterId && isRecent ? assaulterId->Value : -1;
}

}  // namespace battle
