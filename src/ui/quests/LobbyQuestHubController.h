#pragma once

#include "core/values/UniqueId.h"
#include "engine/base/Event.h"
#include "engine/locale/LocalizedString.h"
#include "engine/scene/Component.h"
#include "engine/scope/EntryPoints.h"
#include "ui/screens/ShelterScreen.h"

namespace battle {
class ClientMetaQuestManager;
class MailboxManager;
}  // namespace battle
namespace core {
class EventManager;
}
namespace net {
class AccountManager;
}

namespace ui {

class ClaimLetterItemsController;
class QuestHubController;
class UiManager;

// Belongs beside the quest hub of the shelter: provides the account's quests, and sends the player's actions to the
// meta server. Locks the input until the answer, and tells the player about failures.
class LobbyQuestHubController final : public engine::Component, public engine::IInjectable, public IShelterScreen {
 public:
  ENGINE_TYPE(LobbyQuestHubController)
  QuestHubController& QuestHub() const { return *_questHubController; }

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

 private:
  static constexpr float kItemsWait = 10;  // seconds; the letter may still come later

  engine::Task<> HandleAcceptQuest(core::UniqueId questDataId);
  engine::Task<> HandleRefreshQuest(core::UniqueId questId, int32_t priceIndexToUse);
  engine::Task<> HandleGiveQuestItemsToNpc(core::UniqueId questId, int32_t stageIndex, int32_t objectiveIndex,
                                           std::vector<core::UniqueId> items);
  engine::Task<> HandleTakeQuestRewards(core::UniqueId questId);
  engine::Task<> HandleTakeItems(core::UniqueId questId, int32_t stageIndex, int32_t objectiveIndex);
  // Opens the letter with the quest's items. Done when the letter is there, or after a while.
  engine::Task<> OpenItemsLetter(const core::UniqueId& questDataId);
  void ShowError(const engine::LocalizedString& message) const;

  engine::Ref<QuestHubController> _questHubController;
  engine::Ref<ClaimLetterItemsController> _claimItemsController;
  engine::LocalizedString _acceptQuestError;
  engine::LocalizedString _giveItemError;
  engine::LocalizedString _takeQuestRewardError;
  engine::LocalizedString _refreshQuestError;

  engine::Subscription _awaitedItems;
  UiManager* _uiManager = nullptr;
  battle::ClientMetaQuestManager* _clientMetaQuestManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  net::AccountManager* _accountManager = nullptr;
  battle::MailboxManager* _mailboxManager = nullptr;
};

}  // namespace ui
