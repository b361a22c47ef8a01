/*
 * Mirrors the dynamic bodies, and those they may touch or are tied to, in a Bullet world, steps
 * it, and hands back poses, velocities and touches as sorted lists. Bodies and joints can live on
 * from step to step, while their indices in the collision world are found anew each time. Within a
 * step, bodies are chosen, outdated ones removed, the others placed and joints tied before Bullet
 * runs, because each stage relies on the tables that the earlier ones filled.
 */
#include "engine/physics/DynamicsSolver.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include <BulletCollision/CollisionDispatch/btManifoldResult.h>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/BulletBody.h"
#include "engine/physics/BulletMath.h"

namespace engine {
namespace {

constexpr int kJointIterations = 20;  // with the few iterations that contacts need, chains of bodies would sag

class PairFilter final : public btOverlapFilterCallback {
 public:
  // Refuses pairs without a dynamic body, since a contact could move neither of them. The casts
  // require that each object in the Bullet world belongs to a BulletBody.
  bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
    const BulletBody& first = BulletBody::Of(*static_cast<const btCollisionObject*>(a->m_clientObject));
    const BulletBody& second = BulletBody::Of(*static_cast<const btCollisionObject*>(b->m_clientObject));
    return (first.IsDynamic() || second.IsDynamic()) && first.filter.Meets(second.filter);
  }
};

// For 0.2 and 0.8, the geometric mean gives 0.4, the minimum 0.2, the maximum 0.8 and the
// arithmetic mean 0.5.
float Combined(CombineRule rule, float a, float b) {
  switch (rule) {
    case CombineRule::GeometricMean:
      return std::sqrt(a * b);
    case CombineRule::Minimum:
      return std::min(a, b);
    case CombineRule::Maximum:
      return std::max(a, b);
    case CombineRule::ArithmeticMean:
      break;
  }
  return (a + b) / 2;
}

btScalar CombinedFriction(const btCollisionObject* a, const btCollisionObject* b) {
  const PhysicsMaterial& first = BulletBody::Of(*a).material;
  const PhysicsMaterial& second = BulletBody::Of(*b).material;
  // When the rules differ, the one with the higher enum value wins, so the order of the two bodies
  // doesn't matter.
  return Combined(std::max(first.frictionRule, second.frictionRule), first.friction, second.friction);
}
btScalar CombinedRestitution(const btCollisionObject* a, const btCollisionObject* b) {
  const PhysicsMaterial& first = BulletBody::Of(*a).material;
  const PhysicsMaterial& second = BulletBody::Of(*b).material;
  return Combined(std::max(first.restitutionRule, second.restitutionRule), first.restitution, second.restitution);
}

}  // namespace

