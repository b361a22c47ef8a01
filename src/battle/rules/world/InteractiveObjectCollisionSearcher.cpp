/*
 * Finds the one object a character would use, first along its line of sight and then among the
 * entities in its interaction zone. Searcher holds the order of attempts and the geometry, and
 * asks its subclasses which objects count and what blocks the way to them. The client takes what
 * its look ray hits first, while the server goes through the hits until one is allowed for the
 * player. On the server, a character named by the client is tried before the search. Nothing is
 * stored between calls: each builds a searcher on the stack and reads the worlds.
 */
#include "battle/rules/world/InteractiveObjectCollisionSearcher.h"

#include <limits>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/world/InteractionColliderLink.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/base/DetMath.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

namespace {

// Belongs to kQueries, which kInteractionFilter collides with, so that the ray can hit the
// interaction colliders; it passes through blockers for walkers and cameras.
constexpr engine::CollisionFilter kLookRay{
    .belongsTo = CollisionCategory::kQueries,
    .collidesWith = ~(CollisionCategory::kWalkerBlockers | CollisionCategory::kCameraBlockers)};

enum class Nearness { InSight, InInnerCircle };

// Searches for the object that the player looks at. Client and server differ in which objects count.
class Searcher {
 public:
  // Keeps references to the search and its world, so both must outlive the searcher.
  explicit Searcher(const InteractionSearch& search) : _search(search), _world(search.World) {}
  virtual ~Searcher() = default;

  // The order is the priority: an object hit by the ray beats a nearer one beside the view, and
  // the inner circle, which ignores direction, comes after the sector. The last ray, from in front
  // of the eyes, is cast only when everything else has found nothing.
  Entity Find() const {
    const AimingState& aiming = _search.AimingState;
    auto [start, end] = aiming.CalculateStartEndLookingPoints(_search.MaxCastDistance);
    // The moved start is also used by the sector search below, so both leave out the space on the
    // camera's side of the wall.
    start = AdjustStartPointIfBehindWall(start);
    if (const Entity found = TryGetInteractableEntity(start, end)) return found;
    if (const Entity found = TryFindNearestInteractableEntity(Nearness::InSight, start)) return found;
    if (_search.InnerCircleInteractionDistance > 0)
      if (const Entity found = TryFindNearestInteractableEntity(Nearness::InInnerCircle, start)) return found;
    const auto ahead = aiming.CalculateStartEndLookingPointsInFrontOfEyes(_search.MaxCastDistance);
    return TryGetInteractableEntity(ahead.first, ahead.second);
  }

 protected:
  virtual Entity TryGetInteractableEntity(Vec3 start, Vec3 end) const = 0;
  virtual bool IsNearObject(Entity candidate, const InsideTriggerZone& inside) const = 0;
  // True when the object blocks the line between the player and a near object.
  virtual bool IsSolid(Entity) const { return true; }

  const InteractionSearch& _search;
  const engine::World& _world;

 private:
  // Returns where the look starts: at the wall, if there is one between the eyes and the camera.
  Vec3 AdjustStartPointIfBehindWall(Vec3 startPoint) const {
    HitColliderQuery::HitResult wall;
    // The ray runs from the eyes to the camera's side, not the other way round, so the hit is the
    // wall as seen from the character.
    const bool isBehindWall = HitColliderQuery::Query(_world, _search.CollisionWorld, _search.CharacterEntity,
                                                      _search.AimingState.EyePosition, startPoint, kMapRay, wall);
    return isBehindWall ? wall.Position : startPoint;
  }

  // An empty collider counts as a missing one, so callers need to test only for null.
  const engine::Collider* FindInteractionCollider(Entity object) const {
    const auto* link = _world.Get<InteractionColliderLink>(object);
    const auto* collider = link ? _world.Get<engine::Collider>(link->Value) : nullptr;
    return collider && *collider ? collider : nullptr;
  }

  // Returns the point that players have to look at: the middle of the object's collider, or for a body the part in
  // reach.
  Vec3 GetPoint(Entity candidate, Entity insideEntity) const {
    const engine::Collider* collider = FindInteractionCollider(candidate);
    // Without a collider there is no box to take the middle of, so the position of the entity in
    // the zone stands in, as it does for a body.
    if (_world.Has<IsCharacterTag>(candidate) || !collider) return PoseOf(_world, insideEntity).position;
    const engine::Pose pose = PoseOf(_world, candidate);
    return pose.position + Rotate(pose.rotation, collider->LocalBounds().Center());
  }

