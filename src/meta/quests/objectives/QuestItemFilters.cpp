/*
 * Tests an account's quest lists against the ids of a filter. The shared IsCompatible fetches the
 * account component and applies the policy, while each subclass supplies HasQuest, which looks up
 * one id in the list or lists of its state. The Describe functions register the two inherited
 * fields for each class.
 */
#include "meta/quests/objectives/QuestItemFilters.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/account/AccountComponent.h"

namespace meta {

using core::UniqueId;
using items::AccountComponent;

namespace {

bool Contains(const std::vector<UniqueId>& ids, const UniqueId& id) {
  return std::ranges::find(ids, id) != ids.end();
}

}  // namespace

bool AccountQuestsFilter::IsCompatible(const items::Item& item) const {
  const auto* account = item.GetComponent<AccountComponent>();
  // Comes before the policy, so an item without an account is refused even by WithNone.
  if (!account) return false;
  const auto hasQuest = [&](const UniqueId& id) { return HasQuest(*account, id); };
  // With an empty id list, WithAll and WithNone accept every account, and WithAny accepts none.
  switch (_filterPolicy) {
    case items::FilterPolicy::WithAll:
      return std::ranges::all_of(_questIds, hasQuest);
    case items::FilterPolicy::WithAny:
      return std::ranges::any_of(_questIds, hasQuest);
    case items::FilterPolicy::WithNone:
      return std::ranges::none_of(_questIds, hasQuest);
  }
  // A policy without a case above refuses the item.
  return false;
}

bool ActiveQuestFilter::HasQuest(const AccountComponent& account, const UniqueId& questDataId) const {
  return Contains(account.ActiveQuestIds, questDataId);
}

bool CompletedQuestFilter::HasQuest(const AccountComponent& account, const UniqueId& questDataId) const {
  return Contains(account.CompletedQuestDataIds, questDataId);
}

bool ReadyToGiveRewardQuestFilter::HasQuest(const AccountComponent& account, const UniqueId& questDataId) const {
  return Contains(account.ReadyToGiveRewardQuestDataIds, questDataId);
}

// The states are joined for each id, not for the whole list. With WithAll and the ids A and B, an
// account where only A is ready and only B is completed passes here, but fails both filters for a
// single state.
bool ReadyToGiveRewardOrCompletedQuestFilter::HasQuest(const AccountComponent& account,
                                                       const UniqueId& questDataId) const {
  return Contains(account.ReadyToGiveRewardQuestDataIds, questDataId) ||
         Contains(account.CompletedQuestDataIds, questDataId);
}

void ActiveQuestFilter::Describe(engine::TypeBuilder<ActiveQuestFilter>& t) {
  t.TypeId("ActiveQuestFilter").Implements<IItemsFilter>();
  // The member is named through the derived class, because C++ forbids forming this pointer
  // through the base, where it is protected.
  t.Field("_filterPolicy", &ActiveQuestFilter::_filterPolicy);
  // The registered name differs from the member's and varies between the filters, so renaming
  // `_questIds` doesn't require changing it.
  t.Field("_activeQuestIds", &ActiveQuestFilter::_questIds);
}

void CompletedQuestFilter::Describe(engine::TypeBuilder<CompletedQuestFilter>& t) {
  t.TypeId("CompletedQuestFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &CompletedQuestFilter::_filterPolicy);
  t.Field("_completedQuestIds", &CompletedQuestFilter::_questIds);
}

void ReadyToGiveRewardQuestFilter::Describe(engine::TypeBuilder<ReadyToGiveRewardQuestFilter>& t) {
  t.TypeId("ReadyToGiveRewardQuestFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ReadyToGiveRewardQuestFilter::_filterPolicy);
  t.Field("_readyToGiveRewardQuestIds", &ReadyToGiveRewardQuestFilter::_questIds);
}

void ReadyToGiveRewardOrCompletedQuestFilter::Describe(
    engine::TypeBuilder<ReadyToGiveRewardOrCompletedQuestFilter>& t) {
  t.TypeId("ReadyToGiveRewardOrCompletedQuestFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ReadyToGiveRewardOrCompletedQuestFilter::_filterPolicy);
  t.Field("_questIds", &ReadyToGiveRewardOrCompletedQuestFilter::_questIds);
}

}  // namespace meta
