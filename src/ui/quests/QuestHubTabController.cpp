/*
 * Passes the tab's events and queries to the hub, together with the tab's mission type. While no
 * hub is set, opening and closing do nothing, the tab may become invisible and it reports no
 * notification.
 */
#include "ui/quests/QuestHubTabController.h"

#include "engine/types/TypeBuilder.h"
#include "ui/quests/QuestHubController.h"

namespace ui {

void QuestHubTabController::Describe(engine::TypeBuilder<QuestHubTabController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &QuestHubTabController::_view);
  t.Field("_missionType", &QuestHubTabController::_missionType);
}

bool QuestHubTabController::CanBecomeInvisible() const {
  return !_hub || _hub->CanBecomeInvisible();
}

bool QuestHubTabController::HasNotification() const {
  return _hub && _hub->HasNotification(_missionType);
}

void QuestHubTabController::OnAfterOpen() {
  if (_hub) _hub->OpenTab(_missionType);
}

void QuestHubTabController::OnBeforeClose() {
  if (_hub) _hub->CloseTab();
}

}  // namespace ui
