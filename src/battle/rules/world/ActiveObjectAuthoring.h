#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/scene/Component.h"

namespace battle {

// Gives its object the id that design data uses for it, and says which players can use it: all, or only those whose
// quests need it. Belongs beside an InteractiveObjectAuthoring.
class ActiveObjectOnSceneAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(ActiveObjectOnSceneAuthoring)
  int32_t ObjectId() const { return _objectId; }
  bool IsActiveOnStartAndForEveryone() const { return _isActiveOnStartAndForEveryone; }
  void Convert(engine::ConvertContext& context) override;

 private:
  struct ActivateRequirements {
    ENGINE_RECORD(ActivateRequirements)
    core::UniqueId ItemTemplateId;
  };

  core::UniqueId _templateId;
  int32_t _objectId = 0;
  bool _isActiveOnStartAndForEveryone = false;
  bool _continuousInteraction = false;  // the player has to hold the button
  float _continuousInteractionDuration = 0;
  bool _highlightable = false;  // outlined while the player can use it
  bool _supportTargetHighlight = false;
  bool _isActiveWithItemCarrying = false;
  ActivateRequirements _activateRequirements;
};

}  // namespace battle
