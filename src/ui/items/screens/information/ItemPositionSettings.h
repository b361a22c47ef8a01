#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/TemplateReader.h"
#include "items/model/IItemsFilter.h"

namespace ui {

// The rotation and light of an item in its preview.
struct RotationPreset {
  ENGINE_RECORD(RotationPreset)
  float ScaleMultiplier = 1;  // multiplies the size at which the item fits the preview
  engine::Vec3 PositionOffset;
  engine::Vec3 ShadowOffset;   // the distance from the item
  engine::Vec3 Rotation;       // degrees
  engine::Vec3 LightRotation;  // degrees
};

class ItemPositionSettings final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(ItemPositionSettings)
  // The first preset whose filter accepts the item.
  const RotationPreset& GetPositionSetting(const items::Item& item) const;

 private:
  struct RotationPresetSetting {
    ENGINE_RECORD(RotationPresetSetting)
    items::ItemsFilterPtr Filter;
    RotationPreset Preset;
  };

  RotationPreset _defaultPreset;
  std::vector<RotationPresetSetting> _itemPositionSettings;
};

}  // namespace ui