  // Returns the point of the collider's box that is nearest to the seeker. From its middle, the solid object inside
  // could block the line.
  Vec3 ClosestPointOnInteractionCollider(Entity candidate, Vec3 point, Vec3 seeker) const {
    const engine::Collider* collider = FindInteractionCollider(candidate);
    if (_world.Has<IsCharacterTag>(candidate) || !collider) return point;
    const engine::Pose pose = PoseOf(_world, candidate);
    const engine::Aabb box = collider->LocalBounds();
    // Clamps the seeker to the box in the object's own space. With a box from (-1, 0, -1) to (1,
    // 2, 1), a seeker at (5, 1, 0) gives (1, 1, 0), the point on the facing side. A seeker inside
    // the box gives its own position.
    const Vec3 inside = Min(Max(InverseTransformPoint(pose, seeker), box.min), box.max);
    return pose.position + Rotate(pose.rotation, inside);
  }

  // Casts from the object to the seeker and tells whether something solid lies between.
  bool IsBehindWall(Entity candidate, Vec3 point, Vec3 seeker) const {
    struct Walls final : engine::HitCollector {
      Walls(const Searcher& searcher, Entity candidate) : Search(searcher), Candidate(candidate) {}
      bool AddHit(const engine::CollisionHit& hit) override {
        // Hits on the candidate itself are left out, since the ray starts at its box and would
        // otherwise often find the candidate in its own way.
        return !HitColliderQuery::IsSelfHit(Search._world, Candidate, hit) &&
               Search.IsSolid(OwnerOf(Search._world, hit.entity)) && Accept(hit);
      }
      const Searcher& Search;
      const Entity Candidate;
    };
    Walls walls(*this, candidate);
    return _search.CollisionWorld.CastRay(ClosestPointOnInteractionCollider(candidate, point, seeker), seeker, kMapRay,
                                          walls);
  }

  Entity TryFindNearestInteractableEntity(Nearness nearness, Vec3 start) const {
    // Without a zone list only the two look rays can find something.
    if (!_search.InteractionZoneEntities) return {};
    const bool isInSight = nearness == Nearness::InSight;
    const engine::Pose character = PoseOf(_world, _search.CharacterEntity);
    const Vec3 position = core::Quantization::Trim(character.position, core::Quantization::kTranslationQuantization);
    const Vec3 look = engine::NormalizeOrZero(_search.AimingState.AimPoint - _search.AimingState.CameraPoint);
    // Half the sector, in radians, as a cosine: a sector of 60 degrees gives cos(30°), about 0.87,
    // and directions with a smaller dot product lie outside. Comparing cosines avoids an arc
    // cosine for each candidate.
    const float minFactor = engine::det::Cos(_search.InteractionZoneSectorAngle * 0.5f * 0.017453292f);

    Entity nearest;
    float best = std::numeric_limits<float>::max();
    for (const InsideTriggerZone& inside : *_search.InteractionZoneEntities) {
      // The zone holds colliders, which may be children or body parts; the owner is the entity
      // that carries InteractiveObject.
      const Entity candidate = OwnerOf(_world, inside.Entity);
      // The check for InteractiveObject must come before IsNearObject, whose overrides read that
      // component without testing for null.
      if (candidate == _search.CharacterEntity || !_world.Has<InteractiveObject>(candidate) ||
          !IsNearObject(candidate, inside))
        continue;
      const Vec3 point = GetPoint(candidate, inside.Entity);
      float distance = 0;
      if (isInSight) {
        const bool onGround = _search.UseProjectedOnGroundDirectionForSectorAngle;
        // On the ground, height is dropped and the angle is measured from the way the character
        // faces, so looking up or down doesn't matter. Otherwise it is measured in space from the
        // camera's direction.
        const Vec3 way = onGround ? Vec3{point.x - position.x, 0, point.z - position.z} : point - start;
        if (Dot(engine::NormalizeOrZero(way), onGround ? engine::ForwardOf(character.rotation) : look) < minFactor)
          continue;
        // The distance from the line of sight.
        const Vec3 onLookPlane = point - look * Dot(point - _search.AimingState.CameraPoint, look);
        // Ranks by how far aside a point lies, not by how far away it is. With the camera and
        // start at the origin and a look along z, the point (1, 0, 5) is moved to (1, 0, 0) and
        // gets 1, so it beats a closer point at (2, 0, 1), which gets 2.
        distance = engine::Distance(onLookPlane, start);
      } else {
        distance = engine::Distance(point, position);
        if (distance > _search.InnerCircleInteractionDistance) continue;
      }
      // The ray is cast last, and only for candidates that would win. A blocked one doesn't change
      // the best distance, so it can't push out a visible object that is farther away. At equal
      // distances the later one wins.
      if (distance > best || IsBehindWall(candidate, point, isInSight ? start : position)) continue;
      nearest = candidate;
      best = distance;
    }
    return nearest;
  }
};

class ClientSearcher final : public Searcher {
 public:
  ClientSearcher(const InteractionSearch& search, uint32_t startSearchingEntityTick)
      : Searcher(search), _startTick(startSearchingEntityTick) {}

