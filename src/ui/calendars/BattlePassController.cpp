/*
 * Drives the event calendar screen: it reads the running calendar from the event calendar service,
 * publishes it through _battlePass, to which the view is bound, and sends the player's claims and
 * purchases back. InjectFrom builds the mapper chain and the subscriptions, InitializeFrom binds
 * the view, and ShowCurrentCalendar then refreshes the data on opening, on quest changes and after
 * a claim or purchase. The actions rely on _currentCalendarId, which ShowCurrentCalendar sets.
 * Service calls are coroutines, so the screen may have changed by the time one resumes.
 */
#include "ui/calendars/BattlePassController.h"

#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/mailbox/ItemsReward.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/quests/QuestEvents.h"
#include "ui/calendars/BattlePassMappers.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/ControllerBuildingExtensions.h"
#include "ui/items/screens/information/ItemViewDataMappers.h"
#include "ui/items/screens/information/UiItemController.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/quests/QuestFullController.h"
#include "ui/rewards/ClaimLetterItemsController.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/UiManager.h"

namespace ui {

using core::UniqueId;
using engine::Task;
using items::ErrorCodes;
using meta::EventCalendarRewardType;

void BattlePassController::Describe(engine::TypeBuilder<BattlePassController>& t) {
  using Self = BattlePassController;
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &Self::_view);
  t.Field("_battlePassLengthLocalization", &Self::_battlePassLengthLocalization);
  t.Field("_dayNumberLocalization", &Self::_dayNumberLocalization);
  t.Field("_claimRewardCongratulation", &Self::_claimRewardCongratulation);
  t.Field("_claimLetterItemsController", &Self::_claimLetterItemsController);
  t.Field("_claimItemsCloseButton", &Self::_claimItemsCloseButton);
  t.Field("_claimButton", &Self::_claimButton);
  t.Field("_buyPremiumButton", &Self::_buyPremiumButton);
  t.Field("_currentMission", &Self::_currentMission);
  t.Field("_selectedReward", &Self::_selectedReward);
}

// Both reward types start as unlocked. The set is passed to the service with each calendar query
// and to the event mapper.
BattlePassController::BattlePassController() {
  _unlockedRewardTypes.Set(EventCalendarRewardType::Free, true);
  _unlockedRewardTypes.Set(EventCalendarRewardType::Premium, true);
}

BattlePassController::~BattlePassController() = default;

void BattlePassController::OnCreate() {
  _claimItemsCloseButton->OnClick().Add(this, [this] { _claimLetterItemsController->SetVisible(false); });
}

// The order matters: the item map and the info controller must exist before the selection is built
// on them, and the reward mapper fills the same _itemsController that the selection reads.
void BattlePassController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _uiManager, _eventCalendarService);
  auto& uiItemsManager = scope.Get<IUiItemsManager>();

  _itemInfoController =
      std::make_shared<ItemInfoController>(scope.Get<battle::IPhotoStudio>(), ItemInfoController::Options());
  // The key is the item's id, the same id that SelectedRewardId carries, so ShowSelectedReward can
  // find the item of a selected reward.
  _rewardItems = &AddMap(_itemsController, [](const items::ItemPtr& item) { return item->Id(); });
  AddSelection(_itemsController, *_rewardItems, _battlePass.SelectedRewardId, {}).AddController(_itemInfoController);
  _battlePass.Events.AddController(std::make_shared<EventMapper>(
      std::make_shared<RewardMapper>(_itemsController, uiItemsManager, _battlePass.SelectedRewardId),
      _unlockedRewardTypes, _dayNumberLocalization));

  // Subscribed last, because ShowSelectedReward uses _rewardItems and _itemInfoController as soon
  // as an id arrives. The subscriptions stay in _commands, which Shutdown does not clear.
  _commands.push_back(_battlePass.SelectedRewardId.Subscribe([this](const auto& id) { ShowSelectedReward(id); }));
  _commands.push_back(_battlePass.ClaimRewardsCommand.Subscribe([this](const Unit&) { ClaimRewards(); }));
  _commands.push_back(_battlePass.BuyPremium.Subscribe([this](const Unit&) { BuyPremium(); }));
}

