#pragma once

#include <vector>

#include "battle/stage/culling/CullingCondition.h"
#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}

namespace battle {

// Shows parts of its object only under the conditions that each group of them has. The sphere that counts is that of
// the ScriptableLodGroupBehaviour beside it.
class RenderersScriptableLodGroupBehaviour final : public engine::Component {
 public:
  ENGINE_TYPE(RenderersScriptableLodGroupBehaviour)
  void OnCreate() override;

 private:
  struct RenderersGroup {
    ENGINE_RECORD(RenderersGroup)
    void OnCullingStateChanged(const engine::CullingEvent& event);

    CullingCondition VisibilityCondition;
    bool CheckAdditionalCondition = false;  // then one of the two is enough
    CullingCondition AdditionalVisibilityCondition;
    std::vector<engine::Ref<engine::Renderer>> Renderers;
    std::vector<engine::Ref<engine::SceneObject>> SceneObjects;
    bool RenderersEnabled = true;  // as they are now
  };

  std::vector<RenderersGroup> _rendererGroups;
};

}  // namespace battle
