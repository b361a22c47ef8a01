#pragma once

#include <functional>
#include <optional>

#include "engine/math/Types.h"
#include "engine/render/CullingGroup.h"
#include "engine/scene/Component.h"

namespace battle {

class ScriptableCullingGroup;

// A sphere around something that may cost less while it is far away or out of sight. IScriptableCullingManager puts it
// into its culling group, which it leaves by itself when it ends.
class ScriptableLodGroup {
 public:
  ScriptableLodGroup() = default;
  ScriptableLodGroup(const ScriptableLodGroup&) = delete;
  ScriptableLodGroup& operator=(const ScriptableLodGroup&) = delete;
  ~ScriptableLodGroup() { RemoveFromScriptableCullingGroup(); }

  std::function<void(const engine::CullingEvent&)> OnCullingStateChanged;  // may be empty
  int32_t GroupId = 0;
  engine::Ref<engine::Transform> Transform;  // what it follows; null: nothing
  engine::Vec3 Offset;                       // from there, along the axes of the world
  engine::Vec3 Position;                     // of the centre, in the world
  float Radius = 1;

  void RefreshPosition();
  void RemoveFromScriptableCullingGroup();

 private:
  friend class ScriptableCullingGroup;

  ScriptableCullingGroup* _scriptableCullingGroup = nullptr;
  size_t _boundingIndex = 0;  // its place there
};

// Has the sphere of its object watched, for the components beside it that react.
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
