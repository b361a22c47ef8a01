#pragma once

#include <vector>

#include "battle/stage/culling/CullingCondition.h"
#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}

namespace battle {

// Shows groups of renderers only while the group's condition is true. The conditions are checked for the sphere of the
// ScriptableLodGroupBehaviour beside this component.
class RenderersScriptableLodGroupBehaviour final : public engine::Component {
 public:
  ENGINE_TYPE(RenderersScriptableLodGroupBehaviour)
  void OnCreate() override;

 private:
  struct RenderersGroup {
    ENGINE_RECORD(RenderersGroup)
    void OnCullingStateChanged(const engine::CullingEvent& event);

    CullingCondition VisibilityCondition;
    bool CheckAdditionalCondition = false;  // with true, one of the two conditions is enough
    CullingCondition AdditionalVisibilityCondition;
    std::vector<engine::Ref<engine::Renderer>> Renderers;
    std::vector<engine::Ref<engine::SceneObject>> SceneObjects;
    bool RenderersEnabled = true;  // the current state
  };

  std::vector<RenderersGroup> _rendererGroups;
};

}  // namespace battle