 private:
  bool IsInteractable(Entity entity) const {
    const auto* object = _world.Get<InteractiveObject>(entity);
    return object && object->InteractableOnClient && !object->IsUsedUp;
  }
  Entity TryGetInteractableEntity(Vec3 start, Vec3 end) const override {
    HitColliderQuery::HitResult hit;
    // Only this one hit is considered, so an entity in front that can't be used ends the attempt
    // instead of giving way to what lies behind it.
    HitColliderQuery::Query(_world, _search.CollisionWorld, _search.CharacterEntity, start, end, kLookRay, hit);
    return IsInteractable(hit.Entity) ? hit.Entity : Entity();
  }
  bool IsNearObject(Entity candidate, const InsideTriggerZone& inside) const override {
    // With a start tick of 100, an entity that entered in tick 99 counts and one that entered in
    // tick 100 doesn't.
    return _world.Get<InteractiveObject>(candidate)->EasyInteraction && IsInteractable(candidate) &&
           inside.EntranceTick <= _startTick - 1;  // without a start tick the right side is the highest tick
  }

  const uint32_t _startTick;
};

class ServerSearcher final : public Searcher {
 public:
  ServerSearcher(const InteractionSearch& search, int32_t playerId, Entity characterFromClient)
      : Searcher(search), _playerId(playerId), _characterFromClient(characterFromClient) {}

  // Checks the client's choice against the server's own zone list, so a character that isn't near
  // on the server is turned down and the normal search runs.
  bool IsInteractionPlayerFromClientAvailable() const {
    if (!_world.Has<InteractiveObject>(_characterFromClient) || !_search.InteractionZoneEntities) return false;
    // Several parts of one body may be in the zone; the first match settles it, because
    // availability belongs to the owner.
    for (const InsideTriggerZone& inside : *_search.InteractionZoneEntities)
      if (OwnerOf(_world, inside.Entity) == _characterFromClient) return IsAvailable(_characterFromClient);
    return false;
  }

 private:
  bool IsAvailable(Entity entity) const {
    // An object without the list is available to every player; with one, the player has to be in
    // it.
    const auto* players = _world.Get<engine::DynamicList<AvailableFor>>(entity);
    return !players || AvailableFor::GetIndexOfPlayer(*players, _playerId) != -1;
  }
  bool IsAllowed(Entity entity) const {
    const auto* object = _world.Get<InteractiveObject>(entity);
    return object && !object->IsUsedUp && (_characterFromClient || !_world.Has<IsCharacterTag>(entity)) &&
           IsAvailable(entity);
  }
  // Looks through obstacles: the client has checked that the object is visible.
  Entity TryGetInteractableEntity(Vec3 start, Vec3 end) const override {
    std::vector<HitColliderQuery::HitResult> hits;
    HitColliderQuery::QueryAll(_world, _search.CollisionWorld, _search.CharacterEntity, start, end, kLookRay, hits);
    // Takes the first allowed hit in the order that QueryAll gives, and passes over objects kept
    // for other players.
    for (const HitColliderQuery::HitResult& hit : hits)
      if (IsAllowed(hit.Entity)) return hit.Entity;
    return {};
  }
  bool IsNearObject(Entity candidate, const InsideTriggerZone&) const override {
    return _world.Get<InteractiveObject>(candidate)->EasyInteraction && IsAllowed(candidate);
  }
  // Ignores other players' loot, which often lies at the same place and which the player's client doesn't show.
  bool IsSolid(Entity object) const override { return _world.Has<ActiveObjectOnScene>(object) || IsAvailable(object); }

  const int32_t _playerId;
  const Entity _characterFromClient;
};

}  // namespace

Entity InteractiveObjectCollisionSearcher::GetInteractiveEntityOnClient(const InteractionSearch& search,
                                                                        uint32_t startSearchingEntityTick) {
  return ClientSearcher(search, startSearchingEntityTick).Find();
}

Entity InteractiveObjectCollisionSearcher::GetInteractiveEntityOnServer(const InteractionSearch& search,
                                                                        int32_t playerId, Entity characterFromClient) {
  const ServerSearcher searcher(search, playerId, characterFromClient);
  return searcher.IsInteractionPlayerFromClientAvailable() ? characterFromClient : searcher.Find();
}

}  // namespace battle
