/*
 * Declares the requests and responses with which the market reads, charges and supplies an
 * account. A trade can use them in turn: ask what the items are, take goods and money, and send
 * TakenItems on in a letter. The requests share a base that turns the asynchronous entry point
 * into a plain ExecuteAuthoritative call, and the responses share one that forbids local
 * execution. Status defaults to Success in each response, so failing paths must set it.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

// What the players' market does with accounts. No client may send these operations: a letter with any goods in it would
// be free.
namespace meta::market {

class AbstractInternalOperation : public items::AbstractServerOnlyItemOperation, public items::IInternalOperation {
 public:
  // Final, so subclasses implement only ExecuteAuthoritative. It runs in one go inside the
  // coroutine, with no suspension between its steps. The sender is held by value, while the
  // context is a reference and must live until the task ends.
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) final {
    co_return ExecuteAuthoritative(context, sender);
  }
};

class AbstractInternalOperationResponse : public items::AbstractItemOperationResponse {
 public:
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;  // throws
};

class GetItemsInfoItemOperationRequest final : public AbstractInternalOperation {
 public:
  // Only reads the account. Ids outside the inventory are refused even if the item exists.
  ENGINE_TYPE(GetItemsInfoItemOperationRequest)
  std::vector<core::UniqueId> ItemIds;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class GetItemsInfoItemOperationResponse final : public AbstractInternalOperationResponse {
 public:
  ENGINE_TYPE(GetItemsInfoItemOperationResponse)
  enum class Statuses : int32_t { Success = 0, CanNotFindItem = 1, UnknownError = 2 };

  std::vector<items::ItemWithContainerDto> Items;  // those that were found
  Statuses Status = Statuses::Success;
};
void Describe(engine::TypeBuilder<GetItemsInfoItemOperationResponse::Statuses>& t);

// Takes things and money, all or nothing.
class TakeItemsFromAccountItemOperationRequest final : public AbstractInternalOperation {
 public:
  ENGINE_TYPE(TakeItemsFromAccountItemOperationRequest)
  std::vector<items::ItemAsResource> Resources;  // money, wherever it lies
  // Runs parallel to ItemCounts: ids {A, B} with counts {3, 1} take 3 units of A and one B.
  // Different lengths are refused.
  std::vector<core::UniqueId> ItemIds;
  // At least 1, at most the stack's quantity, and exactly 1 for an item that does not stack.
  std::vector<int32_t> ItemCounts;  // the units of each item

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class TakeItemsFromAccountItemOperationResponse final : public AbstractInternalOperationResponse {
 public:
  ENGINE_TYPE(TakeItemsFromAccountItemOperationResponse)
  enum class Statuses : int32_t { Success = 0, CanNotRemoveItem = 1, NotEnoughResources = 2, UnknownError = 3 };

  // Containers that lost a whole item; a stack that merely shrank is found in ChangedItems.
  std::vector<core::UniqueId> ChangedContainerIds;
  // The four result lists stay empty when the operation fails, since they are filled only on
  // completion.
  std::vector<core::UniqueId> DeletedItemIds;
  std::vector<items::ItemWithContainerDto> ChangedItems;
  Statuses Status = Statuses::Success;
  // Set as soon as the arguments are accepted, so it may be present in a failed response too.
  std::string AccountNickname;
  std::vector<items::ItemWithContainerDto> TakenItems;  // all that was taken, under new ids, ready for a letter
};
void Describe(engine::TypeBuilder<TakeItemsFromAccountItemOperationResponse::Statuses>& t);

class SendLotItemToMailboxItemOperationRequest final : public AbstractInternalOperation {
 public:
  // An empty Letter is answered with UnknownError.
  ENGINE_TYPE(SendLotItemToMailboxItemOperationRequest)
  std::optional<items::LetterToSendDescription> Letter;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class SendLotItemToMailboxItemOperationResponse final : public AbstractInternalOperationResponse {
 public:
  ENGINE_TYPE(SendLotItemToMailboxItemOperationResponse)
  enum class Statuses : int32_t { Success = 0, UnknownError = 1 };

  Statuses Status = Statuses::Success;
};
void Describe(engine::TypeBuilder<SendLotItemToMailboxItemOperationResponse::Statuses>& t);

}  // namespace meta::market
