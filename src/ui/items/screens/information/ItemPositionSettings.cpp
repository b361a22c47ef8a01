/*
 * Chooses the preset that poses and lights an item by testing a list of filters in order, with a
 * default preset as the fallback. The Describe methods bind field names to the members that this
 * lookup reads.
 */
#include "ui/items/screens/information/ItemPositionSettings.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void RotationPreset::Describe(engine::TypeBuilder<RotationPreset>& t) {
  t.Field("_scaleMultiplier", &RotationPreset::ScaleMultiplier);
  t.Field("_positionOffset", &RotationPreset::PositionOffset);
  t.Field("_shadowOffset", &RotationPreset::ShadowOffset);
  t.Field("_rotation", &RotationPreset::Rotation);
  t.Field("_lightRotation", &RotationPreset::LightRotation);
}
void ItemPositionSettings::RotationPresetSetting::Describe(engine::TypeBuilder<RotationPresetSetting>& t) {
  t.Field("_filter", &RotationPresetSetting::Filter);
  t.Field("_preset", &RotationPresetSetting::Preset);
}
void ItemPositionSettings::Describe(engine::TypeBuilder<ItemPositionSettings>& t) {
  t.Base<SettingsAsset>();
  t.Field("_defaultPreset", &ItemPositionSettings::_defaultPreset);
  t.Field("_itemPositionSettings", &ItemPositionSettings::_itemPositionSettings);
}

const RotationPreset& ItemPositionSettings::GetPositionSetting(const items::Item& item) const {
  // Order matters: a narrow filter has to stand before a broad one that accepts the same items. An
  // entry without a filter is skipped and doesn't match everything. The result refers to data in
  // this object, so it must not outlive it.
  for (const RotationPresetSetting& setting : _itemPositionSettings)
    if (setting.Filter && setting.Filter->IsCompatible(item)) return setting.Preset;
  return _defaultPreset;
}

}  // namespace ui
