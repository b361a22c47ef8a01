/*
 * Turns the hits on a character into one push for its ragdoll, then destroys the joints of limbs
 * due to come off. While the character lives, each update keeps only the impacts of the newest
 * tick in its list. After death, ApplyImpulse spreads them over nearby bones through Push and sets
 * ImpactApplied, which stops further pushes and lets ApplyDismember begin.
 */
#include "battle/rules/ragdoll/CharacterRagdollImpactSystem.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/ragdoll/RagdollComponents.h"
#include "battle/rules/ragdoll/RagdollUtils.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "core/random/RandomUtils.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

namespace {

constexpr engine::CollisionFilter kRagdolls{.belongsTo = CollisionCategory::kQueries,
                                            .collidesWith = CollisionCategory::kRagdolls};

// Removes all impacts but those of the latest tick.
void CleanupOutdatedImpacts(PhysicsImpacts& impacts) {
  // Looks for the newest tick in the list, not the current tick: of ticks 5, 7 and 7 both sevens
  // stay, however old they are. An empty list stays empty.
  uint32_t latest = 0;
  for (const PhysicsImpactData& impact : impacts) latest = std::max(latest, impact.Tick);
  // Goes from the end because RemoveSwapBack fills the gap with the last element, which has
  // already been checked.
  for (int i = impacts.Count() - 1; i >= 0; --i)
    if (impacts[i].Tick != latest) impacts.RemoveSwapBack(i);
}

PhysicsImpactData GetDeadSpawnedImpact(Vec3 position, float eyeHeight, uint32_t tick, engine::Xorshift32& random) {
  // The direction (cos, 0, sin) has length 1, so the impulse is horizontal and exactly as strong
  // as DeadSpawnedImpactPower.
  const float angle = random.NextFloat() * 2 * 3.1415927f;
  return {.ImpactImpulse = Vec3{std::cos(angle), 0, std::sin(angle)} * RagdollUtils::DeadSpawnedImpactPower(),
          .HitPosition = position + Vec3{0, eyeHeight, 0},
          .Tick = tick};
}

Vec3 LimitVelocity(Vec3 velocity, float limit) {
  // Shortens the vector but keeps its direction: length 10 with limit 4 is scaled by 0.4.
  const float length = Length(velocity);
  return length > limit ? velocity * (limit / length) : velocity;
}

}  // namespace

void CharacterRagdollImpactSystem::Describe(engine::TypeBuilder<CharacterRagdollImpactSystem>& t) {
  t.Base<engine::System>();
}
void CharacterRagdollImpactSystem::Place(engine::SystemPlace& p) {
  p.In("FixedStepGroup").Before("BuildPhysicsSystem").On(engine::WorldKind::Client, engine::WorldKind::Server);
}

void CharacterRagdollImpactSystem::OnCreate() {
  _living = NewQuery().All<PhysicsImpacts>().None<IsDeadState>();
  _dead = NewQuery().All<CharacterSettings, IsDeadState, RagdollInstanceLink, PhysicsImpacts, RagdollState>();
  _dismembered = NewQuery()
                     .All<RagdollInstanceLink, RagdollState, IsDeadState>()
                     .All<engine::DynamicList<RagdollJointScheduledDestroy>>();
  _random = engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks());
}

void CharacterRagdollImpactSystem::OnUpdate() {
  Each(_living, [this](Entity character) { CleanupOutdatedImpacts(*GetWorld().Get<PhysicsImpacts>(character)); });
  Each(_dead, [this](Entity character) { ApplyImpulse(character); });
  Each(_dismembered, [this](Entity character) { ApplyDismember(character); });
}

void CharacterRagdollImpactSystem::ApplyImpulse(Entity character) {
  engine::World& world = GetWorld();
  PhysicsImpacts& impacts = *world.Get<PhysicsImpacts>(character);
  RagdollState& state = *world.Get<RagdollState>(character);
  if (state.ImpactApplied) return impacts.Clear();
  const IsDeadState& death = *world.Get<IsDeadState>(character);
  // There is nothing to push with, but the flag must still be set, or ApplyDismember would wait
  // forever.
  if (impacts.IsEmpty() && !death.IsSpawnedDead) {
    state.ImpactApplied = true;
    return;
  }
  // The default push goes into the list like a real hit. If Push finds nothing in range, it stays
  // there for the next update, and no new direction is drawn.
  if (impacts.IsEmpty())
    impacts.Add(GetDeadSpawnedImpact(PoseOf(world, character).position,
                                     world.Get<CharacterSettings>(character)->Value.StandPose.EyeHeight, death.Tick,
                                     _random));
  CleanupOutdatedImpacts(impacts);
  for (const PhysicsImpactData& impact : impacts)
    if (Push(impact, state.InstanceEntity)) state.ImpactApplied = true;
}

bool CharacterRagdollImpactSystem::Push(const PhysicsImpactData& impact, Entity ragdoll) {
  engine::World& world = GetWorld();
  const RagdollSettings& settings = *world.Get<RagdollSettings>(ragdoll);
  _near.clear();
  if (!world.Physics().Collisions().Distance(impact.HitPosition, settings.ImpactHitRadius, kRagdolls, _near))
    return false;
  // Divides by all hits found, including those skipped below: an impulse of 12 with factor 0.5 and
  // three hits gives 2 each, before weighting.
  const Vec3 share = impact.ImpactImpulse * (settings.ImpactImpulseFactor / static_cast<float>(_near.size()));
  for (const engine::CollisionHit& hit : _near) {
    const auto* link = world.Get<RagdollJointLink>(hit.entity);
    const auto* mass = world.Get<engine::Mass>(hit.entity);
    auto* velocity = world.Get<engine::Velocity>(hit.entity);
    if (!link || !mass || !velocity) continue;
    const engine::Pose pose = PoseOf(world, hit.entity);
    const float distance = Distance(pose.position, impact.HitPosition);
    // Rises from 0 at the hit point to 1 at a distance of 0.5: at 0.125 it is sqrt(0.25) = 0.5.
    const float weight = std::sqrt(std::clamp(2 * distance, 0.0f, 1.0f));
    engine::ApplyImpulse(*velocity, *mass, pose, share * weight, impact.HitPosition);
    // The factor scales the whole linear velocity, including what the bone had before the push.
    // The limit comes last, so the factor can't carry the speed past it.
    velocity->linear = LimitVelocity(velocity->linear * link->DismemberImpactFactor, settings.LinearVelocityLimit);
    velocity->angular = LimitVelocity(velocity->angular, settings.AngularVelocityLimit);
  }
  return true;
}

void CharacterRagdollImpactSystem::ApplyDismember(Entity character) {
  engine::World& world = GetWorld();
  const RagdollState& state = *world.Get<RagdollState>(character);
  auto& scheduled = *world.Get<engine::DynamicList<RagdollJointScheduledDestroy>>(character);
  if (!state.ImpactApplied) return;
  auto* joints = world.Get<engine::DynamicList<RagdollJointGroup>>(state.InstanceEntity);
  for (const RagdollJointScheduledDestroy& cut : scheduled) {
    // The destruction is only recorded here, so the list of joints is updated by hand, and the
    // schedule is cleared below to keep the next update from destroying the joint again.
    Commands().Destroy(cut.JointEntity);
    const int index = joints ? joints->IndexOf({cut.JointEntity}) : -1;
    if (index >= 0) joints->RemoveAt(index);
  }
  scheduled.Clear();
}

}  // namespace battle
