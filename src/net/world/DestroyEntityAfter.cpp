/*
 * Counts down the seconds left on each marked entity by the world's time step, and requests its
 * destruction once they fall below zero.
 */
#include "net/world/DestroyEntityAfter.h"

#include "engine/types/TypeBuilder.h"

namespace net {

void DestroyEntityAfter::Describe(engine::TypeBuilder<DestroyEntityAfter>& t) {
  t.Field("Duration", &DestroyEntityAfter::Duration);
}

void DestroyEntityAfterSystem::Describe(engine::TypeBuilder<DestroyEntityAfterSystem>& t) {
  t.Base<engine::System>();
}

void DestroyEntityAfterSystem::OnCreate() {
  _entities = NewQuery().All<DestroyEntityAfter>();
}

void DestroyEntityAfterSystem::OnUpdate() {
  Each(_entities, [this](engine::Entity entity) {
    float& duration = GetWorld().Get<DestroyEntityAfter>(entity)->Duration;
    duration -= GetWorld().Time().delta;
    // The test is strict: with 0.5 left and steps of 0.25, the second step gives 0 and the entity
    // stays until the third. Destruction goes through the command buffer, so the entities don't
    // change while Each walks over them.
    if (duration < 0) Commands().Destroy(entity);
  });
}

}  // namespace net
