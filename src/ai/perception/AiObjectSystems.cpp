/*
 * Gives bots their knowledge of projectiles and interactive objects. The first system keeps a list
 * per bot: it adds or refreshes the projectiles in range, then drops entries that were not
 * refreshed lately. The second casts a ray from the eyes of each bot and stores the interactive
 * object it hits in the controller. Both run on the server after the controller state update,
 * whose positions and rotations they read.
 */
#include "ai/perception/AiObjectSystems.h"

#include <algorithm>

#include "battle/rules/projectiles/GhostProjectile.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "core/random/RandomUtils.h"
#include "engine/base/Numeric.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"

namespace ai {

using engine::Entity;
using engine::Vec3;

namespace {

constexpr float kDetectionDistance = 20;
// The ray passes through characters and camera blockers, so someone standing in front of a door
// does not hide it.
constexpr engine::CollisionFilter kInView{
    .belongsTo = battle::CollisionCategory::kQueries,
    .collidesWith = ~(battle::CollisionCategory::kCharacters | battle::CollisionCategory::kCameraBlockers)};

}  // namespace

// --- AiObjectsDetectionSystem

void AiObjectsDetectionSystem::Describe(engine::TypeBuilder<AiObjectsDetectionSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void AiObjectsDetectionSystem::Place(engine::SystemPlace& p) {
  p.In("AiDataCollectingSystemGroup").After("AiControllerStateUpdateSystem").After("AiSoundHandleSystem");
  p.On(engine::WorldKind::Server).Requires<net::GlobalGameTime>();
}

void AiObjectsDetectionSystem::OnCreate() {
  _projectiles = NewQuery().All<battle::GhostProjectile, engine::Position>();
  _bots = NewQuery().All<AIControllerComponent, AIControllerSettings, AIKnownObjectsList>();
  // Asks for fewer components than _bots, so old entries are also removed from bots without
  // settings.
  _botsWithObjects = NewQuery().All<AIControllerComponent, AIKnownObjectsList>();
  _random = engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks());
}

void AiObjectsDetectionSystem::OnUpdate() {
  // Detection must come first: it stamps the current tick on objects still in range, and the
  // cleanup goes by that stamp.
  DetectKnownObjects();
  CleanupKnownObjects(GetWorld().Single<net::GlobalGameTime>()->Time.Tick);
}

void AiObjectsDetectionSystem::DetectKnownObjects() {
  engine::World& world = GetWorld();
  const net::GameTime time = world.Single<net::GlobalGameTime>()->Time;
  Each(_projectiles, [&](Entity projectile) {
    const Vec3 position = world.Get<engine::Position>(projectile)->value;
    Each(_bots, [&](Entity bot) {
      // Distance alone decides; walls are not checked. The return skips only this bot, not the
      // projectile.
      if (engine::Distance(world.Get<AIControllerComponent>(bot)->Position, position) > kDetectionDistance) return;
      auto& objects = *world.Get<AIKnownObjectsList>(bot);
      if (const auto known = std::ranges::find(objects, projectile, &AIKnownObject::Entity); known != objects.end()) {
        // TickCreated and the reaction delay are left alone, so a bot's reaction time counts from
        // the first sighting and is not drawn again.
        known->Position = position;
        // Goes back to the default of a new entry, so a level changed elsewhere lasts only until
        // the next sighting.
        known->ThreatLevel = AIKnownObject().ThreatLevel;
        known->TickUpdated = time.Tick;
        return;
      }
      const auto& settings = *world.Get<AIControllerSettings>(bot);
      // Each bot draws its own delay per projectile. Timeouts of 0.5 and 1 with a random value of
      // 0.6 give 0.8; at 0.0625 per tick that is 12.8, cut to 12 ticks.
      const float delay =
          engine::Lerp(settings.GrenadeReactionMinTimeout, settings.GrenadeReactionMaxTimeout, _random.NextFloat());
      objects.Add({.Entity = projectile,
                   .Position = position,
                   .ReactionDelayInTicks = static_cast<float>(engine::TruncToInt32(delay / time.TickDuration)),
                   .TickCreated = time.Tick,
                   .TickUpdated = time.Tick});
    });
  });
}

// Forgets objects that weren't seen for more than one tick.
void AiObjectsDetectionSystem::CleanupKnownObjects(uint32_t tick) {
  Each(_botsWithObjects, [&](Entity bot) {
    auto& objects = *GetWorld().Get<AIKnownObjectsList>(bot);
    // Walks backwards because RemoveSwapBack moves the last entry into the gap, and that entry has
    // already been checked. An object updated at tick 100 is kept at 101 and removed at 102.
    for (int i = objects.Count() - 1; i >= 0; --i)
      if (tick - objects[i].TickUpdated > 1) objects.RemoveSwapBack(i);
  });
}

// --- AiLookingAtUpdateSystem

void AiLookingAtUpdateSystem::Describe(engine::TypeBuilder<AiLookingAtUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void AiLookingAtUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AiDataCollectingSystemGroup").After("AiControllerStateUpdateSystem").On(engine::WorldKind::Server);
  p.NeedsServices();
}

void AiLookingAtUpdateSystem::InjectFrom(engine::Scope& scope) {
  // The distance is read once at injection; until then it is 0 and the ray has no length.
  const auto& constants = scope.Get<items::IGameplayConstantsDataRepository>().GetData();
  _maxDistance = constants.InteractionSettings.InteractiveObjectsMaxCastDistance;
}

void AiLookingAtUpdateSystem::OnCreate() {
  _bots = NewQuery().All<AIControllerComponent>();
}

void AiLookingAtUpdateSystem::OnUpdate() {
  Each(_bots, [this](Entity bot) {
    auto& controller = *GetWorld().Get<AIControllerComponent>(bot);
    // The result is stored even when nothing was found, which clears the object of the previous
    // tick.
    if (controller.IsInitialized) controller.LookingAtInteractiveObject = FindInteractiveObject(controller);
  });
}

Entity AiLookingAtUpdateSystem::FindInteractiveObject(const AIControllerComponent& controller) const {
  const engine::World& world = GetWorld();
  const Vec3 eyes = controller.EyePosition;
  battle::HitColliderQuery::HitResult hit;
  if (!battle::HitColliderQuery::Query(world, world.Physics().Collisions(), controller.CharacterEntity, eyes,
                                       eyes + engine::ForwardOf(controller.Rotation) * _maxDistance, kInView, hit))
    return {};
  // Only the reported hit is examined, so a wall in front of a door gives an empty entity. The
  // component may sit on either the hit entity or its collider entity, and the first takes
  // precedence.
  for (const Entity entity : {hit.Entity, hit.HitColliderEntity})
    if (world.Has<battle::InteractiveObject>(entity)) return entity;
  return {};
}

}  // namespace ai
