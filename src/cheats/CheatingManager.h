#pragma once

#include "cheats/CheatOperationData.h"
#include "core/wire/IConnectionId.h"
#include "engine/tasks/TaskOwner.h"
#include "items/operations/processing/IItemsOperationProcessor.h"

namespace core {
class ConfigVarManager;
}
namespace meta {
class IAuthServiceSender;
}

namespace cheats {

// Sends the cheats that testers choose from the catalogue to the meta server. If cheating.enabled is off, the catalogue
// is empty and cheats do nothing.
class CheatingManager final : public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // The setting of this process: battle servers have their own.
  static bool IsEnabled();

  // All arguments have to outlive the manager.
  CheatingManager(const ICheatOperationDataRepository& cheatOperationDataRepository,
                  items::IItemsOperationProcessor& itemsOperationProcessor,
                  const meta::IAuthServiceSender& authServiceSender);
  ~CheatingManager() { EndTasks(); }

  const ICheatOperationDataRepository::Rows& GetAllCheats() const;
  // Never calls the callback while cheats are disabled. A partial wipe waits until a new login is possible; it is
  // dropped if the manager is destroyed before.
  void ExecuteCheatOperation(const CheatOperationData& cheatOperationData,
                             items::IItemsOperationProcessor::ResultCallback resultCallback,
                             const core::ConnectionIdPtr& receiver);
  void ExecuteCheatOperation(CheatOperationPtr operation,
                             items::IItemsOperationProcessor::ResultCallback resultCallback,
                             const core::ConnectionIdPtr& receiver);

 private:
  engine::Task<> ExecuteLater(double milliseconds, CheatOperationPtr operation,
                              items::IItemsOperationProcessor::ResultCallback resultCallback,
                              core::ConnectionIdPtr receiver);

  const ICheatOperationDataRepository& _cheatOperationDataRepository;
  items::IItemsOperationProcessor& _itemsOperationProcessor;
  const meta::IAuthServiceSender& _authServiceSender;
};

}  // namespace cheats
