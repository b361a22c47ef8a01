/*
 * Draws the path of each character as line segments joined by dots, and holds a component that
 * logs root motion. AddIfEnabled puts the system into a world only if the config variable is true,
 * so RegisterConfigVars has to run earlier. OnUpdate queues a PrevTranslation for characters that
 * have none, then draws those that have one. Since the addition goes through the command buffer, a
 * character's first segment appears only after the buffer has been played back.
 */
#include "battle/rules/character/MovementDebugDrawSystem.h"

#include "battle/rules/state/CharacterState.h"
#include "core/config/ConfigVarManager.h"
#include "engine/anim/Animator.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/render/DebugLine.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("OnAnimatorMoveFakeHandler");
core::ConfigVar* _movementDebugDrawEnabled;

// The end of the last segment drawn. Its presence also moves a character from the _new query to
// _drawn.
struct PrevTranslation {
  engine::Vec3 Value;
};

}  // namespace

void MovementDebugDrawSystem::Describe(engine::TypeBuilder<MovementDebugDrawSystem>& t) {
  t.Base<engine::System>();
}
void MovementDebugDrawSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").ByHand().Requires<net::GlobalGameTime>();
}
void MovementDebugDrawSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_movementDebugDrawEnabled, {"character.movement_debug_draw_enable", "false",
                                                     "Enable projectile trajectory debug draw in editor"});
}

void MovementDebugDrawSystem::AddIfEnabled(engine::World& world) {
  if (_movementDebugDrawEnabled->BoolValue())
    world.GetOrCreate<net::AfterPredictionSystemGroup>().Append(world.GetOrCreate<MovementDebugDrawSystem>());
}

void MovementDebugDrawSystem::OnCreate() {
  _new = NewQuery().All<engine::Position, CharacterBase>().None<PrevTranslation>();
  _drawn = NewQuery().All<engine::Position, PrevTranslation>();
}

void MovementDebugDrawSystem::OnUpdate() {
  constexpr float kSeconds = 5;
  const engine::World& world = GetWorld();
  const bool isClient = world.IsClient();
  // Marks ticks 10 and 15 but not 11 to 14. Client and server both go by the tick number, so their
  // marks can be matched.
  const bool isMarked = GetWorld().Single<net::GlobalGameTime>()->Time.Tick % 5 == 0;
  const engine::Color line = isClient ? engine::Color{0, 1, 0, 1} : engine::Color{0, 0, 1, 1};
  const engine::Color mark = isClient ? engine::Color{1, 0.92156863f, 0.015686275f, 1} : engine::Color{1, 0, 1, 1};
  Each(_new, [&](Entity character) {
    // Queued, because adding a component at once would change the query's result while it is being
    // walked.
    Commands().Add(character, PrevTranslation{world.Get<engine::Position>(character)->value});
  });
  Each(_drawn, [&](Entity character) {
    const engine::Vec3 position = world.Get<engine::Position>(character)->value;
    engine::Vec3& previous = GetWorld().Get<PrevTranslation>(character)->Value;
    engine::DrawDebugLine(previous, position, line, kSeconds);
    engine::DrawDebugSphere(position, isMarked ? 0.03f : 0.02f, isMarked ? mark : line, kSeconds);
    // Written through the reference into the component, so the next segment starts where this one
    // ends.
    previous = position;
  });
}

void OnAnimatorMoveFakeHandler::Describe(engine::TypeBuilder<OnAnimatorMoveFakeHandler>& t) {
  t.Base<Component>();
}

// Returns true with or without an animator; only the log entry depends on one.
bool OnAnimatorMoveFakeHandler::OnRootMotion() {
  const auto* animator = Find<engine::Animator>();
  if (!animator) return true;
  const engine::FrameClock& clock = engine::FrameClock::Get();
  const engine::Vec3 move = animator->DeltaPosition(), position = GetTransform().Position();
  kLog.Info("Time: {Time} delta {Delta} deltaMove {X} {Y} {Z} trans {PositionX} {PositionY} {PositionZ}",
            clock.SinceSceneLoad(), clock.Delta(), move.x, move.y, move.z, position.x, position.y, position.z);
  return true;
}

}  // namespace battle
