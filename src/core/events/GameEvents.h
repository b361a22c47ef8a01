#pragma once

#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"

// Events of the meta game that several features use.
namespace core {

// The player of this client has added fuel.
class AddFuelToPowerGeneratorEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(AddFuelToPowerGeneratorEventArgs)
};

class OutOfFuelInGeneratorEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(OutOfFuelInGeneratorEventArgs)
};

// The items of the account have changed: its currencies have to be counted again.
class AccountBalanceChangedEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(AccountBalanceChangedEventArgs)
};

// Body parts of the account's character were damaged or repaired.
class AccountHealthChangedEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(AccountHealthChangedEventArgs)
};

// The notifications of the account may have changed.
class ForceUpdateNotificationsEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(ForceUpdateNotificationsEventArgs)
};

// These notifications are obsolete, because their subjects are done.
class RemoveNotificationsEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(RemoveNotificationsEventArgs)
  std::vector<UniqueId> NotificationIds;
  std::vector<UniqueId> CraftBenchesIds;
  std::vector<UniqueId> ShelterModuleFoundationIds;
};

// Requests the automatic repair's state; ResponseUpdateAutoRepairEventArgs is published when it is up to date.
class RequestUpdateAutoRepairEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(RequestUpdateAutoRepairEventArgs)
};
class ResponseUpdateAutoRepairEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(ResponseUpdateAutoRepairEventArgs)
};

// For scripts: clears the panel with messages from NPCs.
class CleanMessagesFromNpc final : public ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(CleanMessagesFromNpc)
};

}  // namespace core
