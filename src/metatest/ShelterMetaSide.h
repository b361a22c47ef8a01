#pragma once

#include <memory>

#include "meta/api/ServiceSenders.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/shelter/ShelterModuleChecker.h"
#include "metatest/TestAccountContext.h"

namespace meta {

// Checks unlock requirements against the account itself, its quests and its modules.
class CheckedAccountContext final : public AccountContext {
 public:
  using AccountContext::AccountContext;
  items::UnlockRequirementChecker GetUnlockRequirementChecker(const engine::Logger* logger) const override {
    return {Account(), _quests, _modules, logger};
  }

 private:
  const QuestManagerUtils::QuestChecker _quests{GetRepositories().Quests, GetAccountQuests()};
  const ShelterModuleChecker _modules{*this};
};

// The meta side of one account, for tests that build its shelter. Answers the client's requests about modules at once.
class ShelterMetaSide final : public IMetaServiceSender {
 public:
  // Gives the account the modules of its shelter.
  explicit ShelterMetaSide(TestAccount& account);

  const std::shared_ptr<AccountContext> Context;
  int Requests = 0;

 protected:
  void Enqueue(HttpCall call) override;
};

}  // namespace meta
