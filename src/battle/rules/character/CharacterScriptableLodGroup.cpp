/*
 * Turns culling events into savings on a character's figure. Each event is checked against
 * separate conditions for meshes, sounds, effects, weapon animators and the body's animator, and
 * the results are applied at once. The animator's mode is also shaped from outside through the
 * base and the overriding mode, which are kept as fields and read again at the next event. A
 * change to the base mode therefore waits for that event, while a new override reaches the
 * animator directly.
 */
#include "battle/rules/character/CharacterScriptableLodGroup.h"

#include "battle/stage/culling/ScriptableLodGroup.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "engine/render/Renderer.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::AnimatorCulling;

void CharacterScriptableLodGroup::Describe(engine::TypeBuilder<CharacterScriptableLodGroup>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject);
  // OnCreate dereferences this sibling without a check, so the object must have one.
  t.Mark(engine::Requires::kSiblings, {&ScriptableLodGroupBehaviour::StaticType()});
  t.Field("_meshVisibilityCullingCondition", &CharacterScriptableLodGroup::_meshVisibilityCullingCondition);
  t.Field("_embeddedRenderers", &CharacterScriptableLodGroup::_embeddedRenderers);
  t.Field("_soundFxCullingCondition", &CharacterScriptableLodGroup::_soundFxCullingCondition);
  t.Field("_footOnGround", &CharacterScriptableLodGroup::_footOnGround);
  t.Field("_speedCalculator", &CharacterScriptableLodGroup::_speedCalculator);
  t.Field("_visualFxLodZeroCullingCondition", &CharacterScriptableLodGroup::_visualFxLodZeroCullingCondition);
  t.Field("_visualFxLodOneCullingCondition", &CharacterScriptableLodGroup::_visualFxLodOneCullingCondition);
  t.Field("_visualFxLodTwoCullingCondition", &CharacterScriptableLodGroup::_visualFxLodTwoCullingCondition);
  t.Field("_weaponAnimatorCullingCondition", &CharacterScriptableLodGroup::_weaponAnimatorCullingCondition);
  t.Field("_animatorAlwaysAnimateCullingCondition",
          &CharacterScriptableLodGroup::_animatorAlwaysAnimateCullingCondition);
  t.Field("_animatorEnabledCullingCondition", &CharacterScriptableLodGroup::_animatorEnabledCullingCondition);
  t.Field("_animator", &CharacterScriptableLodGroup::_animator);
  t.Field("_baseCullingMode", &CharacterScriptableLodGroup::_baseCullingMode);
}

void CharacterScriptableLodGroup::SetAnimatorOverridenCullingMode(std::optional<AnimatorCulling> mode) {
  // Callers may repeat the same mode in each update; only a change goes further.
  if (std::exchange(_overridenCullingMode, mode) == mode) return;
  engine::Animator* animator = _animator.Get();
  // Without a mode there is nothing to apply yet: the animator keeps its present mode until the
  // next culling event falls back to the base mode.
  if (!mode || !animator) return;
  animator->SetCullingMode(*mode);
  // A culling event may have switched the animator off, and a disabled animator wouldn't animate
  // in any mode. Code that has taken over the bones keeps precedence.
  if (*mode == AnimatorCulling::AlwaysAnimate && !_isAnimatorDisabledForcibly) animator->SetEnabled(true);
}

void CharacterScriptableLodGroup::OnCreate() {
  Find<ScriptableLodGroupBehaviour>()->OnCullingStateChanged().Add(
      this, [this](const engine::CullingEvent& event) { OnCullingStateChanged(event); });
}

// Conditions are tested from LodZero on, so if both the first and the second hold, the result is
// LodZero. If none holds, the effects are culled.
VisualFxLodGroup CharacterScriptableLodGroup::GetVisualFxLodGroup(const engine::CullingEvent& event) const {
  return _visualFxLodZeroCullingCondition.Check(event)  ? VisualFxLodGroup::LodZero
         : _visualFxLodOneCullingCondition.Check(event) ? VisualFxLodGroup::LodOne
         : _visualFxLodTwoCullingCondition.Check(event) ? VisualFxLodGroup::LodTwo
                                                        : VisualFxLodGroup::Culled;
}

void CharacterScriptableLodGroup::OnCullingStateChanged(const engine::CullingEvent& event) {
  const bool isVisible = _meshVisibilityCullingCondition.Check(event);
  for (const auto& renderer : _embeddedRenderers)
    if (renderer) renderer->SetEnabled(isVisible);
  if (auto* clothes = Find<EquipmentVisualController>()) clothes->SetAttachmentsVisible(isVisible);
  if (auto* weapons = Find<WeaponAttachController>()) {
    weapons->SetWeaponsVisible(isVisible);
    weapons->SetVisualFxLodGroup(GetVisualFxLodGroup(event));
    weapons->SetWeaponsAnimatorEnabled(_weaponAnimatorCullingCondition.Check(event));
  }
  const bool isHeard = _soundFxCullingCondition.Check(event);
  for (engine::Component* steps : {_footOnGround.Get(), _speedCalculator.Get()})
    if (steps) steps->SetEnabled(isHeard);

  engine::Animator* animator = _animator.Get();
  // Stands after the meshes, weapons and sounds, so a figure without an animator still gets those
  // savings.
  if (!animator) return;
  // The event's own condition ranks first, then the override, then the base mode. With
  // CullCompletely as base and CullUpdateTransforms as override, the override wins unless the
  // condition demands AlwaysAnimate.
  const AnimatorCulling mode = _animatorAlwaysAnimateCullingCondition.Check(event)
                                   ? AnimatorCulling::AlwaysAnimate
                                   : _overridenCullingMode.value_or(_baseCullingMode);
  animator->SetCullingMode(mode);
  // AlwaysAnimate keeps the animator on even where the enabling condition fails; otherwise the
  // mode would have no effect. The forcible switch beats both.
  animator->SetEnabled(!_isAnimatorDisabledForcibly &&
                       (_animatorEnabledCullingCondition.Check(event) || mode == AnimatorCulling::AlwaysAnimate));
}

}  // namespace battle
