#pragma once

#include <memory>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class TreeBuilder;

// A scene as it comes out of its file: built, but not active yet. The scene takes the objects over and keeps this for
// what they refer to.
class SceneFile final : public Asset {
 public:
  ENGINE_TYPE(SceneFile)
  SceneFile();
  ~SceneFile() override;

  // Once.
  std::vector<std::unique_ptr<SceneObject>> TakeRoots() const { return std::move(_roots); }

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;

 private:
  std::unique_ptr<TreeBuilder> _build;  // while it is loaded
  mutable std::vector<std::unique_ptr<SceneObject>> _roots;
};

}  // namespace engine