void BattlePassController::InitializeFrom(const ShelterScreenContext& context) {
  // Starts without a selection, so the view is bound to cleared reward data.
  ShowSelectedReward({});
  View().Bind(_battlePass);
  _claimLetterItemsController->InitializeFrom(context.Inventory,
                                              [this] { _claimLetterItemsController->SetVisible(false); });
  _currentMission->InitializeFrom(
      &context.AccountContext.Account().GetItemsProvider(), {},
      [this](const UniqueId& questId, int32_t stageIndex, int32_t objectiveIndex, const std::vector<UniqueId>& items) {
        return GiveItems(questId, stageIndex, objectiveIndex, items);
      },
      {}, false);
}

void BattlePassController::Shutdown() {
  // OnBeforeClose unsubscribes too; doing it here as well covers a shutdown without a close before
  // it.
  _eventManager->UnsubscribeByKey(this);
  _claimLetterItemsController->Shutdown();
  _currentMission->Shutdown();
  View().Clear();
  _battlePass.Events.Clear();
  _itemInfoController->Clear(_battlePass.SelectedReward);
  _selectedReward->Shutdown();
}

bool BattlePassController::HasNotification() const {
  // The service gets a copy, so this query leaves the member's flags as they are.
  UnlockedRewardTypes unlockedRewardTypes = _unlockedRewardTypes;
  const auto calendar = _eventCalendarService->TryGetCurrentCalendarInfo(unlockedRewardTypes);
  return calendar && _eventCalendarService->CanClaimRewards(calendar->Id);
}

// Quest changes are followed only while the screen is open. The calendar appears at once with the
// offers known so far, and LoadProducts refreshes the offers when it finishes.
void BattlePassController::OnAfterOpen() {
  _eventManager->Subscribe<meta::QuestInfoChangedEventArgs>([this](const auto&) { ShowCurrentCalendar(); }, this);
  ShowCurrentCalendar();
  LoadProducts();
}

void BattlePassController::OnBeforeClose() {
  _eventManager->UnsubscribeByKey(this);
  _claimLetterItemsController->SetVisible(false);
}

// --- The calendar

void BattlePassController::ShowCurrentCalendar() {
  const auto calendar = _eventCalendarService->TryGetCurrentCalendarInfo(_unlockedRewardTypes);
  // Cleared when no calendar runs, so a late click finds an empty id: ClaimRewards then reports
  // that there is nothing to claim, and BuyPremium does nothing.
  _currentCalendarId = calendar ? calendar->Id : UniqueId::Empty;
  _battlePass.BattlePassIsActive.OnNext(calendar && !calendar->Events.empty());
  if (!calendar) return;
  // Raises CalendarType to the greatest unlocked type. It never lowers it, so a higher value set
  // earlier stays.
  for (const auto& [type, isUnlocked] : _unlockedRewardTypes)
    if (isUnlocked && type > _battlePass.CalendarType.Value()) _battlePass.CalendarType.OnNext(type);
  // From here on daysCount is at least 1, which the division at the end needs.
  if (calendar->Events.empty()) return;
  UpdateOffers();
  engine::LocalizedString duration = _battlePassLengthLocalization;
  const auto daysCount = static_cast<int32_t>(calendar->Events.size());
  duration.Variables().Set("days-count", std::make_shared<engine::IntVariable>(daysCount));
  _battlePass.Duration.OnNext(std::move(duration));
  ShowMission(calendar->ActiveQuest);

  std::vector<CalendarDay> days;
  int32_t activeIndex = 0;
  for (const auto& event : calendar->Events) {
    // The size before the push is the index of this event. If the third of ten events is current,
    // activeIndex is 2, its day number is 3 and the relative position is 2 / 10 = 0.2. The first
    // day gives 0 and the last 0.9, so the position stays below 1. With no current event it is 0.
    if (event.IsCurrent()) activeIndex = static_cast<int32_t>(days.size());
    days.push_back({static_cast<int32_t>(days.size()) + 1, event});
  }
  _battlePass.Events.InitializeFrom(days);
  _battlePass.CurrentEventRelativePosition.OnNext(static_cast<float>(activeIndex) / static_cast<float>(daysCount));
}

// Without a quest the panel is only hidden; it keeps the quest it was last given.
void BattlePassController::ShowMission(const meta::QuestPtr& quest) const {
  QuestFullController& mission = *_currentMission;
  mission.SetVisible(quest != nullptr);
  if (quest) mission.SetQuest(quest, quest->IsCompleted() ? meta::QuestState::Completed : meta::QuestState::InProgress);
}

