/*
 * Supplies a manager that answers each equipment lookup with nothing, as one shared instance
 * without state, created on first use.
 */
#include "items/equipment/IMetaEquipmentManager.h"

namespace items {

namespace {

class NullMetaEquipmentManager final : public IMetaEquipmentManager {
 public:
  engine::Task<std::optional<EquipmentDto>> GetEquipmentFromDatabase(core::UniqueId) override {
    co_return std::nullopt;
  }
};

}  // namespace

IMetaEquipmentManager& IMetaEquipmentManager::Null() {
  static NullMetaEquipmentManager manager;
  return manager;
}

}  // namespace items
