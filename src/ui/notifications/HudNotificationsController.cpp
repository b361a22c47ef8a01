/*
 * Shows notifications one at a time and files them in a list sorted by priority. The listeners
 * push into _notificationsQueue, OnUpdate takes one from it while _canShowNext is set and the feed
 * isn't locked, and Show gives it to the pinned controller, whose callback leads to OnShown.
 * Ticking stops when the queue runs dry, so code that brings new work has to call
 * SetTicking(true). _isSessionState tells raids, which then pin a status, from home, where
 * outdated and already told news is left out.
 */
#include "ui/notifications/HudNotificationsController.h"

#include <algorithm>

#include "battle/client/loading/SceneManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/events/TrustedEvents.h"
#include "meta/lobby/SkillHubManager.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/shelter/ShelterNotifications.h"
#include "meta/state/CraftBench.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/notifications/ListNotificationController.h"
#include "ui/notifications/NotificationsListener.h"
#include "ui/notifications/PinnedNotificationController.h"
#include "ui/notifications/QuestNotificationListener.h"
#include "ui/notifications/ToldNews.h"
#include "ui/screens/UiEvents.h"

namespace ui {

void HudNotificationsController::Describe(engine::TypeBuilder<HudNotificationsController>& t) {
  t.Base<AbstractController>().Implements<battle::IQuestUiElementGuidelineController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &HudNotificationsController::_view);
  t.Field("_onlyQuestNotifications", &HudNotificationsController::_onlyQuestNotifications);
  t.Field("_checkAlertChanges", &HudNotificationsController::_checkAlertChanges);
  t.Field("_autoPlay", &HudNotificationsController::_autoPlay);
  t.Field("_notificationsListener", &HudNotificationsController::_notificationsListener);
  t.Field("_questNotificationListener", &HudNotificationsController::_questNotificationListener);
  t.Field("_pinnedNotificationController", &HudNotificationsController::_pinnedNotificationController);
  t.Field("_listNotificationController", &HudNotificationsController::_listNotificationController);
  t.Field("_guidelineView", &HudNotificationsController::_guidelineView);
  t.Method("OpenQuests", &HudNotificationsController::OpenQuests);
  t.Method("UnlockAnimation", &HudNotificationsController::UnlockAnimation);
}

void HudNotificationsController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _alertNotificationManager, _analyticManager, _sceneManager);
  // These two may be null. CanInteract allows for a missing guideline manager, and the code that
  // uses _toldNews runs only at home.
  _questGuidelineManager = scope.TryGet<QuestGuidelineManager>();
  _toldNews = scope.TryGet<ToldNews>();
}

void HudNotificationsController::InitializeFrom(const meta::QuestInfo& questInfo, bool isSessionState,
                                                const meta::OnMapQuestFilter* questFilter) {
  // Has to run before _isSessionState is overwritten: Shutdown reads the old value to know whether
  // _notificationsListener was started. On the first call it does nothing.
  Shutdown();
  _isInitialized = true;
  _isSessionState = isSessionState;
  // The last run may have ended with a note still up, before OnShown could set this again.
  _canShowNext = true;
  _isLocked = !_autoPlay;
  if (_pinnedNotificationController) _pinnedNotificationController->InitializeFrom(*this);
  if (_listNotificationController) {
    _eventManager->Subscribe<meta::ShelterModuleOpenedEventArgs>(
        [this](const auto&) {
          if (_listNotificationController->IsExpand()) _listNotificationController->HideNotificationsList();
        },
        this);
    _listNotificationController->InitializeFrom(*this);
  }
  const auto push = [this](const Data& data) { PushNewNotification(data); };
  if (!isSessionState && _notificationsListener) _notificationsListener->InitializeFrom(push);
  // A quest change queues nothing by itself. It restarts the ticking, and in a raid OnUpdate then
  // finds the queue empty and renews the pinned status.
  if (_questNotificationListener)
    _questNotificationListener->InitializeFrom(questInfo, {.IsSessionState = isSessionState,
                                                           .QuestFilter = questFilter,
                                                           .HandleNotification = push,
                                                           .HandleQuestChanging = [this] { SetTicking(true); }});
  if (_checkAlertChanges) _alertNotificationManager->Subscribe([this] { OnAlertChanges(); }, this, true);
  SetTicking(_autoPlay);
}

void HudNotificationsController::Shutdown() {
  // Clears the flag and tests its old value in one step, so a second call, or one before
  // InitializeFrom, does nothing.
  if (!std::exchange(_isInitialized, false)) return;
  SetTicking(false);
  _alertNotificationManager->UnsubscribeByKey(this);
  _eventManager->UnsubscribeByKey(this);
  if (_questNotificationListener) _questNotificationListener->Shutdown();
  if (!_isSessionState && _notificationsListener) _notificationsListener->Shutdown();
  if (_pinnedNotificationController) _pinnedNotificationController->Shutdown();
  _notificationsQueue.clear();
  // Only the records go here. The entries on the screen are removed by the list controller's own
  // InitializeFrom.
  _notifications.clear();
}

