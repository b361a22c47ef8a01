#pragma once

#include <vector>

#include "engine/math/Rotation.h"
#include "engine/scene/Component.h"
#include "engine/scene/TemplateReader.h"
#include "engine/scene/Transform.h"

namespace battle {

// Poses in which a thing can lie about.
class ItemBakedVisualAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(ItemBakedVisualAsset)

  // For each of the transforms that take part, in their order.
  struct BakedData {
    ENGINE_RECORD(BakedData)
    std::vector<engine::Vec3> Position;
    std::vector<engine::Quat> Rotation;
  };

  std::vector<BakedData> Data;
};

// Gives a model with several parts one of its stored poses.
class ItemBakedVisualController final : public engine::Component {
 public:
  ENGINE_TYPE(ItemBakedVisualController)
  int BakedCount() const { return _bakedVisualAsset ? static_cast<int>(_bakedVisualAsset->Data.size()) : 0; }
  // False, and nothing moved, when there is no such pose or it is one of another model.
  bool Apply(int index);

 private:
  std::vector<engine::Ref<engine::Transform>> _bakingTransforms;
  engine::Ref<engine::Transform> _rootBone;  // for the tool that bakes
  engine::AssetRef<ItemBakedVisualAsset> _bakedVisualAsset;
};

}  // namespace battle
