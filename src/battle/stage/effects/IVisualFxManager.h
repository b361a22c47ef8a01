#pragma once

#include <optional>
#include <string>

#include "battle/stage/effects/PositionProviders.h"
#include "core/values/Handle.h"
#include "engine/math/Types.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Task.h"

namespace battle {

// Shows visual effects that belong to no entity. Each effect is a template that has to be prepared before, and is named
// by the template itself or by the address of its asset.
class IVisualFxManager {
 public:
  virtual ~IVisualFxManager() = default;

  // The position of the viewer: if there are too many effects, the nearest ones are shown. Null: none.
  virtual void SetTarget(PositionProviderPtr target) = 0;

  // `count` is the number of effects that are visible at the same time; by default that of the template's
  // PoolableObjectConfiguration. The template has to outlive the manager.
  virtual void Prepare(const engine::SceneObject& effectTemplate, std::optional<uint32_t> count = {}) = 0;
  // Loads the template, unless it is loaded. False when that fails.
  virtual engine::Task<bool> Prepare(std::string assetAddress, std::optional<uint32_t> count = {}) = 0;
  // True as soon as the preparation has begun, also when it has failed.
  virtual bool IsAssetPrepared(const std::string& assetAddress) const = 0;

  // Returns Handle::Null for a template that wasn't prepared.
  virtual core::Handle Spawn(const engine::SceneObject& effectTemplate, const engine::Pose& pose) = 0;
  // Shows the effect as a child of the parent.
  virtual core::Handle Spawn(const engine::SceneObject& effectTemplate, engine::SceneObject& parent,
                             const engine::Pose& localPose = {}) = 0;
  core::Handle Spawn(const std::string& assetAddress, const engine::Pose& pose) {
    const engine::SceneObject* effectTemplate = FindTemplate(assetAddress);
    return effectTemplate ? Spawn(*effectTemplate, pose) : core::Handle::Null;
  }
  core::Handle Spawn(const std::string& assetAddress, engine::SceneObject& parent, const engine::Pose& localPose = {}) {
    const engine::SceneObject* effectTemplate = FindTemplate(assetAddress);
    return effectTemplate ? Spawn(*effectTemplate, parent, localPose) : core::Handle::Null;
  }
  virtual void Destroy(core::Handle handle) = 0;

  // The object that shows the effect; null when the effect isn't visible.
  virtual engine::SceneObject* FindInstance(core::Handle handle) const = 0;
  template <class T>
  T* TryGetComponent(core::Handle handle) const {
    const engine::SceneObject* instance = FindInstance(handle);
    return instance ? instance->Find<T>() : nullptr;
  }
  template <class T>
  T* TryGetComponentInChildren(core::Handle handle) const {
    const engine::SceneObject* instance = FindInstance(handle);
    return instance ? instance->FindBelow<T>() : nullptr;
  }

 private:
  // Null for an asset that isn't loaded.
  virtual const engine::SceneObject* FindTemplate(const std::string& assetAddress) const = 0;
};

// Does nothing: for worlds that draw nothing.
class NullVisualFxManager final : public IVisualFxManager {
 public:
  void SetTarget(PositionProviderPtr) override {}
  void Prepare(const engine::SceneObject&, std::optional<uint32_t>) override {}
  engine::Task<bool> Prepare(std::string, std::optional<uint32_t>) override { co_return false; }
  bool IsAssetPrepared(const std::string&) const override { return false; }
  core::Handle Spawn(const engine::SceneObject&, const engine::Pose&) override { return core::Handle::Null; }
  core::Handle Spawn(const engine::SceneObject&, engine::SceneObject&, const engine::Pose&) override {
    return core::Handle::Null;
  }
  void Destroy(core::Handle) override {}
  engine::SceneObject* FindInstance(core::Handle) const override { return nullptr; }

 private:
  const engine::SceneObject* FindTemplate(const std::string&) const override { return nullptr; }
};

}  // namespace battle
