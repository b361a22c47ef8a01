#pragma once

#include <string>
#include <vector>

#include "engine/anim/Animator.h"
#include "engine/scene/Template.h"

namespace battle {

// On a character's figure: shows a tool in the hand that heals, while the animator heals a part of the body. The clips
// say which hand. Characters in raids have the tool as their item in use, so there this component is disabled.
class CharacterMultitoolPresentationController final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterMultitoolPresentationController)

  enum class HolderType : int32_t { LeftHand = 0, RightHand = 1 };

  engine::Transform* GetHolderTransform(HolderType type) const;  // null when the figure has no such hand
  void OnHealAnimationEvent(int32_t handId);                     // raised by the clips

  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDestroy() override;

 private:
  void SetMultitoolHandHolder(engine::Transform* holder);  // null hides the tool

  engine::Ref<engine::Animator> _animator;
  std::string _healingBodyPartIdPropertyName;  // of the animator; negative while nothing is healed
  engine::AssetRef<engine::Template> _multitoolTemplate;
  std::vector<engine::Ref<engine::Transform>> _handHolders;  // by HolderType
  engine::Ref<engine::SceneObject> _multitoolPresentation;
  int32_t _healingBodyPartIdProperty = 0;
};

}  // namespace battle
