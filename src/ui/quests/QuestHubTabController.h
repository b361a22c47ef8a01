#pragma once

#include "ui/controllers/AbstractController.h"
#include "ui/controllers/tabs/TabBarChecker.h"

namespace ui {

class QuestHubController;

// A tab that opens the quest hub's screen with another type of quests. The tab's own view is empty.
class QuestHubTabController final : public GenericController<BaseView>, public INotificationChecker {
 public:
  ENGINE_TYPE(QuestHubTabController)
  // Pass null when the hub has ended.
  void SetHub(QuestHubController* hub) { _hub = hub; }
  bool CanBecomeInvisible() const override;
  bool HasNotification() const override;

 protected:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

 private:
  int32_t _missionType = 0;
  QuestHubController* _hub = nullptr;
};

}  // namespace ui
