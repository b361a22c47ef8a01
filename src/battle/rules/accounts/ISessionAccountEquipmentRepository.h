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

// The equipments with which accounts came into a session. It owns them: they last as long as the session.
class ISessionAccountEquipmentRepository {
 public:
  virtual ~ISessionAccountEquipmentRepository() = default;

  // The first one stays. Items are no longer mint afterwards, unless `preserveMint` says so.
  virtual void SetEquipmentFor(const core::UniqueId& accountId, items::EquipmentDto equipment, bool preserveMint) = 0;
  // Null when there is none.
  virtual items::Equipment* GetEquipment(const core::UniqueId& accountId) = 0;
  // For accounts whose result was reported.
  virtual void ForgetEquipmentFor(const core::UniqueId& accountId) = 0;
  // What the accounts brought along and is still in the session, whoever has it now.
  virtual std::vector<items::SessionEquipmentDto> GetFinishedSessionEquipments(
      const std::string& sessionId, std::span<const meta::AccountFinishedSessionParameter> finishedSessions) const = 0;
  // As it was at the beginning. Throws for an account without one.
  virtual const items::EquipmentDto& GetEquipmentBeforeSession(const core::UniqueId& accountId) const = 0;
};

}  // namespace battle
