#pragma once

#include <vector>

#include "core/events/EventBus.h"
#include "items/dto/ItemDto.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/mailbox/DeathGiftData.h"

namespace meta {

class AccountContext;

// Sends letters with equipment to players who may have lost theirs. The meta server has a handler for each account in
// use, which has to outlive its subscriptions.
class DeathGiftEventHandler {
 public:
  DeathGiftEventHandler(AccountContext& accountContext, const IDeathGiftDataRepository& deathGiftDataRepository,
                        const items::IItemTemplatesRepository& itemTemplatesRepository)
      : _accountContext(accountContext),
        _deathGiftDataRepository(deathGiftDataRepository),
        _itemTemplatesRepository(itemTemplatesRepository) {}

  // Subscribes with the handler itself as the key.
  void SubscribeToEvents(core::IEventSubscriber& eventSubscriber);

 private:
  void HandleGiftEventArgs(const AbstractGiftEventArgs& eventArgs);
  void SendGift(const DeathGiftData::Gift& gift);
  std::vector<items::ItemWithContainerDto> CreateItemRewards(const DeathGiftData::Gift& gift) const;

  AccountContext& _accountContext;
  const IDeathGiftDataRepository& _deathGiftDataRepository;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
};

}  // namespace meta
