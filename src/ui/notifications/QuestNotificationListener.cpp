/*
 * Turns quest notifications into notes and picks the quest line to show at the moment. Both rely
 * on _questInfo, so InitializeFrom stores the options and the quest info before it subscribes or
 * replays anything. HandleNotifications passes on changed objectives at once and gathers new
 * quests, completed objectives and completed quests, with at most one note for each of these
 * kinds. GetNotificationData needs no delivery: it asks three status methods in an order that
 * depends on IsSessionState and returns the first answer.
 */
#include "ui/notifications/QuestNotificationListener.h"

#include <algorithm>
#include <array>

#include "battle/client/localization/LocalizedTexts.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/availability/OnMapQuestFilter.h"
#include "meta/quests/messages/QuestNotification.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/framework/QuestTexts.h"
#include "ui/items/views/interactions/QuestItems.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui {

using meta::QuestNotification;
using meta::QuestNotificationType;
using OptionalData = std::optional<QuestNotificationListener::Data>;
using State = NotificationController::State;

void QuestNotificationListener::Describe(engine::TypeBuilder<QuestNotificationListener>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>();
  t.Field("_questCompleteText", &QuestNotificationListener::_questCompleteText);
  t.Field("_questAvailableText", &QuestNotificationListener::_questAvailableText);
  t.Field("_objectiveFormat", &QuestNotificationListener::_objectiveFormat);
  t.Field("_objectiveCompletedFormat", &QuestNotificationListener::_objectiveCompletedFormat);
}

void QuestNotificationListener::InjectFrom(engine::Scope& scope) {
  scope.Get(_eventManager, _clientNotificationManager, _uiItemsManager, _localizationHelper);
}

void QuestNotificationListener::InitializeFrom(const meta::QuestInfo& questInfo, Options options) {
  // Removes the subscriptions of an earlier call, which would otherwise handle each event twice.
  // It also resets the options, so the new ones must be stored after it.
  Shutdown();
  _options = std::move(options);
  // Already calls HandleQuestChanging, so the receiver must be ready before InitializeFrom is
  // called.
  SetQuestInfo(questInfo);
  if (!_options.IsSessionState) {
    _eventManager->Subscribe<meta::QuestInfoChangedEventArgs>(
        [this](const meta::QuestInfoChangedEventArgs& eventArgs) { SetQuestInfo(*eventArgs.QuestInfo); }, this);
    // Unread notifications are replayed as known, which leaves out completed objectives. In a
    // session there is no replay, and the quest info isn't followed by event either.
    if (const auto* notifications = _clientNotificationManager->GetNotifications())
      HandleNotifications(notifications->Notifications, true);
  }
  _eventManager->Subscribe<meta::NewNotificationsEventArgs>(
      [this](const meta::NewNotificationsEventArgs& eventArgs) {
        HandleNotifications(eventArgs.Notifications, eventArgs.ClearMessages);
      },
      this);
}

void QuestNotificationListener::Shutdown() {
  _eventManager->UnsubscribeByKey(this);
  _options = {};
}

void QuestNotificationListener::SetQuestInfo(const meta::QuestInfo& questInfo) {
  _questInfo = questInfo;
  // Rebuilt with every new quest info, not just the first. CreateNote makes no completion note for
  // the quests in this list.
  _readyToGiveRewardsAtStart.clear();
  for (const meta::ReadyToGiveRewardQuest& quest : questInfo.ReadyToGiveRewardQuests)
    _readyToGiveRewardsAtStart.push_back(quest.QuestId);
  if (_options.HandleQuestChanging) _options.HandleQuestChanging();
}

// --- Notifications

