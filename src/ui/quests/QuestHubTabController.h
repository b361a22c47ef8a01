#pragma once

#include "ui/controllers/AbstractController.h"
#include "ui/controllers/TabBarChecker.h"

namespace ui {

class QuestHubController;

// A tab that opens the quest hub with another kind of quests. Its view is that of the hub.
class QuestHubTabController final : public GenericController<BaseView>, public INotificationChecker {
 public:
  ENGINE_TYPE(QuestHubTabController)
  // Null once the hub has ended.
  void SetHub(QuestHubController* hub) { _hub = hub; }
  bool CanBecomeInvisible() const override;
  bool HasNotification() const override;

 protected:
  void OnAfterOpen() override;
  void OnBeforeClose() override;
  void OnAfterClose() override;

 private:
  int32_t _missionType = 0;
  QuestHubController* _hub = nullptr;
};

}  // namespace ui
