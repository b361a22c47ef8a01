/*
 * Builds the letters in which the market delivers goods. Whichever way a letter is made, its
 * rewards end up in one ItemsReward whose origin records the lot and the trader. Goods from a lot
 * are first created as items from the description and a count, then turned into rewards; the last
 * overload takes finished rewards and skips that step. Nothing is sent here: callers get a
 * description to pass on.
 */
#include "meta/market/MailboxManager.h"

#include "engine/log/Log.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/MetaItemsManager.h"
#include "items/resources/ItemWithOptionalContainer.h"

namespace meta::market {

using core::UniqueId;
using items::LetterToSendDescription;

static const engine::Logger kLog = engine::Logger::Get("MailboxManager");

static LetterToSendDescription MakeLetter(std::vector<items::ItemWithContainerDto> rewards,
                                          const items::LetterDescription& letterDescription, const UniqueId& lotId,
                                          const UniqueId& traderId) {
  // The origin travels with the reward, so the receiving side can tell which lot and which trader
  // the goods came from.
  const auto origin = std::make_shared<items::MarketOrigin>();
  origin->LotId = lotId;
  origin->TraderId = traderId;
  const auto reward = std::make_shared<items::ItemsReward>();
  reward->RewardOrigin = origin;
  reward->Items = std::move(rewards);
  // The inner braces make a list with a single reward, however many items it holds.
  return {{reward}, letterDescription};
}

std::optional<LetterToSendDescription> MailboxManager::CreateLetterWithLotItemForConsumer(
    const items::ItemWithContainerDto& item, int32_t count, const UniqueId& lotId, const UniqueId& traderId) const {
  const auto& letterDescription = _configuration.GetData().LetterWithLotItemForConsumer;
  // Without a configured text no letter is made, and the caller must handle the empty result.
  if (letterDescription)
    return CreateLetter(item, count, *letterDescription, lotId, traderId, items::ItemStatusId::FromMarket);
  kLog.Error("Can't get market configuration with LetterWithLotItemForConsumer");
  return std::nullopt;
}

std::optional<LetterToSendDescription> MailboxManager::CreateLetter(const items::ItemWithContainerDto& item,
                                                                    int32_t count,
                                                                    const items::LetterDescription& letterDescription,
                                                                    const UniqueId& lotId, const UniqueId& traderId,
                                                                    items::ItemStatusId addStatus) const {
  // A manager of its own, so the items created for the letter are not registered in an account's
  // manager.
  items::MetaItemsManager itemsManager(_itemTemplates);
  const auto items = items::ItemWithOptionalContainerUtils::CreateItems(item, count, itemsManager);
  // An empty list is treated like a failure, so no letter goes out without goods.
  if (!items || items->empty()) {
    kLog.Error("Can't create items for letter from lot");
    return std::nullopt;
  }
  std::vector<items::ItemWithContainerDto> rewards;
  // Turns the items into plain descriptions, which remain usable when the local manager is gone.
  items::ItemWithOptionalContainerUtils::CreateRewardsFromItems(*items, rewards, addStatus);
  return MakeLetter(std::move(rewards), letterDescription, lotId, traderId);
}

LetterToSendDescription MailboxManager::CreateLetter(std::vector<items::ItemWithContainerDto> rewards,
                                                     const MarketConfigurationData& configuration,
                                                     const UniqueId& lotId, const UniqueId& traderId) {
  // Unlike the overload for consumers, a missing text does not stop this letter: it gets a default
  // description, so the goods are still delivered.
  return MakeLetter(std::move(rewards), configuration.LetterWithLotItemForConsumer.value_or(items::LetterDescription()),
                    lotId, traderId);
}

}  // namespace meta::market
