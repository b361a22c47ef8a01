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
#include "ui/controllers/TabBarChecker.h"
#include "ui/framework/FadeAnimation.h"
#include "ui/framework/Property.h"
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

// The player's quests: a list of one kind of them, and the details of the selected one. The hub itself is the tab of
// the orders; the tabs of daily missions and contracts show the same screen with theirs. Raids give it nothing but the
// quests to show; at home LobbyQuestHubController does what the player wants.
class QuestHubController final : public GenericController<QuestHubView>, public INotificationChecker {
 public:
  ENGINE_TYPE(QuestHubController)
  // Kinds of quests: meta::QuestDisplayInfo::MissionType.
  static constexpr int32_t kStandardMissionsTypeId = 0;
  static constexpr int32_t kDynamicMissionsTypeId = meta::QuestDisplayInfo::kDailyMissionTypeId;
  static constexpr int32_t kContractMissionTypeId = 2;
  using OnGiveQuestItemsClicked = QuestFullController::OnGiveQuestItemsClicked;
  using OnTakeItemsClicked = QuestFullController::OnTakeItemsClicked;
  using QuestAction = std::function<engine::Task<>(const core::UniqueId& questId)>;

  struct Options {
    std::function<const meta::QuestInfo&()> QuestInfoGetter;
    // --- None of these in a raid
    const meta::Account* Account = nullptr;
    ClaimLetterItemsController* ClaimAllController = nullptr;  // shows what has come for a quest
    QuestAction AcceptQuest;                                   // with the id of its data
    QuestAction TakeQuestRewards;
    OnGiveQuestItemsClicked GiveQuestItems;
    OnTakeItemsClicked TakeItems;
    std::function<engine::Task<>(const core::UniqueId& questId, int32_t priceIndex)> RefreshQuest;
    QuestFullController::RefreshPriceGetter RefreshPriceGetter;
    std::function<void(bool)> SetCloseButtonVisible;  // of the screen around it
  };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(Options options);
  void Shutdown();

  // By its own id or that of its data. Completed quests can't be selected so.
  void SetSelectedQuest(const std::optional<core::UniqueId>& id);
  // The kind of a quest that can be selected, by which its tab is known. That of the orders for all others.
  int32_t GetMissionType(const core::UniqueId& id) const;
  void HandleQuestCompleted(const meta::QuestCompletedEventArgs& eventArgs, battle::MailboxManager& mailboxManager);
  void HandleQuestInfoChanged();
  // Shows the letter with the things that the player has taken from the quest.
  void QuestItemsArrived(const core::UniqueId& questDataId);

  QuestHubTabController& DailyTab() const;
  QuestHubTabController& ContractTab() const;
  bool DynamicMissionsAvailable() const { return HasAccessToMissionOfType(kDynamicMissionsTypeId); }
  bool ContractsAvailable() const { return HasAccessToMissionOfType(kContractMissionTypeId); }
  bool CanBecomeInvisible() const override;
  bool HasNotification() const override;
  // Whether something has happened to a quest of that kind.
  bool HasNotification(int32_t missionType) const;

  // For the other tabs, while the hub's own is closed.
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
    core::UniqueId Id;  // as the preview has it: that of the data when the quest isn't running. Empty: none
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

  // --- What the player does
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
  FadeAnimation _fadeAnimation;  // of the details, when the selection changes
  engine::Ref<ButtonController> _claimItemsCloseButton;
  engine::Ref<QuestHubTabController> _dailyTab;
  engine::Ref<QuestHubTabController> _contractTab;

  Property<int32_t> _missionType;  // that is listed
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
