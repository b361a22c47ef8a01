#include "battle/rules/character/CharacterPresentationUpdateSystem.h"

#include "battle/rules/character/CharacterScriptableLodGroup.h"
#include "battle/rules/character/CharacterState.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::AnimatorCulling;
using Figure = engine::Ref<engine::Transform>;

static core::ConfigVar* _useAnimatorCullCompletely;

void CharacterPresentationUpdateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_useAnimatorCullCompletely, {"character.use_animator_cull_completely", "false",
                                                      "Use CullCompletely mode for non-player characters"});
}

void CharacterPresentationUpdateSystem::Describe(engine::TypeBuilder<CharacterPresentationUpdateSystem>& t) {
  t.Base<engine::System>();
}
void CharacterPresentationUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).Requires<net::GlobalGameTime>();
  p.Before("SimpleMeshRendererSystem");
}

void CharacterPresentationUpdateSystem::OnCreate() {
  _otherCharacters = NewQuery().All<CharacterState, Figure>().None<net::UnderPlayerControlTag>();
}

void CharacterPresentationUpdateSystem::OnUpdate() {
  const net::GameTime& time = GetWorld().Single<net::GlobalGameTime>()->Time;
  const auto baseMode =
      _useAnimatorCullCompletely->BoolValue() ? AnimatorCulling::CullCompletely : AnimatorCulling::CullUpdateTransforms;
  Each(_otherCharacters, [&](engine::Entity character) {
    const engine::Transform* figure = GetWorld().Get<Figure>(character)->Get();
    auto* lodGroup = figure ? figure->Find<CharacterScriptableLodGroup>() : nullptr;
    if (!lodGroup) return;
    lodGroup->SetAnimatorBaseCullingMode(baseMode);
    const CharacterState& state = *GetWorld().Get<CharacterState>(character);
    if (time.DurationSinceTick(state.ActionStartTick) <= state.ActionDuration) return;
    // Whoever works on something goes on with it while nobody looks.
    const bool isWorking = state.Action == CharacterBase::Action::BeforeContinuousOperation ||
                           state.Action == CharacterBase::Action::PerformingContinuousOperation;
    lodGroup->SetAnimatorOverridenCullingMode(isWorking ? std::optional(AnimatorCulling::CullUpdateTransforms)
                                                        : std::nullopt);
  });
}

}  // namespace battle
