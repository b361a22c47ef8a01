/*
 * Declares the requests a player can make about a quest, namely to hand in items, to collect the
 * items of an objective and to take the reward, each paired with the response that applies the
 * result on the client. A request carries only ids and indexes; what the client needs to update
 * itself comes back in the response.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "core/values/DataRecords.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/quests/rewards/RewardManager.h"
#include "meta/state/AccountQuests.h"

namespace core {
class IEventPublisher;
}

// The player's operations on quests between raids. Nothing changes on the client before the meta server's answer. Ids
// are those of active quests, unless their name contains "data".
namespace meta {

// Common base of the quest requests. Both local steps report success without touching the context,
// so a refused request leaves nothing to roll back.
class QuestOperationRequest : public items::AbstractItemOperation {
 public:
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

// For clients: applies a taken reward to the account, and replaces its quests.
void ApplyTakenReward(AccountContext& accountContext, core::IEventPublisher& eventPublisher,
                      const AccountQuests& accountQuests, const TakeQuestRewardResult& taken);

// Sends items that the quest needs.
class SendItemsToQuestOperationRequest final : public QuestOperationRequest {
 public:
  ENGINE_TYPE(SendItemsToQuestOperationRequest)
  SendItemsToQuestOperationRequest() = default;
  // The list is taken by value and moved into the field, so a caller that passes a temporary pays
  // for no copy.
  SendItemsToQuestOperationRequest(const core::UniqueId& questId, std::vector<core::CountedUniqueId> itemsToGive)
      : QuestId(questId), ItemIds(std::move(itemsToGive)) {}

  core::UniqueId QuestId;
  // Each entry pairs an item id with a number of units, so a part of a stack can be offered.
  std::vector<core::CountedUniqueId> ItemIds;

  using QuestOperationRequest::CanExecute;
  // Needs a quest id and at least one entry. The using declaration above keeps the inherited
  // overloads visible, which this one would otherwise hide.
  bool CanExecute() const { return !QuestId.IsEmpty() && !ItemIds.empty(); }
  // Unlike the base, this refuses an incomplete request on the client already.
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return CanExecute(); }
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class SendItemsToQuestOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(SendItemsToQuestOperationResponse)
  std::vector<core::CountedUniqueId> TakenItemIds;

  // Returns false if some taken item was not found, though the others have been removed by then.
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Takes the items of a TakeItemsObjective.
class TakeQuestItemsOperationRequest final : public QuestOperationRequest {
 public:
  ENGINE_TYPE(TakeQuestItemsOperationRequest)
  TakeQuestItemsOperationRequest() = default;
  TakeQuestItemsOperationRequest(const core::UniqueId& questId, int32_t stageIndex, int32_t objectiveIndex)
      : QuestId(questId), StageIndex(stageIndex), ObjectiveIndex(objectiveIndex) {}

  core::UniqueId QuestId;
  // Together with ObjectiveIndex this picks one objective of the quest. The response repeats both,
  // so that the client's event can name it.
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class TakeQuestItemsOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(TakeQuestItemsOperationResponse)
  core::UniqueId QuestDataId;
  // The type has to be qualified, because the member bears the same name and would change its
  // meaning inside the class.
  meta::AccountQuests AccountQuests;  // after the operation
  int32_t ObjectiveIndex = 0;
  int32_t StageIndex = 0;
  core::UniqueId QuestId;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

class TakeQuestRewardOperationRequest final : public QuestOperationRequest {
 public:
  ENGINE_TYPE(TakeQuestRewardOperationRequest)
  TakeQuestRewardOperationRequest() = default;
  explicit TakeQuestRewardOperationRequest(const core::UniqueId& questId) : QuestId(questId) {}

  core::UniqueId QuestId;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class TakeQuestRewardOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(TakeQuestRewardOperationResponse)
  core::UniqueId QuestDataId;
  // Applied in order by ApplyTakenReward; an entry may come without new skills.
  std::vector<UpdateExperienceResult> UpdateExperienceResults;
  meta::AccountQuests AccountQuests;  // after the operation
  // Handed to the listeners of the completion event; applying the response adds no items to the
  // player.
  QuestReward Reward;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace meta
