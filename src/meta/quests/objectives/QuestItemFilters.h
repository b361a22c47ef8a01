/*
 * Declares item filters that share one matching algorithm and differ only in the quest state they
 * look up. The base holds the ids and the policy, and asks the subclass about one id at a time.
 */
#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/IItemsFilter.h"

namespace items {
class AccountComponent;
}

// Filters for the states of an account's quests, by the ids of their design data. They check the account item, and
// refuse all other items.
namespace meta {

class AccountQuestsFilter : public items::IItemsFilter {
 public:
  using IItemsFilter::IsCompatible;
  // Final, so that the account check and the policy work alike in all subclasses. They can only
  // change HasQuest.
  bool IsCompatible(const items::Item& item) const final;

 protected:
  // Answers for a single id and must ignore the policy, which the caller applies to the answers.
  virtual bool HasQuest(const items::AccountComponent& account, const core::UniqueId& questDataId) const = 0;

  // By default an account needs all listed quests.
  items::FilterPolicy _filterPolicy = items::FilterPolicy::WithAll;
  std::vector<core::UniqueId> _questIds;
};

class ActiveQuestFilter final : public AccountQuestsFilter {
 public:
  ENGINE_TYPE(ActiveQuestFilter)
 private:
  bool HasQuest(const items::AccountComponent& account, const core::UniqueId& questDataId) const override;
};

class CompletedQuestFilter final : public AccountQuestsFilter {
 public:
  ENGINE_TYPE(CompletedQuestFilter)
  const std::vector<core::UniqueId>& CompletedQuestIds() const { return _questIds; }

 private:
  bool HasQuest(const items::AccountComponent& account, const core::UniqueId& questDataId) const override;
};

class ReadyToGiveRewardQuestFilter final : public AccountQuestsFilter {
 public:
  ENGINE_TYPE(ReadyToGiveRewardQuestFilter)
 private:
  bool HasQuest(const items::AccountComponent& account, const core::UniqueId& questDataId) const override;
};

// An id counts when it is in either of the two states, so a list may mix both.
class ReadyToGiveRewardOrCompletedQuestFilter final : public AccountQuestsFilter {
 public:
  ENGINE_TYPE(ReadyToGiveRewardOrCompletedQuestFilter)
 private:
  bool HasQuest(const items::AccountComponent& account, const core::UniqueId& questDataId) const override;
};

}  // namespace meta
