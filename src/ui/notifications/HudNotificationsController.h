#pragma once

#include <deque>
#include <vector>

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "ui/notifications/NotificationController.h"

namespace battle {
class AnalyticManager;
class SceneManager;
}  // namespace battle
namespace core {
class EventManager;
}
namespace meta {
class IAlertNotificationManager;
class OnMapQuestFilter;
struct QuestInfo;
}  // namespace meta

namespace ui {

class ListNotificationController;
class NotificationsListener;
class PinnedNotificationController;
class QuestGuidelineManager;
class QuestNotificationListener;
struct ToldNews;

// Tells the player the news, one after the other, and keeps them in a list until the player has seen them elsewhere.
// Raids: without news, shows what to do next for a quest. At home: tells only what the player neither knows nor has
// seen, and doesn't repeat it.
class HudNotificationsController final : public GenericController<BaseView>,
                                         public NotificationController::IEventsHandler,
                                         public battle::IQuestUiElementGuidelineController {
 public:
  ENGINE_TYPE(HudNotificationsController)
  using Data = NotificationController::Data;

  void InjectFrom(engine::Scope& scope) override;
  // `questFilter` may be null; it has to be valid until Shutdown.
  void InitializeFrom(const meta::QuestInfo& questInfo, bool isSessionState, const meta::OnMapQuestFilter* questFilter);
  void Shutdown();

  void PushNewNotification(const Data& data);
  // Lets a feed begin that doesn't begin by itself. At home, it then leaves out what the last raid has told.
  void UnlockAnimation();
  // Opens the player's quests.
  void OpenQuests();
  void OnClick(const std::shared_ptr<const core::INotificationData>& notificationData) override;

  void OnCreate() override { SetTicking(false); }
  void OnUpdate() override;

  void OnAddToGuidelineManager(battle::IQuestGuidelineManager* /*manager*/) override {}
  engine::SceneObject* GetElementObject() override { return &Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override { return &Object(); }
  void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) override;

 private:
  struct Listed {
    Data Record;
    NotificationController* Entry = nullptr;  // null without a list on the screen
  };

  void Show(const Data& data, bool isPinned, bool isLast);
  void OnShown(const Data& data, bool isPinned, bool isLast);
  void AddToList(Data data);
  void Remove(std::vector<Listed>::iterator listed);
  void UpdatePinnedNotification();
  // Only at home: whether the player has been told. If not, remembers that he is told now.
  bool WasTold(const Data& data);
  // Only at home: removes the visible note.
  void DropNote();
  bool IsOutdated(const Data& data) const;
  void OnAlertChanges();
  bool CanInteract() const;

  bool _onlyQuestNotifications = false;
  bool _checkAlertChanges = true;  // listed news go when the player has seen them elsewhere
  bool _autoPlay = true;           // off: the feed waits for UnlockAnimation
  // Each of these may be null.
  engine::Ref<NotificationsListener> _notificationsListener;
  engine::Ref<QuestNotificationListener> _questNotificationListener;
  engine::Ref<PinnedNotificationController> _pinnedNotificationController;
  engine::Ref<ListNotificationController> _listNotificationController;
  engine::Ref<BaseView> _guidelineView;

  core::EventManager* _eventManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  battle::AnalyticManager* _analyticManager = nullptr;
  const battle::SceneManager* _sceneManager = nullptr;
  ToldNews* _toldNews = nullptr;  // not null at home
  std::deque<Data> _notificationsQueue;
  std::vector<Listed> _notifications;  // the highest priority first
  bool _isInitialized = false;
  bool _isSessionState = false;
  bool _isLocked = false;
  bool _canShowNext = true;  // false while a note is shown
  Data _shown;               // the latest note
};

}  // namespace ui
