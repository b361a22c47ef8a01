/*
 * Sends what the player does with quests to the meta services and applies the answers to the
 * quests kept on the client. Accepting goes straight through the meta service sender, while the
 * other requests travel as item operations through Run and Execute. Local state has two forms:
 * live quest objects in _accountQuestInfo and compressed states in _accountQuests. An answer
 * either changes single entries or, where it carries all quests, replaces both forms through
 * HandleQuestInfo. InitializeFrom has to come first, because it sets the account and the stage
 * checker used here.
 */
#include <algorithm>

#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/account/Account.h"
#include "meta/api/ServiceSenders.h"
#include "meta/payments/PaymentServices.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/QuestModifiers.h"
#include "meta/quests/QuestUtils.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "net/account/AccountManager.h"

// The part of ClientMetaQuestManager for what the player does with quests.
namespace battle {

using core::UniqueId;
using engine::Task;
using items::ItemOperationPtr;
using meta::QuestState;

static const engine::Logger kLog = engine::Logger::Get("ClientMetaQuestManager");

// Turns the processor's callback into a task that can be awaited. The callback holds its own copy
// of the task source, so the answer still reaches the task after this function has returned.
Task<ItemOperationPtr> ClientMetaQuestManager::Execute(const ItemOperationPtr& operation) {
  engine::TaskSource<ItemOperationPtr> answer;
  Task<ItemOperationPtr> task = answer.GetTask();
  _services.ItemsOperationProcessor.Execute(
      operation, [answer](const items::IItemsOperationProcessor::OperationResult& result) mutable {
        answer.TrySet(result.Response);
      });
  return task;
}

// Awaits the raw answer and casts it to the expected type, so a null answer and one of another
// type both end as null. The template's body is in this source file, so calls from other source
// files would not find a definition to instantiate.
template <class Response>
Task<std::shared_ptr<const Response>> ClientMetaQuestManager::Run(ItemOperationPtr operation) {
  const Task<ItemOperationPtr> execution = Execute(operation);
  const ItemOperationPtr response = co_await execution;
  co_return engine::As<Response>(response);
}

// --- Accepting

Task<meta::AcceptQuestResponse> ClientMetaQuestManager::AcceptQuest(UniqueId questDataId) {
  meta::AcceptQuestRequest request;
  request.QuestDataId = questDataId;
  const meta::AcceptQuestResponse response = co_await _services.MetaServiceSender.Send(std::move(request));
  // Without an accepted quest the local lists stay as they are, and the caller gets the response
  // to look into.
  if (!response.AcceptedQuestDto) co_return response;

  // Updates both the stored quests, which count events, and the list that screens show.
  meta::QuestInfo& quests = *_accountQuestInfo;
  // The quest info is looked up after the await on purpose: HandleQuestInfo may have put a new
  // object in its place while the answer was on its way.
  std::erase_if(quests.AvailableQuests, [&](const meta::QuestDataPtr& data) { return data->Id == questDataId; });
  std::erase(_accountQuests.AvailableQuestsDataId, questDataId);
  const auto publish = [&](QuestState state) {
    _eventManager.Publish(meta::QuestProgressChangedEventArgs(_account->GetId(), questDataId, 0, state));
  };
  // Published even for a quest that is ready at once, so listeners then see InProgress followed by
  // ReadyToGiveReward.
  publish(QuestState::InProgress);
  const meta::QuestPtr quest =
      meta::QuestFactory::CreateQuestFrom(*response.AcceptedQuestDto, _services.QuestDataRepository);
  if (response.ReadyToGiveReward) {
    publish(QuestState::ReadyToGiveReward);
    // GetQuestData falls back to empty data with the same id, so the entry has data that
    // IsReadyToGiveReward can read.
    quests.ReadyToGiveRewardQuests.push_back(
        {quest->Id, GetQuestData(questDataId, "Can't find quest data while accept quest"), quest->GetCompletionType()});
    _accountQuests.ReadyToGiveRewardQuests.push_back({quest->Id, questDataId, quest->GetCompletionType()});
  } else {
    meta::QuestManagerUtils::InitializeCurrentStageOnStartIfNeed(*quest, _eventManager);
    // The quest joins the active list before the check below, because OnQuestAdvanced moves it
    // from there to the list of its new state.
    quests.ActiveQuests.push_back(quest);
    if (quest->IsCompleted()) {  // completed already, without a reward to be claimed
      OnQuestAdvanced(quest);
      // OnQuestAdvanced has already published what is needed. Going on would add a finished quest
      // to the compressed active list and publish a second time.
      co_return response;
    }
    _accountQuests.ActiveQuests.push_back(*response.AcceptedQuestDto);
  }
  PublishQuestInfoChangedEvent();
  co_return response;
}

// --- Replacing dynamic quests

Task<> ClientMetaQuestManager::ReceiveRefreshSettings() {
  const auto run =
      Run<meta::GetDynamicQuestsSettingsResponse>(std::make_shared<meta::GetDynamicQuestsSettingsRequest>());
  const auto response = co_await run;
  // A refused request keeps the former settings.
  if (response) _refreshSettings = response->DynamicQuestRefreshSettings;
}

// Computed anew on each call from the settings that ReceiveRefreshSettings stored. Until their
// first answer arrives, the list of settings is empty.
std::optional<meta::DynamicQuestsSettingsExtensions::RefreshPrice> ClientMetaQuestManager::GetRefreshPrice() const {
  meta::AccountContext* context = _services.AccountManager.GetAccountContext();
  if (!context) return {};
  return meta::DynamicQuestsSettingsExtensions::GetPrice(_refreshSettings, *context, _services.PaymentService);
}

std::shared_ptr<const meta::IPrice> ClientMetaQuestManager::GetRefreshPrice(int32_t index) const {
  meta::AccountContext* context = _services.AccountManager.GetAccountContext();
  if (!context) return nullptr;
  return meta::DynamicQuestsSettingsExtensions::GetPriceAtIndex(_refreshSettings, *context, index);
}

// Works in three steps: find the price, pay it, then ask for the new quest with the same price
// index. A missing price or a failed payment ends it before the request is sent, with the quests
// unchanged.
Task<std::shared_ptr<const meta::RefreshDynamicQuestOperationResponse>> ClientMetaQuestManager::RefreshDynamicQuest(
    UniqueId questId, int32_t priceIndex) {
  const std::shared_ptr<const meta::IPrice> price = GetRefreshPrice(priceIndex);
  if (!price) co_return nullptr;
  if (engine::As<meta::WatchRewardedAd>(price.get()))
    _services.AnalyticManager.RewardedAdWatched(meta::ShelterTabId::Orders);
  const Task<meta::PaymentResult> payment = meta::PayAsync(_services.PaymentService, questId, price);
  const meta::PaymentResult paid = co_await payment;
  if (paid.Error != items::ErrorCodes::None) co_return nullptr;

  const auto refresh = Run<meta::RefreshDynamicQuestOperationResponse>(
      std::make_shared<meta::RefreshDynamicQuestOperationRequest>(questId, priceIndex));
  const std::shared_ptr<const meta::RefreshDynamicQuestOperationResponse> response = co_await refresh;
  if (!response) co_return nullptr;
  meta::QuestPtr quest = meta::QuestFactory::CreateQuestFrom(response->NewQuest, _services.QuestDataRepository);
  auto& quests = _accountQuestInfo->ActiveQuests;
  // The list is fetched after both awaits, since the quest info may have been replaced during
  // either of them.
  const auto old = std::ranges::find(quests, response->OldQuestId, [](const meta::QuestPtr& q) { return q->Id; });
  if (old != quests.end()) {
    *old = std::move(quest);
  } else {
    // The services have already exchanged the quest, so the new one is added at the end instead of
    // being dropped when the old one can't be found.
    kLog.Warn("Can't find old quest to replace on the client (OldQuestId={OldQuestId};NewQuestId={NewQuestId})",
              response->OldQuestId, response->NewQuest.Id);
    quests.push_back(std::move(quest));
  }
  PublishQuestInfoChangedEvent();
  co_return response;
}

// --- Giving items

std::vector<core::CountedUniqueId> ClientMetaQuestManager::CountItemsFor(const meta::GiveItemObjective& objective,
                                                                         const std::vector<UniqueId>& itemIds) const {
  std::vector<core::CountedUniqueId> counted;
  // Spreads what is still needed over the items in the given order. With a target of 10 and a
  // progress of 4, 6 are needed: stacks of 4 and 5 give counts of 4 and 2, and a third stack is
  // left out.
  int64_t needed = objective.TargetProgress() - objective.Progress();
  for (const UniqueId& itemId : itemIds) {
    if (needed <= 0) break;
    const items::Item* item = _account->GetItemsProvider().FindItem(itemId, false, true);
    const items::IItemsFilter* filter = objective.ItemsFilter.get();
    if (!item || (filter && !filter->IsCompatible(*item))) {
      kLog.Error(
          "Sending item doesn't match filter type "
          "(ItemId={ItemId};TemplateId={TemplateId};GiveItemFilterType={GiveItemFilterType})",
          itemId, item ? std::optional(item->TemplateId()) : std::nullopt,
          filter ? std::optional(filter->GetType().Name()) : std::nullopt);
      // Stops at the first unknown or unsuitable item, but the items counted before it are still
      // returned and sent.
      break;
    }
    const int64_t count = std::min<int64_t>(items::ItemUtils::GetQuantity(*item), needed);
    counted.push_back({itemId, static_cast<int32_t>(count)});
    needed -= count;
  }
  return counted;
}

Task<bool> ClientMetaQuestManager::SendItemsToQuest(UniqueId questId, int32_t stageIndex, int32_t objectiveIndex,
                                                    std::vector<UniqueId> itemIds) {
  const meta::QuestPtr quest = FindActiveQuest(questId);
  // The objective belongs to the quest, and the local quest pointer keeps both alive across the
  // await below, even if the list is replaced meanwhile.
  const auto* objective =
      quest ? engine::As<meta::GiveItemObjective>(quest->GetObjective(stageIndex, objectiveIndex)) : nullptr;
  if (!objective || objective->IsCompleted()) co_return false;
  std::vector<core::CountedUniqueId> items = CountItemsFor(*objective, itemIds);
  if (items.empty()) co_return false;
  const auto run = Run<meta::SendItemsToQuestOperationResponse>(
      std::make_shared<meta::SendItemsToQuestOperationRequest>(questId, std::move(items)));
  const std::shared_ptr<const meta::SendItemsToQuestOperationResponse> response = co_await run;
  if (!response || response->TakenItemIds.empty()) co_return false;

  // Compares the objects and not the ids: after a reload, the same id belongs to a new object, and
  // progress set on the old one would be lost. The result is still true, because the items were
  // taken.
  if (FindActiveQuest(questId) != quest) {  // the quests were loaded again meanwhile, and may lack the given items
    _eventManager.Publish(meta::RequestGetQuestInfoEventArgs());
    co_return true;
  }
  // Counts what the services really took, which may differ from what was sent. A progress of 4
  // with 4 and 2 taken becomes 10.
  int64_t progress = objective->Progress();
  for (const core::CountedUniqueId& taken : response->TakenItemIds) progress += taken.Count;
  // Fetched again from the quest, because the pointer above only gives const access.
  quest->GetObjective(stageIndex, objectiveIndex)->SetProgressManually(progress);
  meta::QuestUtils::UpdateScriptingAfterManualProgressActualization(*quest, _eventManager);
  OnQuestAdvanced(quest);
  co_return true;
}

// Lets UpdateQuestProgress decide the quest's state, then moves the quest and tells the others.
// Pass a pointer of your own and not an element of ActiveQuests: the erase below shifts that list,
// and the quest is still used afterwards.
void ClientMetaQuestManager::OnQuestAdvanced(const meta::QuestPtr& quest) {
  using enum meta::QuestManagerUtils::UpdateQuestProgressResult;
  const auto [result, partialWipe] =
      meta::QuestManagerUtils::UpdateQuestProgress(*quest, &*_stageProgressChecker, &_eventManager);
  if (result != Active) {
    auto& finished =
        result == Completed ? _accountQuestInfo->CompletedQuests : _accountQuestInfo->ReadyToGiveRewardQuests;
    finished.push_back(
        {quest->Id, quest->Data, quest->GetCompletionType(), meta::QuestFactory::CreateStateIfHasOverrides(*quest)});
    std::erase(_accountQuestInfo->ActiveQuests, quest);
  }
  // Without a wipe, an active quest only needs its compressed state rewritten, while a finished
  // one makes the client ask for all quests again. With a wipe, no change is published, and the
  // request for it goes out only once the quest is Completed.
  if (!partialWipe) {
    PublishQuestInfoChangedEvent();
    if (result == Active)
      UpdateActiveQuestCompressed(*quest);
    else
      _eventManager.Publish(meta::RequestGetQuestInfoEventArgs());
  } else if (result == Completed) {
    meta::RequestPartialWipeEventArgs request;
    const meta::QuestCompletionType completionType = quest->GetCompletionType();
    if (const meta::PartialWipeParameter* parameter = partialWipe->CompletionTypeToParameter.Find(completionType))
      request.MessageBeforeWipe = parameter->MessageBeforeWipe;
    else
      kLog.Error("No patial wipe parameters (completionType={completionType})", completionType);
    // Also sent when no parameter was found, just without a message set here.
    _eventManager.Publish(std::move(request));
  }
}

// The answer carries all quests of the account, so both local forms are replaced. Unlike
// OnQuestInfoReceived, this doesn't initialize the current stages.
Task<UniqueId> ClientMetaQuestManager::TakeObjectiveItems(UniqueId questId, int32_t stageIndex,
                                                          int32_t objectiveIndex) {
  const auto run = Run<meta::TakeQuestItemsOperationResponse>(
      std::make_shared<meta::TakeQuestItemsOperationRequest>(questId, stageIndex, objectiveIndex));
  const std::shared_ptr<const meta::TakeQuestItemsOperationResponse> response = co_await run;
  if (!response) co_return UniqueId();
  HandleQuestInfo(response->AccountQuests);
  PublishQuestInfoChangedEvent();
  co_return response->QuestDataId;
}

Task<bool> ClientMetaQuestManager::TakeQuestRewards(UniqueId questId) {
  const auto run =
      Run<meta::TakeQuestRewardOperationResponse>(std::make_shared<meta::TakeQuestRewardOperationRequest>(questId));
  const std::shared_ptr<const meta::TakeQuestRewardOperationResponse> response = co_await run;
  // A refusal leaves the local quests untouched and publishes nothing.
  if (!response) co_return false;
  HandleQuestInfo(response->AccountQuests);
  PublishQuestInfoChangedEvent();
  co_return true;
}

}  // namespace battle
