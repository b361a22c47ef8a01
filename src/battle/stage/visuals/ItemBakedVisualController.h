#pragma once

#include <vector>

#include "engine/math/Rotation.h"
#include "engine/scene/Component.h"
#include "engine/scene/TemplateReader.h"
#include "engine/scene/Transform.h"

namespace battle {

// The stored poses of an item that lies on the ground.
class ItemBakedVisualAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(ItemBakedVisualAsset)

  // One pose: a position and a rotation for each of the transforms, in their order.
  struct BakedData {
    ENGINE_RECORD(BakedData)
    std::vector<engine::Vec3> Position;
    std::vector<engine::Quat> Rotation;
  };

  std::vector<BakedData> Data;
};

// Applies one of the stored poses to a model with several parts.
class ItemBakedVisualController final : public engine::Component {
 public:
  ENGINE_TYPE(ItemBakedVisualController)
  int BakedCount() const { return _bakedVisualAsset ? static_cast<int>(_bakedVisualAsset->Data.size()) : 0; }
  // Returns false, without any change, if there is no such pose or if the pose is for another model.
  bool Apply(int index);

 private:
  std::vector<engine::Ref<engine::Transform>> _bakingTransforms;
  engine::Ref<engine::Transform> _rootBone;  // for the tool that makes the poses
  engine::AssetRef<ItemBakedVisualAsset> _bakedVisualAsset;
};

}  // namespace battle
