#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/scene/Component.h"

namespace battle {

// Gives its object the number by which design data names it, and says who can use it: everyone, or those of whom quests
// want it. Stands beside an InteractiveObjectAuthoring.
class ActiveObjectOnSceneAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(ActiveObjectOnSceneAuthoring)
  bool IsActiveOnStartAndForEveryone() const { return _isActiveOnStartAndForEveryone; }
  void Convert(engine::ConvertContext& context) override;

 private:
  core::UniqueId _templateId;
  int32_t _objectId = 0;
  bool _isActiveOnStartAndForEveryone = false;
  bool _continuousInteraction = false;  // has to be held
  float _continuousInteractionDuration = 0;
  bool _isActiveWithItemCarrying = false;
  core::UniqueId _activateItemTemplateId;
};

}  // namespace battle
