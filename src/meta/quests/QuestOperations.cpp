/*
 * Carries out the player's quest operations in two halves. ExecuteAuthoritative of a request
 * changes the account through QuestManagerUtils and answers with a response, or with Failed() when
 * there is no account or the change is refused. ExecuteLocally of the response then brings the
 * client's copy in line: it removes the taken items, or replaces the quests of the account and
 * publishes events. The quests travel as a whole state, not as a difference, so they must be read
 * after the change.
 */
#include "meta/quests/QuestOperations.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/shops/ShopEvents.h"
#include "meta/shops/ShoppingManagerUtils.h"

namespace meta {

using items::ItemOperationPtr;

void SendItemsToQuestOperationRequest::Describe(engine::TypeBuilder<SendItemsToQuestOperationRequest>& t) {
  // Only the requests are marked kSentByClients; the responses are built by ExecuteAuthoritative
  // and travel the other way.
  t.TypeId("SendItemsToQuestOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("QuestId", &SendItemsToQuestOperationRequest::QuestId);
  t.Field("ItemIds", &SendItemsToQuestOperationRequest::ItemIds);
}

void SendItemsToQuestOperationResponse::Describe(engine::TypeBuilder<SendItemsToQuestOperationResponse>& t) {
  t.TypeId("SendItemsToQuestOperationResponse").Base<AbstractItemOperationResponse>();
  // OperationId is inherited, so it isn't listed with the fields of this class.
  t.Field("TakenItemIds", &SendItemsToQuestOperationResponse::TakenItemIds);
}

void TakeQuestItemsOperationRequest::Describe(engine::TypeBuilder<TakeQuestItemsOperationRequest>& t) {
  t.TypeId("TakeQuestItemsOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("QuestId", &TakeQuestItemsOperationRequest::QuestId);
  t.Field("StageIndex", &TakeQuestItemsOperationRequest::StageIndex);
  t.Field("ObjectiveIndex", &TakeQuestItemsOperationRequest::ObjectiveIndex);
}

void TakeQuestItemsOperationResponse::Describe(engine::TypeBuilder<TakeQuestItemsOperationResponse>& t) {
  t.TypeId("TakeQuestItemsOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("QuestDataId", &TakeQuestItemsOperationResponse::QuestDataId);
  t.Field("AccountQuests", &TakeQuestItemsOperationResponse::AccountQuests);
  t.Field("ObjectiveIndex", &TakeQuestItemsOperationResponse::ObjectiveIndex);
  t.Field("StageIndex", &TakeQuestItemsOperationResponse::StageIndex);
  t.Field("QuestId", &TakeQuestItemsOperationResponse::QuestId);
}

void TakeQuestRewardOperationRequest::Describe(engine::TypeBuilder<TakeQuestRewardOperationRequest>& t) {
  t.TypeId("TakeQuestRewardOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("QuestId", &TakeQuestRewardOperationRequest::QuestId);
}

void TakeQuestRewardOperationResponse::Describe(engine::TypeBuilder<TakeQuestRewardOperationResponse>& t) {
  t.TypeId("TakeQuestRewardOperationResponse").Base<AbstractItemOperationResponse>();
  // The QuestId of the request is not sent back: the events published for a reward use QuestDataId
  // alone.
  t.Field("QuestDataId", &TakeQuestRewardOperationResponse::QuestDataId);
  t.Field("UpdateExperienceResults", &TakeQuestRewardOperationResponse::UpdateExperienceResults);
  t.Field("AccountQuests", &TakeQuestRewardOperationResponse::AccountQuests);
  t.Field("Reward", &TakeQuestRewardOperationResponse::Reward);
}

// Returns the account of the player, or null, with an error in the log of the operation, when there is none.
static AccountContext* FindAccount(const items::ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                   const items::AbstractItemOperation& operation) {
  AccountContext* accountContext = context.GetAccountContext(player);
  // The logger is named after the type of the operation, so requests and responses can share this
  // helper and still be told apart in the log.
  if (!accountContext) engine::Logger::Get(operation.GetType().Name()).Error("Can't get account context");
  return accountContext;
}

// --- Items for the quest

ItemOperationPtr SendItemsToQuestOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                        const core::ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("SendItemsToQuestOperationRequest");
  // The check made in ExecuteLocally ran on the client, so it is repeated here before the account
  // is touched.
  if (!CanExecute()) {
    kLog.Error("Can execute check failed (QuestId={QuestId};ItemIdsCount={ItemIdsCount})", QuestId, ItemIds.size());
    return Failed();
  }
  AccountContext* accountContext = FindAccount(context, sender, *this);
  if (!accountContext) return Failed();
  std::optional<std::vector<core::CountedUniqueId>> taken =
      QuestManagerUtils::SentItemsToQuest(QuestId, ItemIds, *accountContext);
  // An empty list counts as a failure just as no result does, because the client would have
  // nothing to remove.
  if (!taken || taken->empty()) {
    kLog.Error("Can't sent items to quest (QuestId={QuestId};ItemIdsCount={ItemIdsCount})", QuestId, ItemIds.size());
    return Failed();
  }
  auto response = std::make_shared<SendItemsToQuestOperationResponse>();
  // The response takes over the id of the request it answers; each successful path in these
  // operations does this.
  response->OperationId = OperationId;
  // The client removes what was really taken, which is why this list is sent and not the requested
  // ItemIds.
  response->TakenItemIds = std::move(*taken);
  return response;
}

bool SendItemsToQuestOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                       const core::ConnectionIdPtr&) {
  static const engine::Logger kLog = engine::Logger::Get("SendItemsToQuestOperationResponse");
  bool isComplete = true;
  // A missing item doesn't stop the loop. With three entries and the second one unknown, the first
  // and third are still taken, and the result is false.
  for (const auto& [itemId, count] : TakenItemIds) {
    if (items::Item* item = context.FindItem(itemId)) {
      // The count is in units of the item, so an entry may use up only a part of a stack.
      items::Utils::TakeUnits(*item, count, context);
    } else {
      kLog.Error("Quest item has been taken, but no item was found in items manager (itemId={ItemId})", itemId);
      isComplete = false;
    }
  }
  return isComplete;
}

// --- Items for the player

ItemOperationPtr TakeQuestItemsOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                      const core::ConnectionIdPtr& sender) {
  AccountContext* accountContext = FindAccount(context, sender, *this);
  if (!accountContext) return Failed();
  const std::optional<TakeItemsObjectiveResult> taken =
      QuestManagerUtils::TakeObjectiveItems(QuestId, StageIndex, ObjectiveIndex, *accountContext);
  if (!taken) {
    // A static in this branch is created on the first failure only, so successful calls never look
    // up the logger.
    static const engine::Logger kLog = engine::Logger::Get("TakeQuestItemsOperationRequest");
    kLog.Error("Can't take quest items (QuestId={QuestId})", QuestId);
    return Failed();
  }
  auto response = std::make_shared<TakeQuestItemsOperationResponse>();
  response->OperationId = OperationId;
  // The request knows the quest only by QuestId, so the data id the client needs for its event
  // comes from the result.
  response->QuestDataId = taken->QuestDataId;
  response->QuestId = QuestId;
  response->StageIndex = StageIndex;
  response->ObjectiveIndex = ObjectiveIndex;
  // Read after TakeObjectiveItems, so that the client gets the state with the items already taken.
  response->AccountQuests = QuestManagerUtils::GetAccountQuestsAndRefresh(*accountContext);
  return response;
}

bool TakeQuestItemsOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                     const core::ConnectionIdPtr& owner) {
  AccountContext* accountContext = FindAccount(context, owner, *this);
  if (!accountContext) return false;
  // The quests are replaced before the event is published, so a handler that reads the account
  // sees the new state.
  accountContext->GetAccountQuests() = AccountQuests;
  context.EventPublisher().Publish(
      TakeQuestItemsEventArgs(accountContext->GetAccountId(), QuestDataId, QuestId, StageIndex, ObjectiveIndex));
  return true;
}

// --- The reward

ItemOperationPtr TakeQuestRewardOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                       const core::ConnectionIdPtr& sender) {
  AccountContext* accountContext = FindAccount(context, sender, *this);
  if (!accountContext) return Failed();
  // Not const, unlike the result for quest items, because the experience results and the reward
  // are moved out of it below.
  std::optional<TakeQuestRewardResult> taken = QuestManagerUtils::TakeQuestReward(QuestId, *accountContext);
  if (!taken) {
    static const engine::Logger kLog = engine::Logger::Get("TakeQuestRewardOperationRequest");
    kLog.Error("Can't take quest reward (QuestId={QuestId})", QuestId);
    return Failed();
  }
  auto response = std::make_shared<TakeQuestRewardOperationResponse>();
  response->OperationId = OperationId;
  response->QuestDataId = taken->QuestDataId;
  response->UpdateExperienceResults = std::move(taken->UpdateExperienceResults);
  response->Reward = std::move(taken->Reward);
  // As with quest items, this has to follow the change: a state read before TakeQuestReward would
  // bring the quest back on the client.
  response->AccountQuests = QuestManagerUtils::GetAccountQuestsAndRefresh(*accountContext);
  ShoppingManagerUtils::UpdateCommoditiesForExistingPriceLists(*accountContext);  // the quest may have unlocked goods
  return response;
}

