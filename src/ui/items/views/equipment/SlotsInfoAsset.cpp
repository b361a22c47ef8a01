/*
 * Holds slot descriptions by item category and checks them when the asset's fields have been set.
 * The check compares each category's descriptions with its list of slot ids and only logs
 * mismatches, so a category with errors can still be looked up.
 */
#include "ui/items/views/equipment/SlotsInfoAsset.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/render/Sprite.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("SlotsInfoAsset");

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
  t.Field("_slotsIds", &CategoryInfo::_slotsIds);
  t.Field("_slotInfos", &CategoryInfo::_slotInfos);
  t.Field("_moduleNameTablePrefix", &CategoryInfo::_moduleNameTablePrefix);
  t.Field("_moduleNamePrefix", &CategoryInfo::_moduleNamePrefix);
}

void SlotsInfoAsset::OnFieldsSet() {
  for (const CategoryInfo& category : _categories) category.CheckSlots();
}

// Compares the lists in both directions: with slot ids 1, 2, 3 and descriptions for 2, 3, 4, it
// logs slot 1 and description 4. Only absence counts, so an id that occurs twice is not reported.
void SlotsInfoAsset::CategoryInfo::CheckSlots() const {
  if (!_slotsIds) return;
  const std::vector<core::NamedIds::Entry>& slots = _slotsIds->Entries();
  for (const core::NamedIds::Entry& slot : slots)
    if (std::ranges::count(_slotInfos, slot.Id, &SlotInfo::SlotType) == 0)
      kLog.Error("Slot has no description (CategoryId={CategoryId};Slot={Slot})", _categoryId, slot.Name);
  for (const SlotInfo& info : _slotInfos)
    if (std::ranges::count(slots, info.SlotType, &core::NamedIds::Entry::Id) == 0)
      kLog.Error("Description belongs to no slot (CategoryId={CategoryId};Slot={Slot})", _categoryId, info.Name);
}

// The result points into _categories, so it is valid only as long as that vector is unchanged. If
// two categories share an id, the first is returned.
const SlotsInfoAsset::CategoryInfo* SlotsInfoAsset::GetSlotsInfoByCategoryId(int32_t categoryId) const {
  const auto found = std::ranges::find(_categories, categoryId, &CategoryInfo::Id);
  return found == _categories.end() ? nullptr : &*found;
}

}  // namespace ui
