/*
 * Turns the server's hit messages into local HitEvent entities, each held back until the client
 * shows the tick in which the hit happened.
 */
#include "battle/rules/projectiles/HitEventMessageClientHandler.h"

#include "battle/rules/damage/DamageMessages.h"
#include "battle/rules/projectiles/ProjectileFxSystem.h"
#include "engine/entity/World.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

void HitEventMessageClientHandler::Describe(engine::TypeBuilder<HitEventMessageClientHandler>& t) {
  t.Base<engine::System>();
}
void HitEventMessageClientHandler::Place(engine::SystemPlace& p) {
  p.In("ProcessMessageSystemGroup").On(engine::WorldKind::Client).Requires<net::GlobalGameTime>();
}

void HitEventMessageClientHandler::OnCreate() {
  _messages = NewQuery().All<HitEventMessage, engine::ReceivedFrom>();
}

void HitEventMessageClientHandler::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t shownTick = world.Single<net::GlobalGameTime>()->Time.InterpolationTick;
  Each(_messages, [&](engine::Entity request) {
    const HitEventMessage& message = *world.Get<HitEventMessage>(request);
    // The message stays and is looked at again in the next update. A hit of tick 120 waits while
    // tick 117 is shown, and appears at 120 or the first shown tick after it. Otherwise the effect
    // would be seen before the moment it belongs to.
    if (shownTick < message.Tick) return;
    // Comes before the check for resources, so that messages don't pile up on a client that shows
    // no hits.
    Commands().Destroy(request);
    if (!world.Single<ProjectilesFxResources>()) return;  // this client shows no hits
    Commands().Add(Commands().Create(), HitEvent{.Position = message.HitPosition,
                                                 .SurfaceNormal = message.HitNormal,
                                                 .SurfaceMaterial = message.HitMaterial,
                                                 .EffectDataId = message.EffectDataId});
  });
}

}  // namespace battle
