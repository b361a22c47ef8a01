#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace battle {

// Shows and hides effects of its object by their index. Unknown indexes do nothing.
class VisualFxController final : public engine::Component {
 public:
  ENGINE_TYPE(VisualFxController)

  void Play(int32_t index);
  void Stop(int32_t index);
  void StopOnDeath();

  // For the events of clips.
  void OnAnimationPlayVisual(int32_t index) { Play(index); }
  void OnAnimationStopVisual(int32_t index) { Stop(index); }

 private:
  struct VisualFx {
    ENGINE_RECORD(VisualFx)
    engine::Ref<engine::SceneObject> Visual;  // switched by its EffectStateAnimation, or else activated
    bool StopOnDeath = false;
    bool AlwaysIdentityOrientation = false;  // doesn't turn with the object
  };

  engine::SceneObject* FindVisual(int32_t index) const;

  std::vector<VisualFx> _visuals;
};

}  // namespace battle
