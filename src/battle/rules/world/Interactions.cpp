#include "battle/rules/world/Interactions.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void InteractionSystemGroup::Describe(engine::TypeBuilder<InteractionSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void InteractionSystemGroup::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup");
}

void InteractionCleanSystem::Describe(engine::TypeBuilder<InteractionCleanSystem>& t) {
  t.Base<engine::System>();
}
void InteractionCleanSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").Last();
}

void InteractionCleanSystem::OnCreate() {
  SystemBaseWithCommandBuffer::OnCreate();
  _interactions = NewQuery().All<Interaction>();
}
void InteractionCleanSystem::OnUpdate() {
  Each(_interactions, [this](engine::Entity entity) { Commands().Remove<Interaction>(entity); });
}

}  // namespace battle
