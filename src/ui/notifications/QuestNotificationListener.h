#pragma once

#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "meta/quests/QuestFactory.h"
#include "ui/notifications/NotificationController.h"

namespace core {
class EventManager;
}
namespace meta {
class IClientNotificationManager;
class OnMapQuestFilter;
class QuestNotification;
struct Notification;
}  // namespace meta

namespace ui {

class IUiItemsManager;
class LocalizationHelper;

// Makes notes of the notifications about quests: of each delivery, one for all new quests, one for all completed
// objectives, and one for all completed quests. Also tells what the player can do next.
class QuestNotificationListener final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(QuestNotificationListener)
  using Data = NotificationController::Data;

  void InjectFrom(engine::Scope& scope) override;

  struct Options {
    bool IsSessionState = false;                          // in a raid
    const meta::OnMapQuestFilter* QuestFilter = nullptr;  // null: the quests of all maps
    std::function<void(const Data&)> HandleNotification;
    std::function<void()> HandleQuestChanging;
  };
  void InitializeFrom(const meta::QuestInfo& questInfo, Options options);
  void Shutdown();

  // The next step of a quest, or else a quest that waits for the player. Nothing without quests.
  std::optional<Data> GetNotificationData() const;

 private:
  void SetQuestInfo(const meta::QuestInfo& questInfo);
  void HandleNotifications(std::span<const meta::Notification> notifications, bool areKnown);
  std::optional<Data> CreateNote(const meta::QuestNotification& notification) const;
  std::optional<Data> CreateObjectiveNote(const meta::QuestNotification& notification,
                                          const meta::QuestData& quest) const;
  const meta::QuestData* FindQuestData(const core::UniqueId& questId) const;  // null for shadow quests, too

  std::optional<Data> GetActiveQuestStatus() const;
  std::optional<Data> GetReadyToGiveRewardStatus() const;
  std::optional<Data> GetCompletedActiveQuestStatus() const;
  std::optional<Data> GetAvailableQuestStatus() const;
  // The first open objective for an index of -1.
  std::optional<Data> CreateObjectiveStatus(const meta::Quest* quest, int32_t objectiveIndex) const;
  std::optional<Data> CreateStatus(const meta::QuestData& quest, std::string description, items::ItemPtr item,
                                   std::optional<bool> isCompleted) const;
  bool IsShown(const meta::Quest& quest) const;
  std::string GetObjectiveLine(const meta::QuestObjective& objective, bool isCompleted) const;

  engine::LocalizedString _questCompleteText;
  engine::LocalizedString _questAvailableText;
  engine::LocalizedString _objectiveFormat;
  engine::LocalizedString _objectiveCompletedFormat;

  core::EventManager* _eventManager = nullptr;
  const meta::IClientNotificationManager* _clientNotificationManager = nullptr;
  IUiItemsManager* _uiItemsManager = nullptr;
  const LocalizationHelper* _localizationHelper = nullptr;
  meta::QuestInfo _questInfo;
  Options _options;
  std::vector<core::UniqueId> _readyToGiveRewardsAtStart;
};

}  // namespace ui
