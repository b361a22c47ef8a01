/*
 * Turns events into open screens of the shelter. Clicks in the HUD and on notifications lead to
 * EnterShelterModule, which checks whether the player may enter, reports the attempt and only then
 * calls Open. Open makes none of these checks. What the screen should select is passed along as
 * callbacks that run right before or right after the opening.
 */
#include "ui/shelter/ShelterScreenRequests.h"

#include "core/events/EventManager.h"
#include "meta/lobby/NotificationUtils.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/missions/MissionEvents.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/shelter/ShelterNotifications.h"
#include "meta/shops/ShopNotifications.h"
#include "meta/state/CraftBench.h"
#include "ui/crafting/CraftHub.h"
#include "ui/mailbox/MailboxController.h"
#include "ui/quests/QuestHubController.h"
#include "ui/screens/UiEvents.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterEvents.h"
#include "ui/shelter/ShelterHudController.h"
#include "ui/shops/ShoppingController.h"

namespace ui {

using meta::ShelterTabId;

ShelterScreenRequests::ShelterScreenRequests(ui::ModulesUiController& modulesUiController,
                                             ui::ShelterHudController& shelterHudController,
                                             core::EventManager& eventManager,
                                             const meta::IShelterBlockDataRepository& shelterBlockDataRepository,
                                             AccessReport reportAccess)
    : _modulesUiController(modulesUiController),
      _shelterHudController(shelterHudController),
      _eventManager(eventManager),
      _shelterBlockDataRepository(shelterBlockDataRepository),
      _reportAccess(std::move(reportAccess)) {
  _eventManager.Subscribe<EnterShelterModuleEventArgs>(
      [this](const auto& eventArgs) { EnterShelterModule(eventArgs.TabData); }, this);
  _eventManager.Subscribe<QuestNotificationClickedEvent>([this](const auto& clicked) { OpenQuest(clicked.QuestId); },
                                                         this);
  _eventManager.Subscribe<NotificationClickedEvent>(
      [this](const auto& clicked) { OnClickNotification(*clicked.NotificationData); }, this);
  _eventManager.Subscribe<MailboxButtonClickedEvent>(
      [this](const auto& clicked) {
        EnterShelterModule({.TabName = ShelterTabId::Mailbox}, [this, id = clicked.RewardDataId] {
          With<MailboxController>([&](auto& mailbox) { mailbox.SetSelectedLetterWithRewardDataId(id); });
        });
      },
      this);
}

ShelterScreenRequests::~ShelterScreenRequests() {
  // The callbacks capture `this`, so they must not outlive the object. They share it as their key,
  // so one call removes them all.
  _eventManager.UnsubscribeByKey(this);
}

template <class Screen>
void ShelterScreenRequests::With(const std::function<void(Screen&)>& action) const {
  // If there is no such controller, the action is skipped, so the callbacks need no null checks of
  // their own.
  if (auto* screen = _modulesUiController.template TryGetController<Screen>()) action(*screen);
}

void ShelterScreenRequests::Open(const meta::TabData& tabData, bool isForQuest) const {
  _modulesUiController.EnterShelterModule(tabData, isForQuest);
  // Reads the tab bar after the attempt to enter, because the screen may refuse: the HUD panel
  // gives way only if the tab bar is really visible.
  _shelterHudController.SetShelterPanelVisible(!_modulesUiController.IsTabBarVisible());
}

void ShelterScreenRequests::EnterShelterModule(const meta::TabData& tabData, const Action& afterEnter,
                                               const Action& beforeEnter, bool isForQuest) {
  // The checks stop at the first that locks the tab. IsFollowGuidelineRequired also tells the
  // player about the guideline; if it returns true, CanEnterModule is not called.
  const bool isLocked = _shelterHudController.IsFollowGuidelineRequired(tabData) || _isSearchingRaid ||
                        !_modulesUiController.CanEnterModule(tabData, true);
  // Stands before the return, so that refused attempts are reported too.
  if (_reportAccess) _reportAccess(tabData.TabName, isLocked);
  if (isLocked) return;
  if (beforeEnter) beforeEnter();
  Open(tabData, isForQuest);
  if (afterEnter) afterEnter();
}

// Opens the quest in the tab for its kind of quests.
void ShelterScreenRequests::OpenQuest(const core::UniqueId& questId) {
  // Without a QuestHubController nothing opens, as the kind of the quest decides the tab: a type
  // that is neither dynamic nor contract goes to Orders. The inner callback may capture by
  // reference, because EnterShelterModule calls it before it returns.
  With<QuestHubController>([&](QuestHubController& quests) {
    const int32_t type = quests.GetMissionType(questId);
    EnterShelterModule(
        {.TabName = type == QuestHubController::kDynamicMissionsTypeId   ? ShelterTabId::Daily
                    : type == QuestHubController::kContractMissionTypeId ? ShelterTabId::Contracts
                                                                         : ShelterTabId::Orders},
        [&] { quests.SetSelectedQuest(questId); }, {}, true);
  });
}

void ShelterScreenRequests::OnClickNotification(const core::INotificationData& notificationData) {
  // Quests leave here, as OpenQuest finds the tab itself. For the other kinds, the branches below
  // mostly add what to select in the tab from GetTabData.
  if (const auto* quest = engine::As<meta::QuestNotification>(&notificationData)) return OpenQuest(quest->QuestId);
  std::optional<meta::TabData> tab = meta::NotificationUtils::GetTabData(notificationData, _shelterBlockDataRepository);
  Action afterEnter, beforeEnter;
  const auto selectModule = [this](const core::UniqueId& id) {
    return [this, id] { With<CraftHub>([&](CraftHub& benches) { benches.SelectModule(id); }); };
  };
  if (const auto* letter = engine::As<meta::MailboxNotification>(&notificationData)) {
    afterEnter = [this, id = letter->LetterId] {
      With<MailboxController>([&](auto& mailbox) { mailbox.SetSelectedLetter(id, true); });
    };
  } else if (const auto* craft = engine::As<meta::CraftNotification>(&notificationData)) {
    afterEnter = [this, module = craft->ModuleFoundationId, bench = craft->Id] {
      With<CraftHub>([&](CraftHub& benches) {
        benches.SelectModule(module);
        benches.SelectBench(bench);  // what is done, to be put into the stash
      });
    };
  } else if (const auto* build = engine::As<meta::BuildShelterModuleNotification>(&notificationData)) {
    afterEnter = selectModule(build->ShelterModuleFoundationId);
  } else if (const auto* shop = engine::As<meta::AbstractShopNotification>(&notificationData)) {
    // The shop has to be set before the opening, since it is the next opening of the shop screen
    // that uses it.
    beforeEnter = [this, id = shop->ShopId] {
      With<ShoppingController>([&](auto& shops) { shops.SetNextShopForOpen(id); });
    };
  } else if (const auto* mission = engine::As<meta::MissionNotification>(&notificationData)) {
    // Replaces the tab from GetTabData with the one for the block of the mission's module.
    tab = meta::NotificationUtils::GetTabDataForBlockData(mission->ModuleFoundationId, _shelterBlockDataRepository);
    afterEnter = selectModule(mission->ModuleFoundationId);
  }
  // Without a tab the click has no effect, and the callbacks are dropped. A notification of none
  // of the kinds above can still open its tab, just with nothing selected.
  if (tab && tab->TabName != ShelterTabId::NullTab) EnterShelterModule(*tab, afterEnter, beforeEnter);
}

}  // namespace ui
