#pragma once

#include <memory>

#include "core/data/MultiObjectDataRepository.h"
#include "items/equipment/EquipmentSettingsData.h"

namespace items {

class IEquipmentSettingsRepository : public core::IMultiObjectDataRepository<EquipmentSettingsData, core::UniqueId> {
 public:
  // For an id that no row has, an Error in the log and the default row.
  virtual const EquipmentSettingsData& FindSettingsOrGetDefault(const core::UniqueId& settingsId) const = 0;
  // The first row that is marked as such. Without one it has a slot of each type, open for everybody and everything.
  virtual const EquipmentSettingsData& GetDefaultSettings() const = 0;
};

class EquipmentSettingsRepository final
    : public core::MultiObjectDataRepository<EquipmentSettingsData, core::UniqueId, IEquipmentSettingsRepository> {
 public:
  std::string_view FilePath() const override { return "equipment_settings.json"; }
  const EquipmentSettingsData& FindSettingsOrGetDefault(const core::UniqueId& settingsId) const override;
  const EquipmentSettingsData& GetDefaultSettings() const override;

 private:
  mutable std::shared_ptr<const EquipmentSettingsData> _defaultSettings;  // found on first use
};

}  // namespace items