void QuestNotificationListener::HandleNotifications(std::span<const meta::Notification> notifications, bool areKnown) {
  const auto pass = [this](const Data& data) {
    if (_options.HandleNotification) _options.HandleNotification(data);
  };
  // The numeric value of the notification's type is the index here, so the order of the slots must
  // match that of the enum.
  std::array<OptionalData, 3> batch;  // for new quests, completed objectives, completed quests
  bool hasQuestChanged = false;
  for (const meta::Notification& notification : notifications) {
    const auto* data = engine::As<QuestNotification>(notification.Data.get());
    if (!data) continue;
    if (areKnown && data->Type == QuestNotificationType::ObjectiveCompleted) continue;  // told when it happened
    if (data->Type == QuestNotificationType::ObjectiveChanged) {
      // The status needs the quest's current progress, so only active quests will do; a change to
      // any other is skipped.
      const auto quest = std::ranges::find(_questInfo.ActiveQuests, data->QuestId, &meta::Quest::Id);
      if (quest == _questInfo.ActiveQuests.end()) continue;
      const OptionalData status = CreateObjectiveStatus(quest->get(), data->ObjectiveIndex);
      if (!status) continue;
      hasQuestChanged = true;
      // Passed on at once, ahead of the batch. It keeps the reason that CreateStatus has made and
      // not the one from the delivery.
      pass(*status);
    } else if (const auto slot = static_cast<size_t>(data->Type); slot >= batch.size()) {
      // Types beyond the three slots go through one by one, with the reason but without any text.
      // A negative value would end up here too, as the cast makes it a huge index.
      pass({.NotificationData = notification.Data, .State = State::Yellow});
    } else if (!batch[slot]) {
      // The first notification that yields a note takes the slot. Of two new quests in a delivery
      // only the first is told, but if that one gives nothing, the slot stays open for the second.
      batch[slot] = CreateNote(*data);
      if (batch[slot]) batch[slot]->NotificationData = notification.Data;
    }
  }
  // The notes leave in the order of the slots, whatever their order in the delivery: new quests,
  // then objectives, then completed quests.
  for (const OptionalData& data : batch)
    if (data) pass(*data);
  // Called once for a delivery, however many objectives have changed, and after its notes.
  if (hasQuestChanged && _options.HandleQuestChanging) _options.HandleQuestChanging();
}

// Later matches overwrite earlier ones, so an active quest wins over one that awaits its reward,
// and that one over an available quest. The last two lists match by the quest's own id or by that
// of its data, since callers may hold either. Shadow quests count as not found.
const meta::QuestData* QuestNotificationListener::FindQuestData(const core::UniqueId& questId) const {
  const meta::QuestData* found = nullptr;
  for (const meta::QuestDataPtr& quest : _questInfo.AvailableQuests)
    if (quest->Id == questId) found = quest.get();
  for (const meta::ReadyToGiveRewardQuest& quest : _questInfo.ReadyToGiveRewardQuests)
    if (quest.QuestId == questId || quest.Data->Id == questId) found = quest.Data.get();
  for (const meta::QuestPtr& quest : _questInfo.ActiveQuests)
    if (quest->Id == questId || quest->DataId() == questId) found = quest->Data.get();
  return found && !found->AvailabilityInfo.IsShadowQuest ? found : nullptr;
}

OptionalData QuestNotificationListener::CreateNote(const QuestNotification& notification) const {
  const meta::QuestData* quest = FindQuestData(notification.QuestId);
  if (!quest) return {};
  Data data{.State = State::Yellow, .Title = battle::TextOf(quest->LocalizedName)};
  if (notification.Type == QuestNotificationType::ObjectiveCompleted) return CreateObjectiveNote(notification, *quest);
  if (notification.Type == QuestNotificationType::NewQuest) {
    data.Description = _questAvailableText.Text();
    return data;
  }
  // Only completed quests get this far. One that already awaited its reward in the latest quest
  // info makes no note.
  if (std::ranges::count(_readyToGiveRewardsAtStart, notification.QuestId) != 0) return {};
  data.Description = _questCompleteText.Text();
  data.IsToggle = true;
  return data;
}

