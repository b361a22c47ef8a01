#pragma once

#include <memory>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "ui/calendars/BattlePassView.h"
#include "ui/calendars/UiEventCalendarService.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/tabs/TabBarChecker.h"
#include "ui/screens/ShelterScreen.h"

namespace core {
class EventManager;
}

namespace ui {

class ButtonController;
class ClaimLetterItemsController;
class ItemInfoController;
class QuestFullController;
class UiItemController;
class UiManager;

// The running event calendar: a row of days with their rewards, today's quest, and the premium part. Taken and bought
// rewards come by letter, which opens right on this screen.
class BattlePassController final : public GenericController<BattlePassView>,
                                   public IShelterScreen,
                                   public INotificationChecker {
 public:
  ENGINE_TYPE(BattlePassController)
  BattlePassController();
  ~BattlePassController() override;

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

  bool HasNotification() const override;  // a reward waits

  const BattlePassViewData& ViewData() const { return _battlePass; }

  void OnCreate() override;

 private:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

  void ShowCurrentCalendar();
  void ShowMission(const meta::QuestPtr& quest) const;
  void ShowSelectedReward(const std::optional<core::UniqueId>& itemId);
  void UpdateOffers();
  engine::Task<> LoadProducts();

  void ClaimRewards();
  engine::Task<> TakeRewards();
  engine::Task<> BuyPremium();
  engine::Task<> GiveItems(core::UniqueId questId, int32_t stageIndex, int32_t objectiveIndex,
                           std::vector<core::UniqueId> items);

  engine::LocalizedString _battlePassLengthLocalization;  // with {days-count}
  engine::LocalizedString _dayNumberLocalization;         // with {day}
  battle::MessageBoxConfiguration _claimRewardCongratulation;
  engine::Ref<ClaimLetterItemsController> _claimLetterItemsController;
  engine::Ref<ButtonController> _claimItemsCloseButton;
  engine::Ref<ButtonController> _claimButton;  // this button and the next one show that an operation is running
  engine::Ref<ButtonController> _buyPremiumButton;
  engine::Ref<QuestFullController> _currentMission;
  engine::Ref<UiItemController> _selectedReward;

  std::shared_ptr<ItemInfoController> _itemInfoController;
  CompositeController<items::ItemPtr, ItemViewData> _itemsController;
  ICollectionMap<core::UniqueId, items::ItemPtr, ItemViewData>* _rewardItems = nullptr;  // belongs to the chain
  UnlockedRewardTypes _unlockedRewardTypes;
  core::UniqueId _currentCalendarId;  // empty without a running calendar
  BattlePassViewData _battlePass;     // filled by the mappers above
  std::vector<engine::Subscription> _commands;

  core::EventManager* _eventManager = nullptr;
  UiManager* _uiManager = nullptr;
  UiEventCalendarService* _eventCalendarService = nullptr;
};

}  // namespace ui
