/*
 * Systems that react to the Interaction component and then remove it. On clients,
 * InteractionAnimationSystem sets a trigger on the animators of used objects.
 * InteractionCleanSystem is placed last in InteractionSystemGroup, so a system that reads the
 * component has to run before it.
 */
#include "battle/rules/world/Interactions.h"

#include "battle/stage/animation/AnimatorLink.h"
#include "engine/anim/Animator.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void InteractionSystemGroup::Describe(engine::TypeBuilder<InteractionSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void InteractionSystemGroup::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup");
}

void InteractionAnimationSystem::Describe(engine::TypeBuilder<InteractionAnimationSystem>& t) {
  t.Base<engine::System>();
}
void InteractionAnimationSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(engine::WorldKind::Client);
}

void InteractionAnimationSystem::OnCreate() {
  _interactions = NewQuery().All<Interaction, AnimatorLink>();
}
void InteractionAnimationSystem::OnUpdate() {
  // Hashed once, on the first update, and then reused.
  static const int32_t kInteraction = Utils::StringToHash("Interaction");
  Each(_interactions, [this](engine::Entity entity) {
    // An AnimatorLink may hold no animator; such an object is skipped.
    if (engine::Animator* animator = GetWorld().Get<AnimatorLink>(entity)->Animator.Get())
      animator->SetTrigger(kInteraction);
  });
}

void InteractionCleanSystem::Describe(engine::TypeBuilder<InteractionCleanSystem>& t) {
  t.Base<engine::System>();
}
void InteractionCleanSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").Last();
}

void InteractionCleanSystem::OnCreate() {
  _interactions = NewQuery().All<Interaction>();
}
void InteractionCleanSystem::OnUpdate() {
  // Recorded as a command instead of done at once, so that the entities don't change while the
  // query goes over them.
  Each(_interactions, [this](engine::Entity entity) { Commands().Remove<Interaction>(entity); });
}

}  // namespace battle
