#pragma once

#include "items/attributes/AttributeHost.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "meta/attributes/AttributeModificationsUtils.h"

namespace core {
class ILoadableRepositoryManager;
}

namespace battle {

class BattleSession;

// The attributes with which a player comes into a session: what he wears, his skills and what holds for everybody. What
// happens to his character doesn't change them yet.
class SessionPlayerAttributes final : public items::IAttributesDataProvider {
 public:
  explicit SessionPlayerAttributes(const core::ILoadableRepositoryManager& repositories);

  // For a player of the session.
  void Refresh(const BattleSession& battleSession, int32_t playerId);

  const items::IReadOnlyAttributeHost& GetAttributeHost() const override { return _attributeHost; }
  float GetCarryingWeightLimit() const override { return _load.CarryingWeightLimit; }
  float GetCarryingWeight() const override { return _load.CarryingWeight; }
  int32_t GetOverweightLevel() const override { return _load.OverweightLevel; }

 private:
  const meta::AttributeModificationsUtils::Repositories _repositories;
  items::AttributeHost _attributeHost;
  meta::AttributeModificationsUtils::Load _load;
};

}  // namespace battle
