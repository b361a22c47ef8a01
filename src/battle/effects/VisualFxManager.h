/*
 * Keeps templates by address and running effects by handle, apart from each other, so destroying
 * an effect leaves its template for the next one.
 */
#pragma once

#include <unordered_map>

#include "battle/effects/IVisualFxManager.h"
#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"
#include "engine/tasks/TaskOwner.h"

namespace battle {

// Shows each effect by an object of its own, until it is destroyed.
class VisualFxManager final : public IVisualFxManager, public engine::TaskOwner {
 public:
  VisualFxManager() = default;
  ~VisualFxManager() override;

  engine::Task<bool> Prepare(std::string assetAddress) override;
  core::Handle Spawn(const std::string& assetAddress, engine::Vec3 position, const engine::Quat& rotation) override;
  void Destroy(core::Handle handle) override;
  engine::SceneObject* FindInstance(core::Handle handle) const override;

 private:
  // Entries aren't removed while the manager lives: Prepare holds a reference to one across its
  // wait.
  std::unordered_map<std::string, engine::AssetHandle<engine::Template>> _assetHandles;
  std::unordered_map<core::Handle, engine::Ref<engine::SceneObject>> _activeFxs;
  // Counted up before use, so the first effect gets 1.
  int32_t _activeFxIndex = 0;
};

}  // namespace battle
