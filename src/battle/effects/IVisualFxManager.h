#pragma once

#include <string>

#include "battle/effects/PositionProviders.h"
#include "core/values/Handle.h"
#include "engine/math/Types.h"
#include "engine/tasks/Task.h"

namespace engine {
class SceneObject;
}

namespace battle {

// Effects that belong to no entity. They are named by the address of their asset.
class IVisualFxManager {
 public:
  virtual ~IVisualFxManager() = default;

  // Who sees them: of effects that there are too many of, those near him are shown. Null: nobody.
  virtual void SetTarget(PositionProviderPtr target) = 0;
  // Loads it, unless it is there. False when that fails.
  virtual engine::Task<bool> Prepare(std::string assetAddress) = 0;
  // Handle::Null for what isn't prepared.
  virtual core::Handle Spawn(const std::string& assetAddress, const engine::Pose& pose) = 0;
  // Goes where the parent goes; the pose is that within it.
  virtual core::Handle Spawn(const std::string& assetAddress, engine::SceneObject& parent,
                             const engine::Pose& localPose) = 0;
  virtual void Destroy(core::Handle handle) = 0;
  // What shows the effect; null when nothing does.
  virtual engine::SceneObject* FindInstance(core::Handle handle) const = 0;
};

// Where nobody sees them.
class NullVisualFxManager final : public IVisualFxManager {
 public:
  void SetTarget(PositionProviderPtr) override {}
  engine::Task<bool> Prepare(std::string) override { co_return false; }
  core::Handle Spawn(const std::string&, const engine::Pose&) override { return core::Handle::Null; }
  core::Handle Spawn(const std::string&, engine::SceneObject&, const engine::Pose&) override {
    return core::Handle::Null;
  }
  void Destroy(core::Handle) override {}
  engine::SceneObject* FindInstance(core::Handle) const override { return nullptr; }
};

}  // namespace battle
