/*
 * Feeds account events to the active quests and stores those that moved. Quests are kept in
 * compressed form, so each event rebuilds them as full objects, lets each one try to make
 * progress, and compresses the changed ones again. Each changed quest is announced with its new
 * state, and the account is updated once for all of them. The caller's update callback runs after
 * that, and only if something changed.
 */
#include "meta/quests/QuestEventHandler.h"

#include <vector>

#include "items/events/CurrencyEvents.h"
#include "items/events/ItemEvents.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/AccountEvents.h"
#include "meta/crafting/CraftEvents.h"
#include "meta/events/TrustedEvents.h"
#include "meta/operations/MoveItemsToInventoryOperation.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shops/ShopEvents.h"

namespace meta {

void QuestEventHandler::SubscribeToEvents(std::shared_ptr<const QuestEventHandler> handler,
                                          core::IEventSubscriber& subscriber, core::IEventPublisher& eventPublisher,
                                          OnUpdate onUpdate, core::UnsubscribeKey key) {
  const auto subscribe = [&]<class... Events>() {
    (subscriber.Subscribe<Events>(
         [handler, &eventPublisher, onUpdate](const Events& eventArgs) {
           // The subscription shares ownership of the handler but holds the publisher by
           // reference, so the publisher has to outlive it. The event is copied because onUpdate
           // takes a shared pointer, while eventArgs is just a reference.
           if (handler->HandleQuestRelatedEvent(eventArgs, eventPublisher))
             onUpdate(std::make_shared<const Events>(eventArgs));
         },
         key),
     ...);
  };
  // The types can't be deduced from arguments, hence the explicit call. An event type missing from
  // this list doesn't reach the quests through these subscriptions.
  subscribe.template operator()<
      FirstLinkToExternalLoginProviderEventArgs, QuestTimeChangedEventArgs, items::CurrencySpentEventArgs,
      items::CurrencyEarnedEventArgs, TakeQuestItemsEventArgs, ShelterModuleUpgradeEventArgs, ItemsBoughtEventArgs,
      ItemsCraftedEventArgs, items::ContainerChangedEventArgs, QuestProgressChangedEventArgs,
      items::HackConfirmedItemMoveEventArgs, items::TakeAllQuestCompleteRewardEventArgs,
      items::TakeAllGlobalMapMissionRewardEventArgs, MoveItemsToInventoryOperationSuccessEventArgs,
      UiWindowInteractEventArgs, UiControlInteractEventArgs, ReactOnNotificationEventArgs, QuestInfoSelectedEventArgs,
      LetterInfoSelectedEventArgs, ShelterModuleInfoSelectedEventArgs, ShelterModuleOpenedEventArgs,
      items::DissectBodyEventArgs, items::DissectItemEventArgs, items::ItemsSwapEvent,
      MoveItemsToInventoryAfterSessionDeclinedEventArgs, ShelterModuleItemsSentEventArgs>();
}

bool QuestEventHandler::HandleQuestRelatedEvent(const core::GameEventArgs& args,
                                                core::IEventPublisher& eventPublisher) const {
  const AccountContext::Repositories& repositories = _accountContext.GetRepositories();
  const std::vector<QuestStateCompressed>& activeQuests = _accountContext.GetAccountQuests().ActiveQuests;
  if (activeQuests.empty()) return false;
  // Made for each event and owned by this call. The context holds only a raw pointer to it, so it
  // has to live until the loop ends.
  const std::unique_ptr<IStageProgressChecker> progressChecker = _stageProgressCheckerGetter();
  const ChangeQuestProgressContext context{
      .AccountId = _accountContext.GetAccountId(),
      .GameEvent = args,
      .ItemTemplatesRepository = repositories.ItemTemplates,
      .ItemsManager = _accountContext.ItemsManager(),
      .ItemsProvider = _accountContext.Account().GetItemsProvider(),
      .EventPublisher = &eventPublisher,
      .StageProgressChecker = progressChecker.get(),
  };
  std::vector<QuestStateCompressed> changed;
  for (const QuestStateCompressed& state : activeQuests) {
    const QuestPtr quest = QuestFactory::CreateQuestFrom(state, repositories.Quests);
    if (!quest->TryChangeProgress(context)) continue;
    const bool isCompleted = quest->IsCompleted();
    // A completed quest waits for its reward to be taken only if its completion type has one;
    // otherwise it goes straight to Completed.
    const QuestState newState = !isCompleted                                   ? QuestState::InProgress
                                : quest->GetReward(quest->GetCompletionType()) ? QuestState::ReadyToGiveReward
                                                                               : QuestState::Completed;
    eventPublisher.Publish(QuestProgressChangedEventArgs(context.AccountId, quest->DataId(),
                                                         quest->GetCurrentProgress().CurrentStageIndex, newState));
    changed.push_back(QuestFactory::CreateStateFrom(*quest));
  }
  if (changed.empty()) return false;
  // Done after the loop because activeQuests refers to the account's own list, which must not
  // change while it is iterated.
  QuestManagerUtils::UpdateQuestsProgress(_accountContext, changed, true);
  return true;
}

}  // namespace meta
