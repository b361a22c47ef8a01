#pragma once

#include <optional>
#include <vector>

#include "battle/stage/culling/CullingCondition.h"
#include "engine/anim/Animator.h"
#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}

namespace battle {

// Has a character's figure do only as much as can be seen of it, as its ScriptableLodGroupBehaviour reports.
class CharacterScriptableLodGroup final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterScriptableLodGroup)

  // What the animator saves while the figure is out of sight. That of the second one counts while it is set.
  void SetAnimatorBaseCullingMode(engine::AnimatorCulling mode) { _baseCullingMode = mode; }
  void SetAnimatorOverridenCullingMode(std::optional<engine::AnimatorCulling> mode);
  // For whoever moves the bones himself: until it is called with false, the animator stays off once he has disabled it.
  void SetAnimatorDisabledForcibly(bool disabled) { _isAnimatorDisabledForcibly = disabled; }

  void OnCreate() override;

 private:
  void OnCullingStateChanged(const engine::CullingEvent& event);

  CullingCondition _meshVisibilityCullingCondition;
  std::vector<engine::Ref<engine::Renderer>> _embeddedRenderers;
  CullingCondition _animatorAlwaysAnimateCullingCondition;
  CullingCondition _animatorEnabledCullingCondition;
  engine::Ref<engine::Animator> _animator;
  engine::AnimatorCulling _baseCullingMode = engine::AnimatorCulling::CullUpdateTransforms;
  std::optional<engine::AnimatorCulling> _overridenCullingMode;
  bool _isAnimatorDisabledForcibly = false;
};

}  // namespace battle