class DynamicsSolver::Simulation {
 public:
  Simulation() {
    // Both callbacks are global variables in Bullet and shared by all its worlds, so they take
    // everything from the two bodies and keep no state.
    gCalculateCombinedFrictionCallback = CombinedFriction;
    gCalculateCombinedRestitutionCallback = CombinedRestitution;
    _broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&_pairFilter);
  }
  ~Simulation() {
    // Constraints refer to bodies, so they go first. The bodies have to leave the world here,
    // because `_bodies` is declared after `_world` and therefore destroyed before it.
    RemoveJoints();
    for (const auto& body : _bodies) _world.removeRigidBody(&body->rigid);
  }

  bool IsEmpty() const { return _bodies.empty(); }

  void Sync(const CollisionWorld& world, std::span<const PlacedJoint> joints, float seconds) {
    FindNeeded(world, joints, seconds);
    RemoveOutdated(world);
    for (int index = 0; index < world.BodyCount(); ++index)
      if (_needed[static_cast<size_t>(index)]) Place(world.Body(index), index, seconds);
    SyncJoints(joints);
  }

  void Step(std::span<const Handling> handling, Vec3 gravity, int iterations, float seconds) {
    for (const auto& body : _bodies) {
      if (!body->IsDynamic()) continue;
      const Handling& own = handling[static_cast<size_t>(body->index)];
      // Bullet gives a body the world's gravity when it is added, so the body's own gravity is set
      // after Sync, and in each step because the factor may change.
      body->rigid.setGravity(ToBullet(gravity * own.gravityFactor));
      body->rigid.setDamping(own.damping.linear, own.damping.angular);
    }
    _world.getSolverInfo().m_numIterations = iterations;
    // With 0 substeps, Bullet makes a single step of exactly this length instead of dividing the
    // time into fixed steps.
    _world.stepSimulation(seconds, 0);
  }

  void Export(std::vector<MovedBody>& moved) const {
    for (const auto& body : _bodies) {
      if (!body->IsDynamic()) continue;
      const Pose center = FromBullet(body->rigid.getWorldTransform());
      // Bullet's transform sits at the centre of mass, so the body's origin is found by going back
      // from there. With a mass centre of (0, 1, 0) and no rotation, a transform at height 5 gives
      // an origin at height 4.
      moved.push_back({body->index,
                       {TransformPoint(center, -body->mass.center), center.rotation},
                       {FromBullet(body->rigid.getLinearVelocity()), FromBullet(body->rigid.getAngularVelocity())}});
    }
    std::sort(moved.begin(), moved.end(), [](const MovedBody& a, const MovedBody& b) { return a.index < b.index; });
  }

  void Export(std::vector<CollisionEvent>& events) {
    for (int i = 0; i < _dispatcher.getNumManifolds(); ++i) {
      const btPersistentManifold& manifold = *_dispatcher.getManifoldByIndexInternal(i);
      const BulletBody& a = BulletBody::Of(*manifold.getBody0());
      const BulletBody& b = BulletBody::Of(*manifold.getBody1());
      if (!a.RaisesEvents() && !b.RaisesEvents()) continue;
      bool touch = false;
      float impulse = 0;
      Vec3 normal;
      for (int point = 0; point < manifold.getNumContacts(); ++point) {
        const btManifoldPoint& contact = manifold.getContactPoint(point);
        // Bullet also keeps points that are still apart. Such a point counts only if the solver
        // applied an impulse there, which means that it stopped the bodies in this step.
        if (contact.getDistance() > 0 && contact.getAppliedImpulse() <= 0) continue;
        touch = true;
        impulse += contact.getAppliedImpulse();
        normal += FromBullet(contact.m_normalWorldOnB);
      }
      if (!touch) continue;
      normal = Normalize(normal);
      // Bullet's normal points from its second body to its first. If the indices are 7 and 2 with
      // the normal (0, 1, 0), the event names 2 as A and 7 as B, with the normal (0, -1, 0).
      events.push_back(a.index < b.index ? CollisionEvent{a.entity, b.entity, a.index, b.index, normal, impulse}
                                         : CollisionEvent{b.entity, a.entity, b.index, a.index, -normal, impulse});
    }
    std::sort(events.begin(), events.end(), [](const CollisionEvent& a, const CollisionEvent& b) {
      return std::tie(a.bodyA, a.bodyB) < std::tie(b.bodyA, b.bodyB);
    });
  }

 private:
  struct HeldJoint {
    PlacedJoint placed;
    BulletBody* a;
    BulletBody* b;

    // Joints are equal only if their entity, their settings and both body objects are the same.
    friend bool operator==(const HeldJoint&, const HeldJoint&) = default;
  };

  // Marks the bodies that the solver needs: dynamic bodies, bodies near them, and bodies tied to them.
  void FindNeeded(const CollisionWorld& world, std::span<const PlacedJoint> joints, float seconds) {
    constexpr float kMargin = 0.1f;
    _needed.assign(static_cast<size_t>(world.BodyCount()), 0);
    // Indices shift when bodies come or go, so the table is rebuilt in each step. Numbers without
    // a body get -1.
    _indexOf.clear();
    for (int index = 0; index < world.BodyCount(); ++index) {
      const size_t number = world.Body(index).entity.index;
      if (number >= _indexOf.size()) _indexOf.resize(number + 1, -1);
      _indexOf[number] = index;
    }
    for (int index = 0; index < world.MovingCount(); ++index) {
      const CollisionBody& body = world.Body(index);
      if (!body.IsDynamic()) continue;
      // Marked without regard to its response, unlike the neighbours below, which are left out if
      // theirs is None.
      _needed[static_cast<size_t>(index)] = 1;
      // Covers the way of this step in any direction: at speed 6 and 1/60 s, the box grows by 0.1
      // + 0.1 = 0.2 on each side.
      const Vec3 reach = Vec3::One() * (kMargin + Length(body.velocity.linear) * seconds);
      world.Overlap({body.bounds.min - reach, body.bounds.max + reach}, body.filter, BodyChoice::All, _near);
      for (const int other : _near)
        if (world.Body(other).material.response != CollisionResponse::None) _needed[static_cast<size_t>(other)] = 1;
    }
    for (const PlacedJoint& placed : joints) {
      const int a = IndexOf(world, placed.joint.bodyA);
      const int b = IndexOf(world, placed.joint.bodyB);
      if (a < 0 || b < 0 || !(world.Body(a).IsDynamic() || world.Body(b).IsDynamic())) continue;
      // Tied bodies are needed however far apart they are, even if nothing can collide with them.
      _needed[static_cast<size_t>(a)] = _needed[static_cast<size_t>(b)] = 1;
    }
  }

  // Returns -1 if the entity has no body. The whole entity is compared, because another one may
  // have the same number. Relies on the table from FindNeeded.
  int IndexOf(const CollisionWorld& world, Entity entity) const {
    const int index = entity.index < _indexOf.size() ? _indexOf[entity.index] : -1;
    return index >= 0 && world.Body(index).entity == entity ? index : -1;
  }

  void RemoveOutdated(const CollisionWorld& world) {
    std::erase_if(_bodies, [&](const std::unique_ptr<BulletBody>& body) {
      const int index = IndexOf(world, body->entity);
      if (index >= 0 && _needed[static_cast<size_t>(index)] && body->Matches(world.Body(index))) return false;
      if (body->rigid.getNumConstraintRefs() > 0) RemoveJoints();
      _world.removeRigidBody(&body->rigid);
      // This pointer doesn't own the body, which is destroyed on return. Clearing it makes Place
      // build a new body for this number.
      _held[body->entity.index] = nullptr;
      return true;
    });
  }

  void Place(const CollisionBody& body, int index, float seconds) {
    if (body.entity.index >= _held.size()) _held.resize(body.entity.index + 1);
    BulletBody*& held = _held[body.entity.index];
    const bool isNew = !held;
    if (isNew) held = _bodies.emplace_back(std::make_unique<BulletBody>(body, index)).get();
    // A kept body may have got another index since the last step, and both `handling` and the
    // results go by it.
    held->index = index;

    held->Place(body, seconds);
    // Bullet calculates the bounds from the transform when a body is added, so the body must have
    // its pose by now.
    if (isNew) _world.addRigidBody(&held->rigid);
  }

  // The library solves joints in the order in which they were added: after any change all are added anew, in order of
  // creation.
  void SyncJoints(std::span<const PlacedJoint> joints) {
    _wanted.clear();
    for (const PlacedJoint& placed : joints) {
      BulletBody* a = Find(placed.joint.bodyA);
      BulletBody* b = Find(placed.joint.bodyB);
      if (a && b && (a->IsDynamic() || b->IsDynamic())) _wanted.push_back({placed, a, b});
    }
    // The comparison includes the order, so a mere change of order also rebuilds the constraints.
    if (_wanted == _joints) return;
    RemoveJoints();
    _joints = _wanted;
    for (const HeldJoint& joint : _joints) {
      _constraints.push_back(MakeConstraint(joint.placed.joint, *joint.a, *joint.b));
      _constraints.back()->setOverrideNumSolverIterations(kJointIterations);
      // Bullet's flag turns collisions between the tied bodies off, hence the negation.
      _world.addConstraint(_constraints.back().get(), !joint.placed.joint.bodiesCollide);
    }
  }

  // Finds only bodies that are in the Bullet world, so SyncJoints has to run after Place.
  BulletBody* Find(Entity entity) const {
    BulletBody* held = entity.index < _held.size() ? _held[entity.index] : nullptr;
    return held && held->entity == entity ? held : nullptr;
  }

  void RemoveJoints() {
    for (const auto& constraint : _constraints) _world.removeConstraint(constraint.get());
    _constraints.clear();
    // Emptied together with the constraints, so that the next SyncJoints sees a difference and
    // ties the wanted joints again.
    _joints.clear();
  }

  btDefaultCollisionConfiguration _configuration;
  btCollisionDispatcher _dispatcher{&_configuration};
  btDbvtBroadphase _broadphase;
  btSequentialImpulseConstraintSolver _solver;
  btDiscreteDynamicsWorld _world{&_dispatcher, &_broadphase, &_solver, &_configuration};
  PairFilter _pairFilter;

  std::vector<std::unique_ptr<BulletBody>> _bodies;
  std::vector<BulletBody*> _held;  // by entity number
  std::vector<HeldJoint> _joints, _wanted;
  std::vector<std::unique_ptr<btTypedConstraint>> _constraints;

  std::vector<uint8_t> _needed;  // by body index
  std::vector<int> _indexOf;     // by entity number
  std::vector<int> _near;
};

// Defined here, like the destructor, because the unique_ptr needs the complete Simulation, which
// the header only declares.
DynamicsSolver::DynamicsSolver() : _simulation(std::make_unique<Simulation>()) {}
DynamicsSolver::~DynamicsSolver() = default;

void DynamicsSolver::Step(const CollisionWorld& world, std::span<const Handling> handling,
                          std::span<const PlacedJoint> joints, Vec3 gravity, int iterations, float seconds) {
  _moved.clear();
  _events.clear();
  const auto moving = world.Moving().Bodies();
  // Without dynamic bodies there is nothing to do, unless Bullet still holds bodies from earlier:
  // then Sync has to run once more to remove them. The results are cleared before, so that a
  // skipped step reports nothing.
  if (_simulation->IsEmpty() && std::none_of(moving.begin(), moving.end(), [](auto& body) { return body.IsDynamic(); }))
    return;
  _simulation->Sync(world, joints, seconds);
  _simulation->Step(handling, gravity, iterations, seconds);
  _simulation->Export(_moved);
  _simulation->Export(_events);
}

}  // namespace engine
