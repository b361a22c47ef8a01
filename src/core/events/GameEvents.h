#pragma once

#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"

// Events of the meta game that belong to no feature alone.
namespace core {

// Fuel was added by this client.
class AddFuelToPowerGeneratorEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(AddFuelToPowerGeneratorEventArgs)
};

class OutOfFuelInGeneratorEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(OutOfFuelInGeneratorEventArgs)
};

// The account's items were changed: what it owns of each currency has to be counted again.
class AccountBalanceChangedEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(AccountBalanceChangedEventArgs)
};

// The parts of the account's body were damaged or repaired.
class AccountHealthChangedEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(AccountHealthChangedEventArgs)
};

// Something may have changed the notifications of the account.
class ForceUpdateNotificationsEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(ForceUpdateNotificationsEventArgs)
};

// What these notifications were about is done.
class RemoveNotificationsEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(RemoveNotificationsEventArgs)
  std::vector<UniqueId> NotificationIds;
  std::vector<UniqueId> CraftBenchesIds;
  std::vector<UniqueId> ShelterModuleFoundationIds;
};

// Asks for the repair state of the equipment; the other event tells that it is up to date.
class RequestUpdateAutoRepairEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(RequestUpdateAutoRepairEventArgs)
};
class ResponseUpdateAutoRepairEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(ResponseUpdateAutoRepairEventArgs)
};

// For scripts: the panel with messages from NPCs is cleared.
class CleanMessagesFromNpc final : public ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(CleanMessagesFromNpc)
};

}  // namespace core
