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

// Has the meta side do what testers pick from the catalogue. Without cheating.enabled there is nothing to pick, and
// nothing is done.
class CheatingManager final : public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // Of this process: battle servers have a value of their own.
  static bool IsEnabled();

  // All of these have to outlive it.
  CheatingManager(const ICheatOperationDataRepository& cheatOperationDataRepository,
                  items::IItemsOperationProcessor& itemsOperationProcessor,
                  const meta::IAuthServiceSender& authServiceSender);
  ~CheatingManager() { EndTasks(); }

  const ICheatOperationDataRepository::Rows& GetAllCheats() const;
  // The callback isn't called while cheats are disabled. A partial wipe waits until the login is old enough for another
  // one; it is dropped when this ends before that.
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
