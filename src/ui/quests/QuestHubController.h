#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/quests/QuestFactory.h"
#include "ui/controllers/tabs/TabBarChecker.h"
#include "ui/framework/animation/FadeAnimation.h"
#include "ui/framework/data/Property.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/quests/QuestFullController.h"
#include "ui/quests/QuestHubView.h"

namespace battle {
class MailboxManager;
}
namespace core {
class EventManager;
}
namespace meta {
class Account;
class IAlertNotificationManager;
class QuestNotification;
}  // namespace meta

namespace ui {

class ClaimLetterItemsController;
class LevelUpAndQuestCompletedController;
class QuestHubTabController;

// The player's quests: a list of the quests of one type, and the details of the selected quest. The hub itself is the
// tab for orders; the tabs for daily missions and contracts show the same screen with their own quests. Raids only
// provide the quests; in the shelter, LobbyQuestHubController handles the player's actions.
class QuestHubController final : public GenericController<QuestHubView>, public INotificationChecker {
 public:
  ENGINE_TYPE(QuestHubController)
  // The types of quests: meta::QuestDisplayInfo::MissionType.
  static constexpr int32_t kStandardMissionsTypeId = 0;
  static constexpr int32_t kDynamicMissionsTypeId = meta::QuestDisplayInfo::kDailyMissionTypeId;
  static constexpr int32_t kContractMissionTypeId = 2;
  using OnGiveQuestItemsClicked = QuestFullController::OnGiveQuestItemsClicked;
  using OnTakeItemsClicked = QuestFullController::OnTakeItemsClicked;
  using QuestAction = std::function<engine::Task<>(const core::UniqueId& questId)>;

  struct Options {
    std::function<const meta::QuestInfo&()> QuestInfoGetter;
    // --- Not set in raids
    const meta::Account* Account = nullptr;
    ClaimLetterItemsController* ClaimAllController = nullptr;  // shows the letter with a quest's items
    QuestAction AcceptQuest;                                   // gets the id of the quest's data
    QuestAction TakeQuestRewards;
    OnGiveQuestItemsClicked GiveQuestItems;
    OnTakeItemsClicked TakeItems;
    std::function<engine::Task<>(const core::UniqueId& questId, int32_t priceIndex)> RefreshQuest;
    QuestFullController::RefreshPriceGetter RefreshPriceGetter;
    std::function<void(bool)> SetCloseButtonVisible;  // shows or hides the close button of the surrounding screen
  };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(Options options);
  void Shutdown();

  // The id may be the quest's own or that of its data. Completed quests can't be selected with it.
  void SetSelectedQuest(const std::optional<core::UniqueId>& id);
  // The type of a quest that can be selected; each type has a tab. For all other ids, the type for orders.
  int32_t GetMissionType(const core::UniqueId& id) const;
  void HandleQuestCompleted(const meta::QuestCompletedEventArgs& eventArgs, battle::MailboxManager& mailboxManager);
  void HandleQuestInfoChanged();
  // Shows the letter with the items that the player has taken from the quest.
  void QuestItemsArrived(const core::UniqueId& questDataId);

  QuestHubTabController& DailyTab() const;
  QuestHubTabController& ContractTab() const;
  bool DynamicMissionsAvailable() const { return HasAccessToMissionOfType(kDynamicMissionsTypeId); }
  bool ContractsAvailable() const { return HasAccessToMissionOfType(kContractMissionTypeId); }
  bool CanBecomeInvisible() const override;
  bool HasNotification() const override;
  // Whether a quest of that type has an alert.
  bool HasNotification(int32_t missionType) const;

  // Shows the quests of another tab, while the hub's own tab is closed.
  void OpenTab(int32_t missionType);
  void CloseTab();

  void OnCreate() override;

 protected:
  void OnAfterOpen() override { ListQuests(kStandardMissionsTypeId); }
  void OnBeforeClose() override;
  void OnAfterClose() override;

 private:
  static constexpr int32_t kShowedCompletedQuests = 10;
  struct SelectedQuest {
    core::UniqueId Id;  // as in the preview: its data's id if it isn't running; empty: none
    core::UniqueId DataId;
    meta::QuestState State = meta::QuestState::Unavailable;

    bool IsNone() const { return Id.IsEmpty(); }
    std::string ToLogText() const;
  };
  const meta::QuestInfo& GetQuestInfo() const { return _options.QuestInfoGetter(); }
  bool IsInSession() const { return !_options.Account; }
  bool HasAccessToMissionOfType(int32_t missionType) const;
  bool HasAnyActiveGuideline() const;
  void ListQuests(int32_t missionType);
  void SubscribeToEvents();
  void Clear(bool resetSelection);

  // --- The lists
  bool QuestDataVisible(const meta::QuestData& data) const;
  void InitializeQuests();
  void InitializeActiveAndReadyToGiveRewardQuests(const meta::QuestInfo& quests);
  void InitializeActiveQuests(std::span<const meta::QuestPtr> quests);
  void InitializeCompletedQuests(const meta::QuestInfo& quests);
  bool TryAddQuestPreview(const core::UniqueId& id, const meta::QuestData& data, meta::QuestState state);
  void SetupQuestPreview(const core::UniqueId& id, const meta::QuestData& data, QuestPreviewView& preview,
                         meta::QuestState state);
  void ShowMoreQuests();
  void UpdateViewState() const;

  // --- The selection
  void SetSelectedQuest(SelectedQuest quest);
  SelectedQuest FindQuest(const core::UniqueId& id) const;
  void HandleQuestSelected(const QuestPreviewView& preview);
  void SelectNextQuest();
  void UpdateSelectQuestVisible() const;
  void UpdateSelectedQuest(bool animateFade);
  void UpdateSelectedQuestView();
  void ShowSelectedQuest(const meta::QuestInfo& quests);

  // --- Alerts and guidelines
  void OnAlertUpdate();
  void DeactivateNewQuestAlert();
  bool IsAlertObsolete(const meta::QuestNotification& alert) const;
  bool HasAlertFor(const core::UniqueId& questId) const;
  bool IsNew(const core::UniqueId& questId) const;
  void UpdateGuidelines();

  // --- The player's actions
  engine::Task<> HandleAcceptButtonClicked();
  engine::Task<> HandleRefreshButtonClicked(int32_t priceIndex);
  engine::Task<> HandleTakeRewardsButtonClicked();
  void AwaitRewards(const ButtonController& claimRewardsButton, const core::UniqueId& questDataId,
                    battle::MailboxManager& mailboxManager);
  template <class Origin>
  void ClaimQuestReward(const core::UniqueId& questDataId);
  void CloseClaimAll() const;
  void SetCloseButtonVisible(bool visible) const;

  std::vector<QuestUiElementGuideline> _questGuidelineUiElements;
  FadeAnimation _fadeAnimation;  // fades the details when the selection changes
  engine::Ref<ButtonController> _claimItemsCloseButton;
  engine::Ref<QuestHubTabController> _dailyTab;
  engine::Ref<QuestHubTabController> _contractTab;

  Property<int32_t> _missionType;  // the type of the listed quests
  engine::Subscription _missionTypeChanges;
  SelectedQuest _selectedQuest;
  int32_t _maxVisibleCompletedQuestsCount = kShowedCompletedQuests;
  Options _options;
  engine::Subscription _awaitedRewards;
  const meta::IQuestDataRepository* _questDataRepository = nullptr;
  const meta::INpcBioDataRepository* _npcRepository = nullptr;
  core::EventManager* _eventManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  LevelUpAndQuestCompletedController* _levelUpAndQuestCompletedController = nullptr;
};

}  // namespace ui
