#pragma once

#include <memory>

#include "core/data/MultiObjectDataRepository.h"
#include "items/equipment/EquipmentSettingsData.h"

namespace items {

class IEquipmentSettingsRepository : public core::IMultiObjectDataRepository<EquipmentSettingsData, core::UniqueId> {
 public:
  // For an unknown id, logs an error and returns the default settings.
  virtual const EquipmentSettingsData& FindSettingsOrGetDefault(const core::UniqueId& settingsId) const = 0;
  // The first settings marked as default. Without such settings, returns some with an open slot of each type.
  virtual const EquipmentSettingsData& GetDefaultSettings() const = 0;
};

class EquipmentSettingsRepository final
    : public core::MultiObjectDataRepository<EquipmentSettingsData, core::UniqueId, IEquipmentSettingsRepository> {
 public:
  std::string_view FilePath() const override { return "equipment_settings.json"; }
  const EquipmentSettingsData& FindSettingsOrGetDefault(const core::UniqueId& settingsId) const override;
  const EquipmentSettingsData& GetDefaultSettings() const override;

 private:
  mutable std::shared_ptr<const EquipmentSettingsData> _defaultSettings;  // set at the first use
};

}  // namespace items