// An empty id and an id that is not in the map end the same way: the information is cleared and
// the reward panel hidden. Clearing comes first, so nothing of the former reward remains under the
// new one.
void BattlePassController::ShowSelectedReward(const std::optional<UniqueId>& itemId) {
  const auto* entry = itemId ? _rewardItems->FindById(*itemId) : nullptr;
  _itemInfoController->Clear(_battlePass.SelectedReward);
  if (entry) _itemInfoController->InitializeFrom(entry->Data, _battlePass.SelectedReward);
  _selectedReward->SetVisible(entry);
  _selectedReward->InitializeFrom(entry ? entry->Data.get() : nullptr);
}

// Reads _currentCalendarId, so ShowCurrentCalendar has to set the id before it calls this.
void BattlePassController::UpdateOffers() {
  _battlePass.CanClaimRewards.OnNext(_eventCalendarService->CanClaimRewards(_currentCalendarId));
  _battlePass.CanBuyPremium.OnNext(_eventCalendarService->CanBuyPremium(_currentCalendarId));
}

Task<> BattlePassController::LoadProducts() {
  const Task<> products = _eventCalendarService->LoadProducts();
  co_await products;
  // The player may have left the screen during the loading; opening it again refreshes the offers
  // anyway.
  if (IsVisible()) UpdateOffers();
}

// --- Player actions

void BattlePassController::ClaimRewards() {
  if (!_battlePass.CanClaimRewards.Value() || _currentCalendarId.IsEmpty())
    return _uiManager->ShowMessageBox(ErrorCodes::NothingToClaim, true);
  // The rewards are taken only when the message box calls back. By then this controller may be
  // gone, hence the reference that is tested instead of a bare this.
  _uiManager->ShowMessageBox(_claimRewardCongratulation, [self = engine::Ref(this)] {
    if (self) self->TakeRewards();
  });
}

Task<> BattlePassController::TakeRewards() {
  InputLock lock(_uiManager, _claimButton.Get());
  const Task<UiEventCalendarService::Result> taking = _eventCalendarService->TakeRewards(_currentCalendarId);
  const UiEventCalendarService::Result taken = co_await taking;
  // Gives up the lock now rather than at the end of the coroutine, so it is not held while a
  // message box or the letter opens.
  lock = {};
  // A result without an id counts as a failure too, because the letter below is opened by that id.
  // The player sees CantClaimReward whatever error the service returned.
  if (taken.Error != ErrorCodes::None || !taken.Id)
    co_return _uiManager->ShowMessageBox(ErrorCodes::CantClaimReward, true);
  ShowCurrentCalendar();
  _claimLetterItemsController->TryOpenLetterWithRewards<items::QuestCompleteRewardOrigin>(*taken.Id);
}

Task<> BattlePassController::BuyPremium() {
  if (_currentCalendarId.IsEmpty()) co_return;
  InputLock lock(_uiManager, _buyPremiumButton.Get());
  const Task<UiEventCalendarService::Result> purchase = _eventCalendarService->BuyPremium(_currentCalendarId);
  const UiEventCalendarService::Result bought = co_await purchase;
  lock = {};
  // Unlike a failed claim, a failed purchase shows the service's own error and still refreshes the
  // calendar. Whether a letter opens depends on the id alone.
  if (bought.Error != ErrorCodes::None) _uiManager->ShowMessageBox(bought.Error, true);
  ShowCurrentCalendar();
  if (!bought.Id) co_return;
  // Must follow ShowCurrentCalendar, whose UpdateOffers has just set this value from the service
  // and would otherwise overwrite it.
  _battlePass.CanBuyPremium.OnNext(false);
  _claimLetterItemsController->TryOpenLetterWithRewards<items::PurchaseItemsOrigin>(*bought.Id);
}

// The id and the items come by value because the coroutine outlives the callback that starts it;
// references to the callback's arguments could dangle after the first suspension.
Task<> BattlePassController::GiveItems(UniqueId questId, int32_t stageIndex, int32_t objectiveIndex,
                                       std::vector<UniqueId> items) {
  // No button is tied to this lock, and it is held until the coroutine ends, including the message
  // about a failure.
  const InputLock lock(_uiManager);
  const Task<bool> giving =
      _eventCalendarService->HandleGiveQuestItemsToNpc(questId, stageIndex, objectiveIndex, std::move(items));
  const bool areTaken = co_await giving;
  if (!areTaken) _uiManager->ShowMessageBox(ErrorCodes::None, true);
}

}  // namespace ui