OptionalData QuestNotificationListener::CreateObjectiveNote(const QuestNotification& notification,
                                                            const meta::QuestData& quest) const {
  // The casts turn a negative index into a huge one, so a single comparison with the size rejects
  // both ends: -1 fails just like an index equal to the size.
  const auto stageIndex = static_cast<size_t>(notification.StageIndex);
  if (stageIndex >= quest.Stages.size()) return {};
  const meta::QuestStageData& stage = quest.Stages[stageIndex];
  const auto objectiveIndex = static_cast<size_t>(notification.ObjectiveIndex);
  // HideInBattleSession matters only in a session; elsewhere the same stage still gives a note.
  if ((_options.IsSessionState && stage.HideInBattleSession) || objectiveIndex >= stage.Objectives.size()) return {};
  const meta::QuestObjective& objective = *stage.Objectives[objectiveIndex];
  if (objective.Data->HideInObjectives || objective.Data->HideInNotifications) return {};
  return Data{.State = State::Yellow,
              .Title = battle::TextOf(quest.LocalizedName),
              .Description = GetObjectiveLine(objective, true),
              .IsToggle = true};
}

std::string QuestNotificationListener::GetObjectiveLine(const meta::QuestObjective& objective, bool isCompleted) const {
  const meta::QuestObjective::ReadonlyData& data = *objective.Data;
  if (data.LocalizedDescription.IsEmpty()) return {};
  // A completed objective shows its target as the progress, whatever count it holds: with a target
  // of 5 and a count of 4, the line gets 5 of 5.
  const int64_t target = objective.TargetProgress(), progress = isCompleted ? target : objective.Progress();
  engine::LocalizedString description = core::LocalizationUtils::CreateLocalizedString(data.LocalizedDescription);
  engine::LocalizedString line = isCompleted ? _objectiveCompletedFormat : _objectiveFormat;
  // The objective's own format replaces only the one for running objectives; completed ones keep
  // the common format.
  if (!isCompleted && data.OverrideNotificationDescriptionFormat)
    core::LocalizationUtils::CopyFrom(line, data.NotificationDescriptionFormat);
  // Both texts may contain the objective's variables, so each is filled. The description goes into
  // the line only afterwards, when its own variables have their values.
  for (engine::LocalizedString* each : {&description, &line})
    QuestUtils::LocalizeObjective(*each, &objective, *_localizationHelper, progress, target);
  LocalizationHelper::ApplyOrAddValue(line, "description", description);
  return line.Text();
}

// --- The quest to go on with

OptionalData QuestNotificationListener::GetNotificationData() const {
  using Status = OptionalData (QuestNotificationListener::*)() const;
  using Self = QuestNotificationListener;
  // In a session the active quest comes first. At home a quest that awaits its reward does, and
  // available quests are the last resort.
  const std::array<Status, 3> inRaid = {&Self::GetActiveQuestStatus, &Self::GetReadyToGiveRewardStatus,
                                        &Self::GetCompletedActiveQuestStatus};
  const std::array<Status, 3> atHome = {&Self::GetReadyToGiveRewardStatus, &Self::GetActiveQuestStatus,
                                        &Self::GetAvailableQuestStatus};
  // A status method that finds nothing returns no value, and the next one is asked.
  for (const Status status : _options.IsSessionState ? inRaid : atHome)
    if (OptionalData data = (this->*status)()) return data;
  return {};
}

bool QuestNotificationListener::IsShown(const meta::Quest& quest) const {
  // A quest without an unfinished stage or an active objective has no line to show, so completed
  // quests fail here.
  const meta::AbstractQuestStage* stage = quest.GetCurrentProgress().GetCurrentStageIfNotCompleted();
  const meta::QuestObjective* objective = stage ? stage->GetFirstActiveObjective() : nullptr;
  return objective && !quest.IsShadowQuest() && !objective->Data->HideInNotifications &&
         !(_options.IsSessionState && stage->Data.HideInBattleSession) &&
         (!_options.QuestFilter || _options.QuestFilter->IsCurrentObjectiveCompatible(quest));
}

OptionalData QuestNotificationListener::GetActiveQuestStatus() const {
  const meta::Quest* best = nullptr;
  // Only a strictly higher priority replaces the best so far, so the first of equals stays: with
  // 1, 3 and 3 the second quest is chosen.
  for (const meta::QuestPtr& quest : _questInfo.ActiveQuests)
    if (IsShown(*quest) &&
        (!best || quest->Data->DisplayInfo.DisplayPriority > best->Data->DisplayInfo.DisplayPriority))
      best = quest.get();
  // -1 asks for the first active objective. If no quest was found, best is null and the result is
  // empty.
  return CreateObjectiveStatus(best, -1);
}

