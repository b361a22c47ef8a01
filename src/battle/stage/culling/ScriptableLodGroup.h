#pragma once

#include <functional>
#include <optional>

#include "engine/math/Types.h"
#include "engine/render/CullingGroup.h"
#include "engine/scene/Component.h"

namespace battle {

class ScriptableCullingGroup;

// A sphere around an object that saves work while it is far away or out of sight. IScriptableCullingManager adds the
// sphere to its culling group; the destructor removes it.
class ScriptableLodGroup {
 public:
  ScriptableLodGroup() = default;
  ScriptableLodGroup(const ScriptableLodGroup&) = delete;
  ScriptableLodGroup& operator=(const ScriptableLodGroup&) = delete;
  ~ScriptableLodGroup() { RemoveFromScriptableCullingGroup(); }

  std::function<void(const engine::CullingEvent&)> OnCullingStateChanged;  // may be empty
  int32_t GroupId = 0;
  engine::Ref<engine::Transform> Transform;  // the object that the sphere follows; null: none
  engine::Vec3 Offset;                       // from Transform, along the axes of the world
  engine::Vec3 Position;                     // the sphere's centre in world space
  float Radius = 1;

  void RefreshPosition();
  void RemoveFromScriptableCullingGroup();

 private:
  friend class ScriptableCullingGroup;

  ScriptableCullingGroup* _scriptableCullingGroup = nullptr;
  size_t _boundingIndex = 0;  // the index in _scriptableCullingGroup
};

// Adds the sphere of its object to a culling group, for components beside it that react to the sphere's state.
class ScriptableLodGroupBehaviour final : public engine::Component {
 public:
  ENGINE_TYPE(ScriptableLodGroupBehaviour)

  engine::HandlerList<const engine::CullingEvent&>& OnCullingStateChanged() { return _onCullingStateChanged; }
  ScriptableLodGroup& GetOrInitializeScriptableLodGroup();

 private:
  engine::Vec3 _boundingSphereOffset;
  float _boundingSphereRadius = 1;
  int32_t _groupId = 0;
  engine::HandlerList<const engine::CullingEvent&> _onCullingStateChanged;
  std::optional<ScriptableLodGroup> _scriptableLodGroup;
};

}  // namespace battle
