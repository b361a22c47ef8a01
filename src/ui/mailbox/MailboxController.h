#pragma once

#include <functional>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/base/Clock.h"
#include "engine/base/Event.h"
#include "meta/npcs/NpcBioData.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/tabs/TabBarChecker.h"
#include "ui/framework/animation/FadeAnimation.h"
#include "ui/framework/style/GenericSwitcher.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/mailbox/MailboxView.h"
#include "ui/screens/ShelterScreen.h"

namespace battle {
class MailboxManager;
}
namespace core {
class EventManager;
}
namespace items {
class Item;
}
namespace meta {
class IAlertNotificationManager;
}

namespace ui {

class ButtonController;
class ItemActionListController;
class ItemSelectionController;
class UiManager;

// The player's letters, the latest first. Letters that are used up or too old are in the trash until they expire. The
// list follows all changes, also while another screen is open.
class MailboxController final : public GenericController<MailboxView>,
                                public IShelterScreen,
                                public INotificationChecker {
 public:
  ENGINE_TYPE(MailboxController)

  enum class State { NoLetters = 0, LetterNotSelected = 1, LetterSelected = 2 };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

  // Opens a letter from the list. With `force`, opens it at once, even if it is already open.
  void SetSelectedLetter(core::UniqueId letterId, bool force);
  // Opens the letter with the items of that quest, purchase or other source.
  void SetSelectedLetterWithRewardDataId(const core::UniqueId& rewardDataId);
  bool HasNotification() const override;
  bool CanBecomeInvisible() const override;

  void OnCreate() override;
  void OnUpdate() override;

 private:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

  void SetupItemActionList();
  void RefreshMailbox();
  void AddLetter(const items::Letter& letter);
  void DeleteLetter(const core::UniqueId& letterId);
  void UpdateView();
  void ShowSelectedLetter();
  void OnLetterItemsListChanged(const core::UniqueId& letterId);
  // Updates the letters' times. Needed regularly, since there is no event when a letter expires.
  void ActualizeLettersExpirationTime();

  void OpenClaimLetterItems();
  void SetClaimLetterItemsVisible(bool value);
  void UpdateGuidelines();
  bool CanShowInformationCheck(const items::Item& item) const;

  FadeAnimation _fadeAnimation;  // fades from one letter to the next
  GenericSwitcher<State> _stateSwitcher;
  engine::Ref<ButtonController> _claimItemsCloseButton;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  battle::MessageBoxConfiguration _isItemClaimedMessage;
  std::vector<QuestUiElementGuideline> _questGuidelineUiElements;

  core::UniqueId _selectedLetterId;
  engine::Stopwatch _sinceExpirationActualization;
  std::function<void(bool)> _setCloseButtonVisibleCallback;
  engine::Subscription _newLetters;
  engine::Subscription _deletedLetters;

  battle::MailboxManager* _mailboxManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  const meta::INpcBioDataRepository* _npcBioDataRepository = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  UiManager* _uiManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
};
void Describe(engine::TypeBuilder<MailboxController::State>& t);

}  // namespace ui
