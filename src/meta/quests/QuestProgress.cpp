/*
 * Moves quests through the lists of an account, from available to active and then to ready for a
 * reward or completed, and answers objectives that ask about the account's quests. Accepting a
 * quest and reporting progress both rebuild a Quest from its compressed state and pass it to
 * UpdateQuestProgress, whose result decides the list it goes to. The stage checker is built from
 * the account before quests are moved, so it works with the lists as they were at that point.
 * Finished quests without a reward to collect are filed by OnQuestCompleted.
 */
#include <algorithm>

#include "engine/log/Log.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/QuestModifiers.h"
#include "meta/quests/QuestUtils.h"
#include "meta/quests/daily/DynamicQuestDraw.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/quests/messages/QuestNotificationUtils.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/quests/objectives/StageProgressCheckers.h"
#include "meta/shelter/ShelterModuleChecker.h"
#include "meta/state/AccountNotifications.h"

namespace meta::QuestManagerUtils {

static const engine::Logger kLog = engine::Logger::Get("QuestManagerUtils");

// --- Finished quests

static ReadyToGiveRewardQuestInfo CreateInfo(const Quest& quest) {
  // The lists of ready and of completed quests hold the same kind of record, so both are filled
  // through this helper.
  return {quest.Id, quest.DataId(), quest.GetCompletionType(), QuestFactory::CreateStateIfHasOverrides(quest)};
}

// Files a quest that doesn't wait for the player to take a reward. Not every quest leaves a record
// in CompletedQuests: SaveAsCompletedRequired decides.
static void OnQuestCompleted(AccountContext& accountContext, const Quest& quest,
                             const RequestPartialWipeOnQuestCompleted* partialWipe) {
  if (quest.SaveAsCompletedRequired()) accountContext.GetAccountQuests().CompletedQuests.push_back(CreateInfo(quest));
  if (partialWipe) {
    // A quest with this modifier comes here without passing through the ready list, so the player
    // has no later chance to take its rewards and they are given now.
    RewardManager(accountContext).TryGiveRewards(quest);
    RequestPartialWipeEventArgs request;
    const QuestCompletionType completionType = quest.GetCompletionType();
    if (const PartialWipeParameter* parameter = partialWipe->CompletionTypeToParameter.Find(completionType)) {
      // The parameter is kept on the account context, while the event gets only the message. Which
      // parameter applies depends on how the quest ended.
      accountContext.PartialWipeRequested = *parameter;
      request.MessageBeforeWipe = parameter->MessageBeforeWipe;
    } else {
      kLog.Error("No partial wipe parameters (QuestDataId={QuestDataId};completionType={completionType})",
                 quest.DataId(), completionType);
    }
    accountContext.PublishEvent(std::move(request));
  }
  kLog.Info("Quest mark as completed (QuestDataId={QuestDataId};QuestId={QuestId})", quest.DataId(), quest.Id);
}

// --- Acceptance

std::optional<AcceptQuestResult> AcceptQuest(const core::UniqueId& questDataId, AccountContext& accountContext) {
  std::vector<core::UniqueId>& available = accountContext.GetAccountQuests().AvailableQuestsDataId;
  const auto offer = std::ranges::find(available, questDataId);
  if (offer == available.end()) {
    kLog.Error("Quest has not been accepted, because it was not found in available quests (QuestDataId={QuestDataId})",
               questDataId);
    return std::nullopt;
  }
  const QuestData* data = accountContext.GetRepositories().Quests.TryGetData(questDataId);
  if (!data) {
    kLog.Error("Quest has not been accepted, because it was not found in data repository (QuestDataId={QuestDataId})",
               questDataId);
    return std::nullopt;
  }
  // The iterator from the search is still valid, as nothing has changed the list since. From here
  // on data->Id is used, because questDataId might refer to the element just erased.
  available.erase(offer);
  // The temporary checker lives until the end of this statement, long enough for the call. It is
  // built before the new quest enters ActiveQuests, so it doesn't know this instance.
  AcceptQuestResult result = HandleAcceptedQuest(accountContext, *data, *CreateStageProgressChecker(accountContext));
  kLog.Info("Quest accepted (QuestDataId={QuestDataId};QuestId={QuestId};accountLevel={accountLevel})", data->Id,
            result.AcceptedQuest.Id, accountContext.Account().GetLevel());
  accountContext.PublishEvent(
      QuestProgressChangedEventArgs(accountContext.GetAccountId(), data->Id, 0, QuestState::InProgress));
  accountContext.ProcessEvents();
  return result;
}

// Creates the quest in its initial state and files it by the result of a first update, since
// objectives may be met already. The caller removes the offer; this method doesn't look at the
// available quests.
AcceptQuestResult HandleAcceptedQuest(AccountContext& accountContext, const QuestData& questData,
                                      IStageProgressChecker& progressChecker, const QuestDescription* description) {
  AccountQuests& accountQuests = accountContext.GetAccountQuests();
  const QuestPtr quest = QuestFactory::CreateQuestFrom(QuestFactory::CreateQuestCompressedInInitialState(questData),
                                                       accountContext.GetRepositories().Quests);
  // Has to come before the first update, which evaluates the objectives prepared here.
  InitializeCurrentStageOnStartIfNeed(*quest, accountContext.GetEventPublisher());
  if (quest->IsDynamicQuest()) {
    // The slot is matched by data id, as the new quest's own id can't be known to it yet.
    for (const QuestSlot& slot : accountQuests.DynamicQuestSlots)
      if (slot.CurrentQuestDataId == questData.Id) PrepareAcceptedDynamicQuest(slot, description, *quest);
  }
  const QuestProgressUpdate update = UpdateQuestProgress(*quest, &progressChecker, nullptr);

  // Taken after the update, so the stored state includes progress made on activation.
  AcceptQuestResult result{QuestFactory::CreateStateFrom(*quest)};
  if (update.Result == UpdateQuestProgressResult::Active) {
    accountQuests.ActiveQuests.push_back(result.AcceptedQuest);
    return result;
  }
  kLog.Info("New quest became completed on activation (QuestDataId={QuestDataId};QuestId={QuestId})", questData.Id,
            quest->Id);
  // A dynamic quest always waits for its reward to be taken, because its slot stays occupied until the period is over.
  result.ReadyToGiveReward = update.Result == UpdateQuestProgressResult::ReadyToGiveReward || quest->IsDynamicQuest();
  if (result.ReadyToGiveReward) {
    accountQuests.ReadyToGiveRewardQuests.push_back(CreateInfo(*quest));
  } else {
    if (quest->IsShadowQuest())
      kLog.Info("Shadow quest mark as completed (QuestDataId={QuestDataId};QuestId={QuestId})", questData.Id,
                quest->Id);
    OnQuestCompleted(accountContext, *quest, update.PartialWipe);
  }
  return result;
}

// Does nothing for a quest with no stage left. Objectives are initialised before the events go
// out, so that handlers don't meet them unprepared.
void InitializeCurrentStageOnStartIfNeed(const Quest& quest, core::IEventPublisher& eventPublisher) {
  const AbstractQuestStage* stage = quest.GetCurrentProgress().GetCurrentStageIfNotCompleted();
  if (!stage) return;
  ScriptingEventsUtils::InitializeObjectivesOnStageActivation(quest, stage->Index());
  ScriptingEventsUtils::PublishEventsOnStageActivation(quest, stage->Index(), eventPublisher);
}

// --- Progress

static bool IsExpired(const Quest& quest) {
  // For a quest that is not dynamic this stays null, so such a quest never counts as expired, even
  // if it has a timed objective.
  const RelativeTimeObjective* timed = quest.IsDynamicQuest() ? QuestUtils::GetTimedObjective(quest) : nullptr;
  return timed && timed->IsCompleted();
}

// Merges reported states into the active quests. The stored list leads: a quest that wasn't
// reported is kept as it is, and a reported state that matches no active quest is ignored. With A,
// B and C active and B and X reported, A and C are copied over, B is updated and X has no effect.
void UpdateQuestsProgress(AccountContext& accountContext, std::span<const QuestStateCompressed> questStates,
                          bool needCreateNotifications) {
  AccountQuests& accountQuests = accountContext.GetAccountQuests();
  const IQuestDataRepository& questDataRepository = accountContext.GetRepositories().Quests;
  const auto progressChecker = CreateStageProgressChecker(accountContext);
  std::vector<Notification> notifications;
  // The remaining quests are gathered in a new list, because the loop below still reads the old
  // one through references.
  std::vector<QuestStateCompressed> active;
  bool hasUpdated = false;
  for (const QuestStateCompressed& stored : accountQuests.ActiveQuests) {
    // Matched by Id and not by DataId, since several active dynamic quests can share one DataId.
    const auto reported = std::ranges::find(questStates, stored.Id, &QuestStateCompressed::Id);
    if (reported == questStates.end()) {
      active.push_back(stored);
      continue;
    }
    hasUpdated = true;
    const QuestPtr quest = QuestFactory::CreateQuestFrom(*reported, questDataRepository);
    const QuestProgressUpdate update =
        UpdateQuestProgress(*quest, progressChecker.get(), &accountContext.GetEventPublisher());
    switch (update.Result) {
      case UpdateQuestProgressResult::Active: {
        // This leaves only the switch: the expired quest is not copied to the new list and so
        // stops being active, but the log line below is still written.
        if (IsExpired(*quest)) break;
        active.push_back(QuestFactory::CreateStateFrom(*quest));
        // The stored state is rebuilt as a quest as well, because progress can only be compared
        // between two QuestProgress values.
        const QuestPtr before = QuestFactory::CreateQuestFrom(stored, questDataRepository);
        const QuestProgress oldProgress = before->GetCurrentProgress(), progress = quest->GetCurrentProgress();
        if (progress.IsStageOrObjectiveProgressReached(oldProgress))
          QuestNotificationUtils::CreateQuestNotifications(*quest, notifications, oldProgress, progress, false);
        break;
      }
      case UpdateQuestProgressResult::ReadyToGiveReward:
        // The quest isn't added to the new active list, so it moves from one list to the other.
        accountQuests.ReadyToGiveRewardQuests.push_back(CreateInfo(*quest));
        notifications.push_back(Notification::Create(
            std::make_shared<QuestNotification>(quest->DataId(), quest->Id, QuestNotificationType::Completed), false));
        kLog.Info("Quest become ready to give reward (QuestDataId={QuestDataId};QuestId={QuestId})", quest->DataId(),
                  quest->Id);
        break;
      case UpdateQuestProgressResult::Completed:
        OnQuestCompleted(accountContext, *quest, update.PartialWipe);
        break;
    }
    kLog.Info(
        "Updated quest progress (QuestDataId={QuestDataId};CurrentStageIndex={CurrentStageIndex};"
        "UpdateQuestProgressResult={UpdateQuestProgressResult};accountLevel={accountLevel})",
        quest->DataId(), quest->GetCurrentProgress().CurrentStageIndex, static_cast<int>(update.Result),
        accountContext.Account().GetLevel());
  }
  // If no report matched an active quest, the account is left untouched.
  if (!hasUpdated) return;
  // Safe to replace only after the loop, as stored refers to elements of this list.
  accountQuests.ActiveQuests = std::move(active);
  if (!ActualizeDynamicQuests(accountContext)) return;
  ActualizeAvailableQuests(accountContext);
  if (needCreateNotifications) accountContext.AddNotifications(notifications);
}

// Advances the stages and tells the caller where the quest belongs now, without changing the
// account. Both pointers are handed on as they are; activation passes no publisher. The modifier
// in the result belongs to the data of the quest and is null if there is none.
QuestProgressUpdate UpdateQuestProgress(Quest& quest, IStageProgressChecker* stageProgressChecker,
                                        core::IEventPublisher* eventPublisher) {
  quest.UpdateNewStagesProgressIfNeed(stageProgressChecker, eventPublisher);
  // The default update stands for a quest that is still going on.
  if (!quest.IsCompleted()) return {};
  const auto* partialWipe = engine::As<RequestPartialWipeOnQuestCompleted>(
      ModifiersHandler::Find(quest.Data->Modifiers, RequestPartialWipeOnQuestCompleted::StaticType()));
  // One of these conditions is enough to skip the wait for a reward. A quest in the orders list
  // with a reward and no wipe becomes ready to give it, while the same quest hidden from the list
  // is completed at once, though it has a reward.
  const bool isFiledAtOnce = quest.IsShadowQuest() || quest.Data->DisplayInfo.HideInOrdersList || partialWipe ||
                             !quest.GetReward(quest.GetCompletionType());
  return {isFiledAtOnce ? UpdateQuestProgressResult::Completed : UpdateQuestProgressResult::ReadyToGiveReward,
          partialWipe};
}

// --- State of the account for objectives

QuestChecker::QuestChecker(const IQuestDataRepository& questDataRepository, const AccountQuests& accountQuests)
    : _questDataRepository(questDataRepository) {
  for (const QuestStateCompressed& quest : accountQuests.ActiveQuests) {
    // The map keeps the first state for each data id. If two active quests share one, the second
    // is left out, and this is logged as an error only when the data is found and the quest is not
    // dynamic.
    if (_activeQuestStates.emplace(quest.DataId, quest).second) continue;
    const QuestData* data = questDataRepository.TryGetData(quest.DataId);
    if (data && !data->DisplayInfo.IsDynamicQuest())
      kLog.Error("QuestChecker: Failed to add quest (QuestId={QuestId}; QuestDataId={QuestDataId})", quest.Id,
                 quest.DataId);
  }
  // Calendars bring the same quests again, so one can be here several times.
  for (const ReadyToGiveRewardQuestInfo& quest : accountQuests.CompletedQuests)
    _completedQuestIds.insert(quest.QuestDataId);
}

// Compares objectives by position. Targets 3 and 1 match stored progress 3 and 1, but not 3 and 0;
// lists of different length never match.
static bool HasReachedTargets(const QuestStageData& data, const QuestStageCompressed& state) {
  return std::ranges::equal(data.Objectives, state.Objectives, [](const auto& objective, const auto& stored) {
    return objective->Data->TargetProgress == stored.Progress;
  });
}

// Despite its name, questId is a data id here: the repository and both collections are searched
// with it. An active quest qualifies when the stored stages are as many as in the data and each
// has reached its targets.
bool QuestChecker::IsReadyToGiveReward(const core::UniqueId& questId) const {
  if (IsCompleted(questId)) return true;
  const QuestData* data = _questDataRepository.TryGetData(questId);
  const auto active = _activeQuestStates.find(questId);
  return data && active != _activeQuestStates.end() &&
         std::ranges::equal(data->Stages, active->second.Stages, HasReachedTargets);
}

// Takes a data id too. A completed quest has all its stages behind it, so the index isn't looked
// at in that case.
bool QuestChecker::IsStageCompleted(const core::UniqueId& questId, int32_t stageIndex) const {
  if (IsCompleted(questId)) return true;
  const QuestData* data = _questDataRepository.TryGetData(questId);
  const auto active = _activeQuestStates.find(questId);
  if (!data || active == _activeQuestStates.end()) return false;
  if (stageIndex == 0) return true;  // for stage 0 it's enough that the quest is active
  // A negative index becomes a huge unsigned number, so the bounds check below rejects it as well:
  // -1 turns into the largest size_t. Both lists are checked, since the stored state may have
  // fewer or more stages than the data.
  const auto index = static_cast<size_t>(stageIndex);
  return index < active->second.Stages.size() && index < data->Stages.size() &&
         HasReachedTargets(data->Stages[index], active->second.Stages[index]);
}

std::unique_ptr<IStageProgressChecker> CreateStageProgressChecker(const AccountContext& accountContext) {
  // Bundles the partial checkers with the one that uses them, so that the caller has a single
  // object to own.
  struct Checker final : IStageProgressChecker {
    explicit Checker(const AccountContext& context)
        : modules(context),
          quests(context.GetRepositories().Quests, context.GetAccountQuests()),
          mailbox(MailboxManagerUtils::GetMailboxChecker(context)),
          checker(modules, quests, mailbox, context.Account(), context.ItemsManager()) {}
    std::optional<int64_t> GetProgress(const QuestObjective& objective) override {
      return checker.GetProgress(objective);
    }

    const ShelterModuleChecker modules;
    const QuestChecker quests;
    const MailboxManagerUtils::MailboxChecker mailbox;
    // Must stay the last member. Members are initialised in the order of declaration, and this one
    // is built from the three above.
    StageProgressDefaultChecker checker;
  };
  return std::make_unique<Checker>(accountContext);
}

}  // namespace meta::QuestManagerUtils
