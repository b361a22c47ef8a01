#pragma once

#include <span>
#include <string>
#include <vector>

#include "items/dto/ItemDto.h"
#include "items/equipment/Equipment.h"

namespace meta {
struct AccountFinishedSessionParameter;
}

namespace battle {

// Owns the equipments with which accounts came into a session. They last as long as the session.
class ISessionAccountEquipmentRepository {
 public:
  virtual ~ISessionAccountEquipmentRepository() = default;

  // Only the first call for an account counts. Marks the items as no longer mint, unless `preserveMint` is true.
  virtual void SetEquipmentFor(const core::UniqueId& accountId, items::EquipmentDto equipment, bool preserveMint) = 0;
  // Null for an account without equipment.
  virtual items::Equipment* GetEquipment(const core::UniqueId& accountId) = 0;
  // Call it for accounts whose result was reported.
  virtual void ForgetEquipmentFor(const core::UniqueId& accountId) = 0;
  // Removes the equipment of an account that never came in.
  virtual void TakeBackEquipmentOf(const core::UniqueId&) {}
  // The items that the accounts brought along and that are still in the session, whoever has them now.
  virtual std::vector<items::SessionEquipmentDto> GetFinishedSessionEquipments(
      const std::string& sessionId, std::span<const meta::AccountFinishedSessionParameter> finishedSessions) const = 0;
  // The equipment as it was at the beginning of the session. Throws for an account without one.
  virtual const items::EquipmentDto& GetEquipmentBeforeSession(const core::UniqueId& accountId) const = 0;
};

}  // namespace battle
