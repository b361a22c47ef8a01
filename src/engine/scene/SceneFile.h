#pragma once

#include <memory>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class TreeBuilder;

// A scene that was loaded from its file but isn't active yet. The Scene takes over the objects, and keeps this asset
// for the assets that they use.
class SceneFile final : public Asset {
 public:
  ENGINE_TYPE(SceneFile)
  SceneFile();
  ~SceneFile() override;

  // May only be called once.
  std::vector<std::unique_ptr<SceneObject>> TakeRoots() const { return std::move(_roots); }

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;

 private:
  std::unique_ptr<TreeBuilder> _build;  // only set while the file is loaded
  mutable std::vector<std::unique_ptr<SceneObject>> _roots;
};

}  // namespace engine