void HudNotificationsController::PushNewNotification(const Data& data) {
  if (_onlyQuestNotifications && !engine::As<meta::QuestNotification>(data.NotificationData.get())) return;
  // Drops only what is still waiting: a notification that has left the queue can be pushed again.
  if (std::ranges::find(_notificationsQueue, data) != _notificationsQueue.end()) return;
  _notificationsQueue.push_back(data);
  // While locked, the queue just fills up; UnlockAnimation starts the ticking later.
  if (!_isLocked) SetTicking(true);
}

// Filters only what has gathered in the queue so far. Quest and skill news pushed after this call
// is shown as usual.
void HudNotificationsController::UnlockAnimation() {
  _isLocked = false;
  // Raids tell how far the quests are, and their results tell of skill points.
  if (!_isSessionState)
    std::erase_if(_notificationsQueue, [](const Data& data) {
      const core::INotificationData* reason = data.NotificationData.get();
      return engine::As<meta::QuestNotification>(reason) || engine::As<meta::SkillNotification>(reason);
    });
  SetTicking(true);
}

// --- The queue

void HudNotificationsController::OnUpdate() {
  // A note that is still up holds back the rest of the queue until OnShown or DropNote.
  if (!_canShowNext || _isLocked) return;
  if (_notificationsQueue.empty()) {
    SetTicking(false);
    if (_isSessionState) UpdatePinnedNotification();
    return;
  }
  // Moved out first, because pop_front destroys the element.
  const Data next = std::move(_notificationsQueue.front());
  _notificationsQueue.pop_front();
  // The order of the tests matters: WasTold also records the news, and outdated news must not be
  // recorded as told. The same goes for the notes dropped below: the comma expression records each
  // one, then yields true to erase it. Of three waiting letters with one text, the first is shown,
  // two are erased and all three count as told.
  if (!_isSessionState) {
    if (IsOutdated(next) || WasTold(next)) return;
    // A single note stands for all news with this text, such as several letters.
    std::erase_if(_notificationsQueue,
                  [&](const Data& data) { return data.Description == next.Description && (WasTold(data), true); });
  }
  Show(next, false, _notificationsQueue.empty());
}

void HudNotificationsController::Show(const Data& data, bool isPinned, bool isLast) {
  // Brings back the entry that UpdatePinnedNotification may have hidden in the list while the same
  // news was pinned.
  if (_listNotificationController) _listNotificationController->ShowFirstNotification();
  // Nothing has to be waited for without a pinned controller: _canShowNext stays true and the next
  // update goes on with the queue.
  if (!_pinnedNotificationController) return AddToList(data);
  if (!isPinned && IsOutdated(data)) return;
  // Set before the call, since OnShown sets it back to true and may not be overwritten if the
  // callback comes from within ShowNotification.
  _canShowNext = false;
  // OnAlertChanges needs it to see whether the visible note has become outdated.
  _shown = data;
  // The option depends on raid or home, not on the argument isPinned, which is passed on to
  // OnShown.
  _pinnedNotificationController->ShowNotification(
      data, {.IsPinned = _isSessionState},
      [this, isPinned, isLast](const Data& shown) { OnShown(shown, isPinned, isLast); });
}

// Adds the shown notification to the list. When the queue is empty, the next frame pins what the player can do next.
void HudNotificationsController::OnShown(const Data& data, bool isPinned, bool isLast) {
  _canShowNext = true;
  AddToList(data);
  // True only for the status from UpdatePinnedNotification; news from the queue comes with
  // isPinned false.
  if (isPinned && isLast) _pinnedNotificationController->CoverPinnedNotification();
}

// Picks the quest listener's status first, then the top of the list if it isn't outdated. With
// neither, the note is hidden.
void HudNotificationsController::UpdatePinnedNotification() {
  if (!_pinnedNotificationController) return;
  // A copy, because showing it can lead to AddToList, which erases from and inserts into
  // _notifications.
  std::optional<Data> status;
  if (_questNotificationListener) status = _questNotificationListener->GetNotificationData();
  if (!status && !_notifications.empty() && !IsOutdated(_notifications.front().Record))
    status = _notifications.front().Record;
  if (!status) return _pinnedNotificationController->HideNotification();
  Show(*status, true, true);
  // Has to follow Show, which makes the first entry visible again and would undo the hiding.
  if (_listNotificationController) _listNotificationController->HideIfFirstNotification(*status);
}

// Asks and records in one step: the first call for some news returns false and saves it, the next
// returns true. Both the text and the reason have to match, so the same reason with another text
// is new. Without a reason nothing can be compared, and the news counts as new each time.
bool HudNotificationsController::WasTold(const Data& data) {
  if (!data.NotificationData) return false;
  const auto isSame = [&](const ToldNews::Note& note) {
    return note.Description == data.Description && note.Reason->Equals(*data.NotificationData);
  };
  if (std::ranges::any_of(_toldNews->Notes, isSame)) return true;
  _toldNews->Notes.push_back({data.NotificationData, data.Description});
  _toldNews->Save();
  return false;
}

void HudNotificationsController::DropNote() {
  _pinnedNotificationController->SetPinnedNotification(nullptr);
  // Doesn't wait for OnShown, so the next update can go on with the queue.
  _canShowNext = true;
  SetTicking(true);
}

