/*
 * Looks up equipment settings by id and falls back to default ones, so that callers get a usable
 * reference even for an unknown id.
 */
#include "items/equipment/EquipmentSettingsRepository.h"

#include <algorithm>

#include "engine/log/Log.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("EquipmentSettingsRepository");

static std::shared_ptr<const EquipmentSettingsData> MakeSettingsWithAllSlots() {
  auto settings = std::make_shared<EquipmentSettingsData>();
  // Both ends are included, and every number between them becomes a slot, so the enum has to stay
  // without gaps in this range.
  for (auto type = static_cast<int32_t>(EquipmentSlotType::PrimaryWeapon);
       type <= static_cast<int32_t>(EquipmentSlotType::BodyPartRightLegCamouflage); ++type)
    settings->ItemSlots.emplace_back(type);
  return settings;
}

const EquipmentSettingsData& EquipmentSettingsRepository::FindSettingsOrGetDefault(
    const core::UniqueId& settingsId) const {
  if (const EquipmentSettingsData* settings = TryGetData(settingsId)) return *settings;
  kLog.Error("Can't find equipment settings (Id={EquipmentSettingsId})", settingsId);
  return GetDefaultSettings();
}

const EquipmentSettingsData& EquipmentSettingsRepository::GetDefaultSettings() const {
  // The choice is made once and kept: rows marked as default later don't replace it.
  if (!_defaultSettings) {
    const auto& rows = GetAllData();
    const auto found = std::ranges::find_if(rows, [](const auto& row) { return row->IsDefault; });
    _defaultSettings = found == rows.end() ? MakeSettingsWithAllSlots() : *found;
  }
  return *_defaultSettings;
}

}  // namespace items