bool TakeQuestRewardOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                      const core::ConnectionIdPtr& owner) {
  AccountContext* accountContext = FindAccount(context, owner, *this);
  if (!accountContext) return false;
  // The braces copy the fields into a temporary TakeQuestRewardResult, in the order of its
  // members, and leave the response as it was. The temporary lives until the call returns.
  ApplyTakenReward(*accountContext, context.EventPublisher(), AccountQuests,
                   {UpdateExperienceResults, QuestDataId, Reward});
  context.EventPublisher().Publish(RequestUpdateShopsEventArgs());  // the goods of the shops have new ids
  return true;
}

// Works from plain arguments and not from a response, so any client code that holds a taken reward
// can use it. Account data is changed first and events are published last, so handlers see the new
// quests, skills and experience. The items of the reward are not added here; the reward is only
// passed on in the completion event.
void ApplyTakenReward(AccountContext& accountContext, core::IEventPublisher& eventPublisher,
                      const AccountQuests& accountQuests, const TakeQuestRewardResult& taken) {
  accountContext.GetAccountQuests() = accountQuests;
  for (const UpdateExperienceResult& result : taken.UpdateExperienceResults) {
    // Skills are optional in a result, experience is not. For two results, the first with skills
    // and experience 1200 and the second without skills and with 1500, UpdateSkills runs once and
    // UpdateExperience twice, with 1200 and then 1500.
    if (result.NewSkills) accountContext.Account().UpdateSkills(*result.NewSkills);
    accountContext.Account().UpdateExperience(result.NewExperience);
  }
  // The general progress event goes out before the completion event, so handlers of the second can
  // count on the first having been published.
  eventPublisher.Publish(
      QuestProgressChangedEventArgs(accountContext.GetAccountId(), taken.QuestDataId, 0, QuestState::Completed));
  QuestCompletedEventArgs completed;
  completed.QuestDataId = taken.QuestDataId;
  // Copied, not moved, because taken belongs to the caller.
  completed.UpdateExperienceResults = taken.UpdateExperienceResults;
  completed.Reward = taken.Reward;
  eventPublisher.Publish(std::move(completed));
}

}  // namespace meta