// --- The list

static int32_t PriorityOf(const core::INotificationData* data) {
  // AddToList sorts by these values: quests, then mail, crafting, shelter building and the rest.
  if (engine::As<meta::QuestNotification>(data)) return 100;
  if (engine::As<meta::MailboxNotification>(data)) return 10;
  if (engine::As<meta::CraftNotification>(data)) return 5;
  return engine::As<meta::BuildShelterModuleNotification>(data) ? 2 : 0;
}

// News without a reason doesn't become outdated, nor does quest news in a raid. Other news is
// outdated once the alert manager has no alert for it.
bool HudNotificationsController::IsOutdated(const Data& data) const {
  if (!data.NotificationData) return false;
  if (_isSessionState && engine::As<meta::QuestNotification>(data.NotificationData.get())) return false;
  return !_alertNotificationManager->HasAlert(data.NotificationData);
}

void HudNotificationsController::AddToList(Data data) {
  if (IsOutdated(data)) return;
  data.Priority = PriorityOf(data.NotificationData.get());
  // The same step of a quest is shown again and again: the list keeps only the newest notification of it.
  const auto same = std::ranges::find_if(_notifications, [&](const Listed& l) { return l.Record.IsCompareView(data); });
  // Done before the place is looked up, because erasing would invalidate that iterator.
  if (same != _notifications.end()) Remove(same);
  // Stops at the first entry of equal or lower priority, so new entries go before their equals: a
  // 10 added to 100, 10, 10, 0 gets index 1.
  const auto place =
      std::ranges::find_if(_notifications, [&](const Listed& l) { return l.Record.Priority <= data.Priority; });
  const auto index = static_cast<size_t>(place - _notifications.begin());
  NotificationController* entry = nullptr;
  // Runs before the insertion, which moves data away. The same index keeps the entries on the
  // screen in the order of _notifications.
  if (_listNotificationController) entry = &_listNotificationController->AddNotificationToScroll(data, index);
  _notifications.insert(place, {std::move(data), entry});
}

void HudNotificationsController::Remove(std::vector<Listed>::iterator listed) {
  // The entry goes first, since erasing the record loses the pointer to it.
  if (listed->Entry) _listNotificationController->RemoveNotification(*listed->Entry);
  _notifications.erase(listed);
}

void HudNotificationsController::OnAlertChanges() {
  // Goes backwards, so that erasing a record doesn't shift those still to be checked. An empty
  // list ends the loop before the index is used.
  for (size_t i = _notifications.size(); i-- > 0;) {
    const auto& data = _notifications[i].Record.NotificationData;
    if (!data || _alertNotificationManager->HasAlert(data)) continue;
    Remove(_notifications.begin() + static_cast<ptrdiff_t>(i));
    SetTicking(true);
  }
  // What follows concerns only home, where _toldNews isn't null, and a feed that has begun.
  if (_isSessionState || _isLocked) return;
  if (!_canShowNext && IsOutdated(_shown)) DropNote();
  // Forgets the notes whose reason is gone: when it comes back, it is news again.
  const auto alerts = _alertNotificationManager->GetAllAlertsWithInterface<core::INotificationData>();
  const size_t seen = std::erase_if(_toldNews->Notes, [&](const ToldNews::Note& note) {
    return std::ranges::none_of(alerts, [&](const auto& alert) { return alert->Equals(*note.Reason); });
  });
  if (seen > 0) _toldNews->Save();
}

// --- Clicks and guidelines

bool HudNotificationsController::CanInteract() const {
  // Without a guideline manager, clicks aren't restricted.
  return !_questGuidelineManager || _questGuidelineManager->IsCorrectGuidelineUiElementInteraction(&Object(), true);
}

void HudNotificationsController::OnClick(const std::shared_ptr<const core::INotificationData>& notificationData) {
  if (!CanInteract()) return;
  if (const auto* quest = engine::As<meta::QuestNotification>(notificationData.get())) {
    _analyticManager->OpenMissions("notification", _sceneManager->CurrentSceneName());
    _eventManager->Publish(QuestNotificationClickedEvent(quest->QuestDataId));
  } else {
    _eventManager->Publish(NotificationClickedEvent(notificationData));
  }
  // The event's handlers may have removed alerts, so the list is checked at once. This can remove
  // the record that notificationData refers to, so the argument isn't used after it.
  OnAlertChanges();
  // At home a click puts the note away; in a raid it stays pinned.
  if (!_isSessionState) DropNote();
}

void HudNotificationsController::OpenQuests() {
  if (!CanInteract()) return;
  _analyticManager->OpenMissions("quests_button", _sceneManager->CurrentSceneName());
  // The same event as for a click on quest news, with the empty id because no quest was chosen.
  _eventManager->Publish(QuestNotificationClickedEvent(core::UniqueId::Empty));
}

void HudNotificationsController::SetGuidelineVisible(
    bool visible, const meta::AbstractQuestGuidelineNotificationData* /*notification*/) {
  if (_guidelineView) _guidelineView->SetVisible(visible);
}

}  // namespace ui
