/*
 * Buys goods from a merchant and delivers them by letter. On the server, the request runs an
 * ItemsBuyer that collects the goods in a list, packs them into a letter from the merchant and
 * answers with the changes and the mailbox. On the client, the response applies those changes and
 * publishes the mailbox, so that no second request is needed for it.
 */
#include "meta/market/BuyItemAndSendToMailboxOperation.h"

#include "core/data/SingleObjectDataRepository.h"
#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/data/GameplayConstantsData.h"
#include "items/mailbox/MailboxUtils.h"
#include "meta/account/AccountContext.h"
#include "meta/mailbox/MailboxEvents.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/shops/ItemsBuyer.h"

namespace meta::market {

// The base named here isn't the direct base of the class, so BuyingItems, which is inherited, has
// to be listed along with LotId.
void BuyItemAndSendToMailboxOperationRequest::Describe(
    engine::TypeBuilder<BuyItemAndSendToMailboxOperationRequest>& t) {
  t.TypeId("BuyItemAndSendToMailboxOperationRequest")
      .Base<AbstractShopItemOperationRequest>()
      .Mark(core::kSentByClients);
  t.Field("BuyingItems", &BuyItemAndSendToMailboxOperationRequest::BuyingItems);
  t.Field("LotId", &BuyItemAndSendToMailboxOperationRequest::LotId);
}

void BuyItemAndSendToMailboxOperationResponse::Describe(
    engine::TypeBuilder<BuyItemAndSendToMailboxOperationResponse>& t) {
  // As in the request, the direct base is passed over. The fields below are therefore listed here,
  // although only MailboxDto is declared in this class.
  t.TypeId("BuyItemAndSendToMailboxOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("NpcId", &BuyItemAndSendToMailboxOperationResponse::NpcId);
  t.Field("DeletedItemIds", &BuyItemAndSendToMailboxOperationResponse::DeletedItemIds);
  t.Field("ChangedItems", &BuyItemAndSendToMailboxOperationResponse::ChangedItems);
  t.Field("SpentCurrencies", &BuyItemAndSendToMailboxOperationResponse::SpentCurrencies);
  t.Field("MailboxDto", &BuyItemAndSendToMailboxOperationResponse::MailboxDto);
}

// Shared by the check and the purchase. The check passes null for `boughtItems`, the purchase a
// list for the goods. Null is returned for a sender without an account, or when the buyer can't be
// created.
static std::unique_ptr<ItemsBuyer> CreateItemsBuyer(const BuyItemAndSendToMailboxOperationRequest& request,
                                                    items::ItemsOperationContext& context,
                                                    const core::ConnectionIdPtr& sender, const engine::Logger* logger,
                                                    std::vector<items::ItemWithContainerDto>* boughtItems) {
  items::IAccount* account = context.GetAccount(sender);
  if (!account) return nullptr;
  return ItemsBuyer::TryCreateForMetaWithMailbox({logger, context, account->GetId(), request.ShopId, request.NpcId, {}},
                                                 *account, boughtItems);
}

std::unique_ptr<ItemsBuyer> BuyItemAndSendToMailboxOperationRequest::TryCreateItemsBuyer(
    items::ItemsOperationContext& context, const core::ConnectionIdPtr& sender, const engine::Logger* logger) const {
  return CreateItemsBuyer(*this, context, sender, logger, nullptr);
}

// Tests only whether a buyer can be created for this account, shop and merchant. BuyingItems isn't
// handed over, so true doesn't promise that the purchase will succeed.
bool BuyItemAndSendToMailboxOperationRequest::CanExecute(items::ItemsOperationContext& context,
                                                         const core::ConnectionIdPtr& owner) {
  return TryCreateItemsBuyer(context, owner, nullptr) != nullptr;
}

items::ItemOperationPtr BuyItemAndSendToMailboxOperationRequest::ExecuteAuthoritative(
    items::ItemsOperationContext& context, const core::ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("BuyItemAndSendToMailboxOperationRequest");
  // Declared before the buyer, which gets its address, so that it is destroyed after the buyer.
  std::vector<items::ItemWithContainerDto> boughtItems;
  const std::unique_ptr<ItemsBuyer> buyer =
      TryExecute(CreateItemsBuyer(*this, context, sender, &kLog, &boughtItems), &kLog, false);
  // An empty list fails as well, so no letter without goods is ever sent.
  if (!buyer || boughtItems.empty()) return items::FailedItemOperationResponse::Create(OperationId, ErrorCode);

  AccountContext& account = *context.GetAccountContext(sender);
  const auto npc = std::make_shared<items::NpcReferenceRewardText>();
  npc->NpcBioId = NpcId;
  const auto origin = std::make_shared<items::MarketOrigin>();
  origin->LotId = LotId;
  // The merchant stands in for the trader: NpcId is both the origin's trader and, through `npc`,
  // the sender of the letter.
  origin->TraderId = NpcId;
  const auto reward = std::make_shared<items::ItemsReward>();
  reward->RewardOrigin = origin;
  reward->Items = std::move(boughtItems);
  items::LetterToSendDescription letter{
      {reward}, account.GetRepositories().GameplayConstants.GetData().ShopSettings.LetterDescription};
  // Set after the configured description was put into the letter; in the other order, the
  // description would overwrite the sender.
  letter.LetterDescription.From = npc;
  items::MailboxUtils::AddLetter(account.Mailbox(), std::move(letter));

  const auto response = std::make_shared<BuyItemAndSendToMailboxOperationResponse>();
  response->FillFrom(*this, *buyer, context);
  // Has to follow AddLetter, or the client would get a mailbox without the new letter. Expired
  // letters are dropped on the way.
  response->MailboxDto = MailboxManagerUtils::GetMailboxDto(account);
  return response;
}

// If the changes can't be applied, the mailbox isn't published either. A response without a
// mailbox still succeeds, but publishes no update.
bool BuyItemAndSendToMailboxOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                              const core::ConnectionIdPtr& owner) {
  static const engine::Logger kLog = engine::Logger::Get("BuyItemAndSendToMailboxOperationResponse");
  if (!Apply(context, owner, kLog, nullptr)) return false;
  if (MailboxDto) context.EventPublisher().Publish(UpdateMailboxFromDtoEventArgs(*MailboxDto));
  return true;
}

}  // namespace meta::market
