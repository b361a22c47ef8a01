#pragma once

#include <optional>
#include <vector>

#include "battle/stage/culling/CullingCondition.h"
#include "battle/stage/effects/VisualFxLodGroup.h"
#include "engine/anim/Animator.h"
#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}

namespace battle {

// Saves work on a character's figure, by how much of it can be seen; its ScriptableLodGroupBehaviour reports that.
class CharacterScriptableLodGroup final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterScriptableLodGroup)

  // How much work the animator skips while the figure is out of sight. An overriding mode replaces the base mode.
  void SetAnimatorBaseCullingMode(engine::AnimatorCulling mode) { _baseCullingMode = mode; }
  void SetAnimatorOverridenCullingMode(std::optional<engine::AnimatorCulling> mode);
  // For code that moves the bones itself: with true, the animator stays off once that code has disabled it.
  void SetAnimatorDisabledForcibly(bool disabled) { _isAnimatorDisabledForcibly = disabled; }

  void OnCreate() override;

 private:
  void OnCullingStateChanged(const engine::CullingEvent& event);
  VisualFxLodGroup GetVisualFxLodGroup(const engine::CullingEvent& event) const;

  CullingCondition _meshVisibilityCullingCondition;
  std::vector<engine::Ref<engine::Renderer>> _embeddedRenderers;  // those that aren't clothes or weapons
  CullingCondition _soundFxCullingCondition;
  engine::Ref<engine::Component> _footOnGround;  // these two are for the sounds of steps
  engine::Ref<engine::Component> _speedCalculator;
  CullingCondition _visualFxLodZeroCullingCondition;  // the first of these three that is true decides on the effects
  CullingCondition _visualFxLodOneCullingCondition;
  CullingCondition _visualFxLodTwoCullingCondition;
  CullingCondition _weaponAnimatorCullingCondition;
  CullingCondition _animatorAlwaysAnimateCullingCondition;
  CullingCondition _animatorEnabledCullingCondition;
  engine::Ref<engine::Animator> _animator;
  engine::AnimatorCulling _baseCullingMode = engine::AnimatorCulling::CullUpdateTransforms;
  std::optional<engine::AnimatorCulling> _overridenCullingMode;
  bool _isAnimatorDisabledForcibly = false;
};

}  // namespace battle
