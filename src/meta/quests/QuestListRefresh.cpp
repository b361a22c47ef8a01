/*
 * Keeps an account's quest lists current when they are read. The refresh first updates the dynamic
 * quests, then offers or accepts newly available ones, then selects the spoiler, and at last, if
 * the context's flag asks for it, replays the login rules on the active quests. These steps change
 * the same AccountQuests in place, so their order matters: each one sees the lists that the step
 * before has left. The remaining functions look up quests by data id, publish events and gather
 * notifications of a quest.
 */
#include <algorithm>
#include <utility>

#include "engine/log/Log.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/AccountEvents.h"
#include "meta/account/AccountItem.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/availability/QuestAvailabilityChecker.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/state/AccountNotifications.h"

namespace meta::QuestManagerUtils {

static const engine::Logger kLog = engine::Logger::Get("QuestManagerUtils");

AccountQuests& GetAccountQuestsAndRefresh(AccountContext& accountContext) {
  AccountQuests& accountQuests = accountContext.GetAccountQuests();
  // When this fails, the lists stay as they are. RefreshActiveQuestsProgress also stays set, so a
  // later call that gets past this point still does the login refresh.
  if (!ActualizeDynamicQuests(accountContext)) return accountQuests;
  ActualizeAvailableQuests(accountContext);
  // Must follow ActualizeAvailableQuests: a quest that has just been added there can't be the
  // spoiler any more.
  ActualizeQuestSpoiler(accountQuests, accountContext.GetRepositories().Quests);
  // The exchange clears the flag before the work begins, so one request leads to one refresh, even
  // if the work comes back here.
  if (std::exchange(accountContext.RefreshActiveQuestsProgress, false)) RefreshActiveQuestsProgress(accountContext);
  return accountQuests;
}

void ActualizeAvailableQuests(AccountContext& accountContext) {
  AccountQuests& accountQuests = accountContext.GetAccountQuests();
  QuestAvailabilityChecker availability = accountContext.GetQuestAvailabilityChecker();
  // The quests are collected first and added afterwards. Accepting one inside this loop would
  // change accountQuests while the checker still judges the others by it.
  std::vector<const QuestData*> found;
  for (const QuestDataPtr& data : accountContext.GetRepositories().Quests.GetAllDataInPriorityOrder()) {
    if (data->DisplayInfo.IsDynamicQuest() || !availability.IsQuestAvailable(accountQuests, *data)) continue;
    kLog.Info("Found new available quest (QuestDataId={QuestDataId})", data->Id);
    found.push_back(data.get());
  }
  if (found.empty()) return;

  const auto progressChecker = CreateStageProgressChecker(accountContext);
  std::vector<Notification> notifications;
  for (const QuestData* data : found) {
    // The notification carries the data id while the quest waits for the player, and the id of the
    // active quest once it is accepted. CollectActiveNotifications compares with this value.
    core::UniqueId questId = data->Id;
    if (data->AvailabilityInfo.CanBeAcceptedAutomatically(false)) {
      questId = HandleAcceptedQuest(accountContext, *data, *progressChecker).AcceptedQuest.Id;
      kLog.Info(
          "Automatically accept new quest (QuestDataId={QuestDataId};QuestId={QuestId};accountLevel={accountLevel})",
          data->Id, questId, accountContext.Account().GetLevel());
    } else {
      accountQuests.AvailableQuestsDataId.push_back(data->Id);
    }
    // Such quests have been added or accepted above like the others; the player just isn't told.
    if (data->AvailabilityInfo.IsShadowQuest || data->DisplayInfo.HideInOrdersList) continue;
    notifications.push_back(Notification::Create(
        std::make_shared<QuestNotification>(data->Id, questId, QuestNotificationType::NewQuest), false));
  }
  accountContext.AddNotifications(notifications);
}

// Keeps the current spoiler unless it has lost its data, may no longer be shown, or is already in
// one of the account's lists. A candidate replaces it only with a strictly lower number: with a
// current priority of 5, another quest with 5 changes nothing, but one with 3 takes over. Among
// equal candidates the first in the repository's order wins. Without any candidate the id becomes
// Empty.
void ActualizeQuestSpoiler(AccountQuests& accountQuests, const IQuestDataRepository& questDataRepository) {
  const core::UniqueId before = accountQuests.SpoilerQuestDataId;
  const QuestData* spoiler = before.IsEmpty() ? nullptr : questDataRepository.TryGetData(before);
  if (!spoiler && !before.IsEmpty()) {
    kLog.Error("Can't find quest data for actual spoiler (SpoilerQuestDataId={SpoilerQuestDataId})", before);
  } else if (spoiler &&
             (!spoiler->AvailabilityInfo.CanBeShownInSpoilers || AccountQuestsContain(accountQuests, before))) {
    spoiler = nullptr;
  }
  for (const QuestDataPtr& data : questDataRepository.GetAllDataInPriorityOrder()) {
    const QuestAvailabilityInfo& info = data->AvailabilityInfo;
    if (!info.CanBeShownInSpoilers || info.IsShadowQuest || AccountQuestsContain(accountQuests, data->Id)) continue;
    if (!spoiler || info.SpoilersPriority < spoiler->AvailabilityInfo.SpoilersPriority) spoiler = data.get();
  }
  accountQuests.SpoilerQuestDataId = spoiler ? spoiler->Id : core::UniqueId::Empty;
  if (accountQuests.SpoilerQuestDataId != before) {
    kLog.Info("Found new spoiler quest SpoilerQuestDataId={SpoilerQuestDataId}", accountQuests.SpoilerQuestDataId);
  }
}

// Also begins the waiting times of the current stage, which the login may have opened.
static QuestStateCompressed CreateStateAtLogin(const Quest& quest) {
  // Has to run before CreateStateFrom, or the returned state would lack what is begun here.
  if (const AbstractQuestStage* stage = quest.GetCurrentProgress().GetCurrentStageIfNotCompleted())
    ScriptingEventsUtils::InitializeObjectivesOnStageActivation(quest, stage->Index());
  return QuestFactory::CreateStateFrom(quest);
}

// Rebuilds each active quest from its state and writes the new state back into the same list
// element. A quest without stages doesn't fit its data: if the data still exists, the quest starts
// again, otherwise its state stays untouched.
void RefreshActiveQuestsProgress(AccountContext& accountContext) {
  const IQuestDataRepository& questDataRepository = accountContext.GetRepositories().Quests;
  std::vector<QuestStateCompressed> completed;
  for (QuestStateCompressed& state : accountContext.GetAccountQuests().ActiveQuests) {
    const QuestPtr quest = QuestFactory::CreateQuestFrom(state, questDataRepository);
    if (!quest->Stages.empty()) {
      QuestExtensions::RefreshQuestProgress(*quest, true, false);
      state = CreateStateAtLogin(*quest);
      if (quest->IsCompleted()) completed.push_back(state);
    } else if (const QuestData* data = questDataRepository.TryGetData(state.DataId)) {
      // The initial state comes with a new id, so the old one is kept and put back. Whatever
      // refers to the active quest by its id still finds it after the reset.
      const core::UniqueId questId = state.Id;
      state = QuestFactory::CreateQuestCompressedInInitialState(*data);
      state.Id = questId;
      state = CreateStateAtLogin(*QuestFactory::CreateQuestFrom(state, questDataRepository));
      kLog.Error(
          "Quest progress reset due to incompatible changes in quest data "
          "(QuestDataId={QuestDataId};QuestId={QuestId})",
          data->Id, questId);
    }
  }
  // Only after the loop, because this moves finished quests out of ActiveQuests, which the loop is
  // iterating over.
  UpdateQuestsProgress(accountContext, completed, true);
}

// Compares data ids in all four lists. The available list holds bare ids, hence the identity
// projection; active quests are compared by DataId, not by their own Id.
bool AccountQuestsContain(const AccountQuests& accountQuests, const core::UniqueId& questDataId) {
  const auto contains = [&](const auto& quests, auto id) {
    return std::ranges::find(quests, questDataId, id) != quests.end();
  };
  return contains(accountQuests.AvailableQuestsDataId, std::identity()) ||
         contains(accountQuests.ActiveQuests, &QuestStateCompressed::DataId) ||
         contains(accountQuests.ReadyToGiveRewardQuests, &ReadyToGiveRewardQuestInfo::QuestDataId) ||
         contains(accountQuests.CompletedQuests, &ReadyToGiveRewardQuestInfo::QuestDataId);
}

void PublishQuestTimeChanged(core::IEventPublisher& eventPublisher, engine::UtcTime utcNow) {
  eventPublisher.Publish(QuestTimeChangedEventArgs(utcNow));
}

// Appends to readNotifications without clearing it, so a caller can collect for several quests.
// Notifications of other kinds are passed over.
void CollectActiveNotifications(const AccountNotifications& notifications, const core::UniqueId& questId,
                                std::vector<core::UniqueId>& readNotifications) {
  for (const Notification& notification : notifications.Notifications) {
    const auto* quest = engine::As<QuestNotification>(notification.Data.get());
    if (quest && quest->QuestId == questId) readNotifications.push_back(notification.Id);
  }
}

void FirstLinkToExternalLoginProvider(core::ExternalLoginProvider externalLoginProvider,
                                      AccountContext& accountContext) {
  // Set before the event goes out, so that its handlers already see the provider in the account.
  accountContext.Account().ExternalLoginProvider = externalLoginProvider;
  FirstLinkToExternalLoginProviderEventArgs eventArgs;
  eventArgs.ExternalLoginProvider = externalLoginProvider;
  accountContext.PublishEvent(std::move(eventArgs));
}

}  // namespace meta::QuestManagerUtils