OptionalData QuestNotificationListener::GetReadyToGiveRewardStatus() const {
  // One unfinished active quest marked AboveCompletedQuests is enough to hold back the reward
  // status, so GetNotificationData goes on to its next candidate.
  const bool isOutranked = std::ranges::any_of(_questInfo.ActiveQuests, [](const meta::QuestPtr& quest) {
    return !quest->IsShadowQuest() && quest->Data->DisplayInfo.AboveCompletedQuests && !quest->IsCompleted();
  });
  if (isOutranked || _questInfo.ReadyToGiveRewardQuests.empty()) return {};
  return CreateStatus(*_questInfo.ReadyToGiveRewardQuests.front().Data, _questCompleteText.Text(), nullptr, true);
}

OptionalData QuestNotificationListener::GetCompletedActiveQuestStatus() const {
  // The first completed quest decides. If CreateStatus turns it down, the later ones aren't tried.
  for (const meta::QuestPtr& quest : _questInfo.ActiveQuests)
    if (!quest->IsShadowQuest() && quest->IsCompleted())
      return CreateStatus(*quest->Data, _questCompleteText.Text(), nullptr, true);
  return {};
}

OptionalData QuestNotificationListener::GetAvailableQuestStatus() const {
  for (const meta::QuestDataPtr& quest : _questInfo.AvailableQuests)
    if (!quest->AvailabilityInfo.IsShadowQuest && !quest->DisplayInfo.HideInOrdersList)
      return CreateStatus(*quest, _questAvailableText.Text(), nullptr, {});
  return {};
}

OptionalData QuestNotificationListener::CreateObjectiveStatus(const meta::Quest* quest, int32_t objectiveIndex) const {
  const auto* stage = quest ? quest->GetCurrentProgress().GetCurrentStageIfNotCompleted() : nullptr;
  // A null quest is allowed and gives nothing. The index may come from a notification, so it is
  // checked against the stage the quest is in now; with 2 objectives, 2 is rejected while -1
  // passes and selects the first active one.
  if (!stage || objectiveIndex >= stage->GetObjectivesCount()) return {};
  const meta::QuestObjective* objective =
      objectiveIndex < 0 ? stage->GetFirstActiveObjective() : stage->GetObjective(objectiveIndex);
  if (!objective) return {};
  std::vector<items::ItemPtr> items;
  QuestUtils::CollectUiItemsForObjective(*_uiItemsManager, *objective, items);
  // The tick is false and not absent, so the note shows an empty box, or the first item in place
  // of it.
  return CreateStatus(*quest->Data, GetObjectiveLine(*objective, false), items.empty() ? nullptr : items.front(),
                      false);
}

OptionalData QuestNotificationListener::CreateStatus(const meta::QuestData& quest, std::string description,
                                                     items::ItemPtr item, std::optional<bool> isCompleted) const {
  // Absent and false both mean not done; they differ only in whether the note has a box.
  const bool isDone = isCompleted.value_or(false);
  if (quest.AvailabilityInfo.IsShadowQuest || (isDone && quest.DisplayInfo.HideInOrdersList)) return {};
  const auto type = isDone ? QuestNotificationType::Completed : QuestNotificationType::ObjectiveCompleted;
  // A status doesn't stem from a delivery, so it gets a reason of its own. Each call makes a new
  // object, so two statuses of the same quest are never equal by ==, though IsCompareView can
  // still match them. The type is ObjectiveCompleted for whatever isn't done, even for an
  // available quest.
  return Data{.NotificationData = std::make_shared<QuestNotification>(quest.Id, core::UniqueId::Empty, type),
              .State = isDone ? State::Yellow : State::Green,
              .Title = quest.LocalizedName.IsEmpty() ? std::string() : battle::TextOf(quest.LocalizedName),
              .Description = std::move(description),
              .Item = std::move(item),
              .IsToggle = isCompleted};
}

}  // namespace ui
