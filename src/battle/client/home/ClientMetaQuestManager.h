#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_set>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/api/QuestApi.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/daily/DynamicQuestRefresh.h"
#include "meta/quests/objectives/StageProgressCheckers.h"
#include "meta/state/PartialWipeParameter.h"

namespace core {
class EventManager;
}
namespace items {
class IItemsOperationProcessor;
}
namespace meta {
class FirstLinkToExternalLoginProviderOnClientEventArgs;
class GiveItemObjective;
class IAlertNotificationManager;
class IAuthServiceSender;
class IMetaServiceSender;
}  // namespace meta
namespace net {
class AccountManager;
}

namespace battle {

class AnalyticManager;
class IUiManager;

// The player's quests on the client between raids. Keeps the quests that the meta services have sent, adds progress
// that this client can see by itself, and sends the player's actions on quests to the meta services. Publishes a
// QuestInfoChangedEventArgs for every change.
//
// As an items::IQuestChecker, it takes the ids of the quests' design data.
class ClientMetaQuestManager final : public engine::TaskOwner, public items::IQuestChecker, public engine::ITickable {
 public:
  // All services have to outlive the manager.
  struct Services {
    const meta::IQuestDataRepository& QuestDataRepository;
    core::EventManager& EventManager;
    meta::IAlertNotificationManager& AlertNotificationManager;
    IUiManager& UiManager;
    const MessageBoxConfiguration& FollowingGuidelineRequired;
    meta::IMetaServiceSender& MetaServiceSender;
    meta::IAuthServiceSender& AuthServiceSender;
    items::IItemsManager& ItemsManager;
    items::IItemsOperationProcessor& ItemsOperationProcessor;
    net::AccountManager& AccountManager;
    battle::AnalyticManager& AnalyticManager;
    meta::IPaymentService& PaymentService;
  };

  explicit ClientMetaQuestManager(const Services& services);
  ~ClientMetaQuestManager() override;

  // Call it with the data that was loaded for the shelter. All arguments have to outlive the manager.
  void InitializeFrom(const meta::Account& account, const items::IShelterModuleChecker& shelterModulesManager,
                      const meta::IMailboxChecker& mailboxManager, const meta::AccountQuests& accountQuests);
  // Call it as soon as there is an account context, whose quests are those of GetAccountQuests().
  void SubscribeToEvents(meta::AccountContext& accountContext);

  const meta::QuestInfo& GetQuestInfo() const { return *_accountQuestInfo; }
  meta::AccountQuests& GetAccountQuests() { return _accountQuests; }

  // --- Actions of the player. Ids are those of active quests, unless their name contains "data".

  engine::Task<meta::AcceptQuestResponse> AcceptQuest(core::UniqueId questDataId);
  // The current price for another dynamic quest. Nothing when the player can't get one.
  std::optional<meta::DynamicQuestsSettingsExtensions::RefreshPrice> GetRefreshPrice() const;
  std::shared_ptr<const meta::IPrice> GetRefreshPrice(int32_t index) const;  // null when there is none
  // Null when the operation was refused.
  engine::Task<std::shared_ptr<const meta::RefreshDynamicQuestOperationResponse>> RefreshDynamicQuest(
      core::UniqueId questId, int32_t priceIndex);
  // Sends as many of the items as the objective still needs. False when no item was taken.
  engine::Task<bool> SendItemsToQuest(core::UniqueId questId, int32_t stageIndex, int32_t objectiveIndex,
                                      std::vector<core::UniqueId> itemIds);
  // Returns the id of the quest's data, empty when the operation was refused.
  engine::Task<core::UniqueId> TakeObjectiveItems(core::UniqueId questId, int32_t stageIndex, int32_t objectiveIndex);
  engine::Task<bool> TakeQuestRewards(core::UniqueId questId);

  // --- Events about the whole account. The static functions need no manager.

  // Tells the player that the account starts anew, if there is a message for that. Ends when the player has confirmed.
  static engine::Task<> ConfirmPartialWipe(IUiManager& uiManager, const meta::RequestPartialWipeEventArgs& eventArgs);
  // Asks for the confirmation, and then starts the account anew, which needs a new login.
  engine::Task<> HandleRequestPartialWipeEventArgs(meta::RequestPartialWipeEventArgs eventArgs);
  static void HandleFirstLinkToExternalLoginProvider(
      const meta::FirstLinkToExternalLoginProviderOnClientEventArgs& eventArgs,
      meta::IMetaServiceSender& metaServiceSender, core::EventManager& eventManager,
      net::AccountManager& accountManager);

  bool IsCompleted(const core::UniqueId& questId) const override { return _completedQuestDataIds.contains(questId); }
  bool IsReadyToGiveReward(const core::UniqueId& questId) const override;
  bool IsStageCompleted(const core::UniqueId& questId, int32_t stageIndex) const override;

  void Tick() override;

 private:
  static constexpr int32_t kQuestTimeChangedFrequency = 1;  // seconds

  engine::Task<> ReceiveRefreshSettings();
  engine::Task<> ReceiveQuestInfoFromMeta();
  engine::Task<> ReceiveRenewedQuests();
  void OnQuestInfoReceived(const meta::AccountQuests& accountQuests);
  void HandleQuestInfo(const meta::AccountQuests& accountQuests);
  void PublishQuestInfoChangedEvent();
  void UpdateAlerts();
  void UpdateActiveQuestCompressed(const meta::Quest& quest);

  void OnQuestMoved(meta::AccountContext& accountContext, const core::SharedEvent& eventArgs);
  engine::Task<> Report(core::SharedEvent eventArgs);
  void OnQuestTimeChanged(engine::UtcTime utcNow);
  void OnQuestCompleted(const core::UniqueId& questDataId);
  engine::Task<> OnPartialWipeRequested(meta::RequestPartialWipeEventArgs eventArgs);

  // Null when the operation was refused, or got another kind of answer.
  template <class Response>
  engine::Task<std::shared_ptr<const Response>> Run(items::ItemOperationPtr operation);
  engine::Task<items::ItemOperationPtr> Execute(const items::ItemOperationPtr& operation);
  std::vector<core::CountedUniqueId> CountItemsFor(const meta::GiveItemObjective& objective,
                                                   const std::vector<core::UniqueId>& itemIds) const;
  // Moves the quest to the list of its new state.
  void OnQuestAdvanced(const meta::QuestPtr& quest);
  meta::QuestPtr FindActiveQuest(const core::UniqueId& questId) const;  // null for an unknown id
  meta::QuestDataPtr GetQuestData(const core::UniqueId& id, std::string_view errorMessage) const;

  const Services _services;
  core::EventManager& _eventManager;
  const meta::Account* _account = nullptr;
  std::optional<meta::StageProgressDefaultChecker> _stageProgressChecker;
  meta::AccountQuests _accountQuests;
  std::shared_ptr<meta::QuestInfo> _accountQuestInfo = std::make_shared<meta::QuestInfo>();  // made from _accountQuests
  std::unordered_set<core::UniqueId> _completedQuestDataIds;
  std::vector<meta::DynamicQuestRefreshSettings> _refreshSettings;
  std::vector<items::Item*> _cachedItemsForSelect;
  engine::UtcTime _lastQuestTimeChanged;
  engine::Task<> _report;  // the latest one
};

}  // namespace battle
