#include "ui/items/views/equipment/SlotsInfoAsset.h"

#include <algorithm>

#include "engine/render/Sprite.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void SlotsInfoAsset::Describe(engine::TypeBuilder<SlotsInfoAsset>& t) {
  t.Base<engine::SettingsAsset>();
  t.Field("_categories", &SlotsInfoAsset::_categories);
}

void SlotsInfoAsset::SlotInfo::Describe(engine::TypeBuilder<SlotInfo>& t) {
  t.Field("SlotType", &SlotInfo::SlotType);
  t.Field("Name", &SlotInfo::Name);
  t.Field("ModuleIcon", &SlotInfo::ModuleIcon);
  t.Field("OverrideNames", &SlotInfo::OverrideNames);
}

void SlotsInfoAsset::CategoryInfo::Describe(engine::TypeBuilder<CategoryInfo>& t) {
  t.Field("_categoryId", &CategoryInfo::_categoryId);
  t.Field("_slotInfos", &CategoryInfo::_slotInfos);
  t.Field("_moduleNameTablePrefix", &CategoryInfo::_moduleNameTablePrefix);
  t.Field("_moduleNamePrefix", &CategoryInfo::_moduleNamePrefix);
}

const SlotsInfoAsset::CategoryInfo* SlotsInfoAsset::GetSlotsInfoByCategoryId(int32_t categoryId) const {
  const auto found = std::ranges::find(_categories, categoryId, &CategoryInfo::Id);
  return found == _categories.end() ? nullptr : &*found;
}

}  // namespace ui
