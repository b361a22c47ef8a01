/*
 * Sends gift letters after events that may leave a player without gear. Each subscribed event ends
 * up in HandleGiftEventArgs, which compares it with the patterns of every gift entry; SendGift
 * then turns a randomly chosen gift into items and mails them.
 */
#include "meta/mailbox/DeathGiftEventHandler.h"

#include <algorithm>

#include "core/random/RandomUtils.h"
#include "engine/base/Numeric.h"
#include "items/attributes/IAttributeHost.h"
#include "items/components/StackableComponent.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/model/MetaItemsManager.h"
#include "items/resources/ItemWithOptionalContainer.h"
#include "items/spawn/SpawnPointItemsHelper.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/mailbox/MailboxManagerUtils.h"

namespace meta {

void DeathGiftEventHandler::SubscribeToEvents(core::IEventSubscriber& eventSubscriber) {
  eventSubscriber.Subscribe<PlayerFinishedMatchGiftEventArgs>(
      [this](const auto& eventArgs) { HandleGiftEventArgs(eventArgs); }, this);
  eventSubscriber.Subscribe<SoldItemsGiftEventArgs>([this](const auto& eventArgs) { HandleGiftEventArgs(eventArgs); },
                                                    this);
  // Dropping has its own event type outside the gift classes, so it is translated into one that
  // patterns can be compared with.
  eventSubscriber.Subscribe<items::DropItemEventArgs>(
      [this](const auto&) { HandleGiftEventArgs(DroppedItemGiftEventArgs()); }, this);
}

void DeathGiftEventHandler::HandleGiftEventArgs(const AbstractGiftEventArgs& eventArgs) {
  // Players who can send insurance missions get no gifts: the missions bring their gear back.
  const items::IAttributeHost& attributes = _accountContext.GetAttributeHost();
  // An account without this attribute counts as 0 and can get gifts.
  if (attributes.TryGetFloatValue(items::AttributeId::InsuranceMissionMaxCount).value_or(0) > engine::kSmallestFloat)
    return;

  // Gathered once for all entries, so a gift sent for one entry doesn't count as owned when the
  // next is checked.
  std::vector<items::Item*> ownItems;
  _accountContext.GatherItems(ownItems, true);
  const int32_t level = _accountContext.Account().GetLevel();
  const auto matches = [&](const auto& pattern) {
    if (!pattern.Data || !pattern.Data->IsCompatible(eventArgs)) return false;
    const items::IItemsFilter* absent = pattern.Data->AbsentShelterItemsFilter.get();
    return core::LeveledWrapperUtils::IsLevelFit(pattern, level) &&
           !(absent && std::ranges::any_of(ownItems, [&](const auto* item) { return absent->IsCompatible(*item); }));
  };
  for (const auto& data : _deathGiftDataRepository.GetAllData()) {
    // Each entry sends at most one gift, however many of its patterns match, but several entries
    // can each send one. An empty pool has to be skipped, as there would be nothing to choose
    // from.
    if (data->GiftPool.empty() || !std::ranges::any_of(data->EventFilters, matches)) continue;
    SendGift(data->GiftPool[core::RandomUtils::Next(static_cast<int32_t>(data->GiftPool.size()))]);
  }
}

void DeathGiftEventHandler::SendGift(const DeathGiftData::Gift& gift) {
  auto reward = std::make_shared<items::ItemsReward>();
  reward->Items = CreateItemRewards(gift);
  MailboxManagerUtils::SendLetter({{std::move(reward)}, gift.LetterDescription}, _accountContext);
}

std::vector<items::ItemWithContainerDto> DeathGiftEventHandler::CreateItemRewards(
    const DeathGiftData::Gift& gift) const {
  // A manager just for this call: the items serve only to make the DTOs that are returned.
  items::MetaItemsManager itemsManager(_itemTemplatesRepository);
  std::vector<items::ItemPtr> items;
  for (const items::ItemAsResource& row : gift.Items) {
    // Makes as many items as the count needs. If 100 are wanted and the first item ends up with
    // 60, the next turn asks for 40. A count of 0 or less makes none.
    for (int32_t remaining = row.Count; remaining > 0;) {
      const items::ItemPtr item = itemsManager.Create(row.ItemTemplateId);
      // Gives up the rest of this row only; items made so far and the other rows are still sent.
      if (!items::CheckStackCapacity(*item)) break;
      items::SpawnPointItemsHelper::InitializeItemByDefaults(itemsManager, *item,
                                                             _itemTemplatesRepository.GetAllData());
      // Set after the defaults, which could otherwise overwrite it. The quantity is then read
      // back, as the item may hold less than was asked for.
      if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->SetQuantity(remaining);
      remaining -= items::ItemUtils::GetQuantity(*item);
      items.push_back(item);
    }
  }
  std::vector<items::ItemWithContainerDto> rewards;
  items::ItemWithOptionalContainerUtils::CreateRewardsFromItems(items, rewards, items::ItemStatusId::None);
  return rewards;
}

}  // namespace meta
