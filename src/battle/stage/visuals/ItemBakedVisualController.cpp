/*
 * Poses the parts of a model from stored data that is matched to the transforms by index. Apply
 * makes all its checks before it moves the first part, so a refused pose leaves the model as it
 * was.
 */
#include "battle/stage/visuals/ItemBakedVisualController.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("ItemBakedVisualController");

}

void ItemBakedVisualAsset::BakedData::Describe(engine::TypeBuilder<BakedData>& t) {
  t.Field("Position", &BakedData::Position);
  t.Field("Rotation", &BakedData::Rotation);
}
void ItemBakedVisualAsset::Describe(engine::TypeBuilder<ItemBakedVisualAsset>& t) {
  t.Base<SettingsAsset>();
  t.Field("Data", &ItemBakedVisualAsset::Data);
}
void ItemBakedVisualController::Describe(engine::TypeBuilder<ItemBakedVisualController>& t) {
  t.Base<Component>();
  t.Field("_bakingTransforms", &ItemBakedVisualController::_bakingTransforms);
  t.Field("_rootBone", &ItemBakedVisualController::_rootBone);
  t.Field("_bakedVisualAsset", &ItemBakedVisualController::_bakedVisualAsset);
}

bool ItemBakedVisualController::Apply(int index) {
  // BakedCount is 0 without an asset, so every index is turned away before the asset is
  // dereferenced below.
  if (index < 0 || index >= BakedCount()) {
    kLog.Error("Index out of range");
    return false;
  }
  const ItemBakedVisualAsset::BakedData& pose = _bakedVisualAsset->Data[static_cast<size_t>(index)];
  if (pose.Position.size() != _bakingTransforms.size() || pose.Rotation.size() != _bakingTransforms.size()) {
    kLog.Error("Capacity in not matched");
    return false;
  }
  // A null transform is skipped but keeps its place: if entry 1 of 3 is null, entry 2 still gets
  // pose value 2.
  for (size_t i = 0; i < _bakingTransforms.size(); ++i)
    if (engine::Transform* transform = _bakingTransforms[i].Get())
      transform->SetLocalPose(pose.Position[i], pose.Rotation[i]);
  return true;
}

}  // namespace battle
