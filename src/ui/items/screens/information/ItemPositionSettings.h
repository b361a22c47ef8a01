#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/TemplateReader.h"
#include "items/filters/IItemsFilter.h"

namespace ui {

// How an item is turned and lit in its preview.
struct RotationPreset {
  ENGINE_RECORD(RotationPreset)
  float ScaleMultiplier = 1;  // of the size at which it fits
  engine::Vec3 PositionOffset;
  engine::Vec3 ShadowOffset;   // from the item
  engine::Vec3 Rotation;       // degrees
  engine::Vec3 LightRotation;  // degrees
};

class ItemPositionSettings final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(ItemPositionSettings)
  // The first whose filter takes the item.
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
