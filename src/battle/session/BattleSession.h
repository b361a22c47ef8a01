#pragma once

#include <cstdint>

#include "engine/base/FunctionRef.h"

namespace engine {
class World;
}
namespace items {
class AccountCounters;
class Equipment;
class IItemsManager;
struct GameplayConstantsData;
}  // namespace items

namespace battle {

// A player's account as the session knows it.
class ISessionAccount {
 public:
  virtual ~ISessionAccount() = default;

  virtual int32_t AccountLevel() const = 0;
  virtual const items::AccountCounters& Counters() const = 0;
  virtual const items::Equipment* Equipment() const = 0;  // may be null
};

// The players of a raid or a shelter, people and bots, as rules and scripts ask for them. Unknown ids answer false and
// null.
class BattleSession {
 public:
  virtual ~BattleSession() = default;

  virtual bool IsPlayerIsDead(int32_t playerId) const = 0;
  virtual bool IsBotPlayer(int32_t playerId) const = 0;
  // In the session's own order.
  virtual void TraversePlayerIds(engine::FunctionRef<void(int32_t playerId)> visitor) const = 0;
  virtual const ISessionAccount* GetPlayerAccount(int32_t playerId) const = 0;

  virtual engine::World& EntityManager() const = 0;
  virtual items::IItemsManager& ItemsManager() const = 0;
  virtual const items::GameplayConstantsData& GameplayConstants() const = 0;
};

}  // namespace battle
