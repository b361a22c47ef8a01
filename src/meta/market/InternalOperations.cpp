/*
 * Carries out the market's work on a single account: describing items, taking items and money, and
 * posting a letter. Each operation finds the account context by sender and answers with a response
 * that repeats the request's OperationId and reports the trouble it detects in Status. Taking is
 * the involved one: a Withdrawal changes the account at once, records how to undo this and
 * collects descriptions of the goods. Complete then moves the result into the response and
 * publishes the changes, while an earlier return lets the destructor roll everything back.
 */
#include "meta/market/InternalOperations.h"

#include "core/utils/RevertStack.h"
#include "engine/base/Error.h"
#include "engine/base/OrderedMap.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/AccountUtils.h"
#include "items/components/StackableComponent.h"
#include "items/dto/DtoIds.h"
#include "items/dto/ItemFactory.h"
#include "items/events/CurrencyEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/resources/ItemWithOptionalContainer.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/mailbox/MailboxManagerUtils.h"

namespace meta::market {

using core::UniqueId;
using items::Item;
using items::ItemOperationPtr;
using items::StackableComponent;

void GetItemsInfoItemOperationRequest::Describe(engine::TypeBuilder<GetItemsInfoItemOperationRequest>& t) {
  // AbstractInternalOperation has no ENGINE_TYPE, so the record names the engine's base class and
  // lists the interfaces itself. The other two requests do the same.
  t.TypeId("GetItemsInfoItemOperationRequest")
      .Base<AbstractServerOnlyItemOperation>()
      .Implements<items::IExecuteAuthoritativeAsync, items::IInternalOperation>();
  t.Field("ItemIds", &GetItemsInfoItemOperationRequest::ItemIds);
}

void GetItemsInfoItemOperationResponse::Describe(engine::TypeBuilder<GetItemsInfoItemOperationResponse>& t) {
  t.TypeId("GetItemsInfoItemOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("Items", &GetItemsInfoItemOperationResponse::Items);
  t.Field("Status", &GetItemsInfoItemOperationResponse::Status);
}

void Describe(engine::TypeBuilder<GetItemsInfoItemOperationResponse::Statuses>& t) {
  using Statuses = GetItemsInfoItemOperationResponse::Statuses;
  t.Value("Success", Statuses::Success)
      .Value("CanNotFindItem", Statuses::CanNotFindItem)
      .Value("UnknownError", Statuses::UnknownError);
}

void TakeItemsFromAccountItemOperationRequest::Describe(
    engine::TypeBuilder<TakeItemsFromAccountItemOperationRequest>& t) {
  t.TypeId("TakeItemsFromAccountItemOperationRequest")
      .Base<AbstractServerOnlyItemOperation>()
      .Implements<items::IExecuteAuthoritativeAsync, items::IInternalOperation>();
  t.Field("Resources", &TakeItemsFromAccountItemOperationRequest::Resources);
  t.Field("ItemIds", &TakeItemsFromAccountItemOperationRequest::ItemIds);
  t.Field("ItemCounts", &TakeItemsFromAccountItemOperationRequest::ItemCounts);
}

void TakeItemsFromAccountItemOperationResponse::Describe(
    engine::TypeBuilder<TakeItemsFromAccountItemOperationResponse>& t) {
  t.TypeId("TakeItemsFromAccountItemOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("ChangedContainerIds", &TakeItemsFromAccountItemOperationResponse::ChangedContainerIds);
  t.Field("DeletedItemIds", &TakeItemsFromAccountItemOperationResponse::DeletedItemIds);
  t.Field("ChangedItems", &TakeItemsFromAccountItemOperationResponse::ChangedItems);
  t.Field("Status", &TakeItemsFromAccountItemOperationResponse::Status);
  t.Field("AccountNickname", &TakeItemsFromAccountItemOperationResponse::AccountNickname);
  t.Field("TakenItems", &TakeItemsFromAccountItemOperationResponse::TakenItems);
}

void Describe(engine::TypeBuilder<TakeItemsFromAccountItemOperationResponse::Statuses>& t) {
  using Statuses = TakeItemsFromAccountItemOperationResponse::Statuses;
  t.Value("Success", Statuses::Success)
      .Value("CanNotRemoveItem", Statuses::CanNotRemoveItem)
      .Value("NotEnoughResources", Statuses::NotEnoughResources)
      .Value("UnknownError", Statuses::UnknownError);
}

void SendLotItemToMailboxItemOperationRequest::Describe(
    engine::TypeBuilder<SendLotItemToMailboxItemOperationRequest>& t) {
  t.TypeId("SendLotItemToMailboxItemOperationRequest")
      .Base<AbstractServerOnlyItemOperation>()
      .Implements<items::IExecuteAuthoritativeAsync, items::IInternalOperation>();
  t.Field("Letter", &SendLotItemToMailboxItemOperationRequest::Letter);
}

void SendLotItemToMailboxItemOperationResponse::Describe(
    engine::TypeBuilder<SendLotItemToMailboxItemOperationResponse>& t) {
  t.TypeId("SendLotItemToMailboxItemOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("Status", &SendLotItemToMailboxItemOperationResponse::Status);
}

void Describe(engine::TypeBuilder<SendLotItemToMailboxItemOperationResponse::Statuses>& t) {
  using Statuses = SendLotItemToMailboxItemOperationResponse::Statuses;
  t.Value("Success", Statuses::Success).Value("UnknownError", Statuses::UnknownError);
}

bool AbstractInternalOperationResponse::ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) {
  // The account was already changed on the server when the response was built, so there is nothing
  // to replay here.
  throw engine::NotImplemented();
}

// Returns an item of the account's inventory, or null. The items manager also knows equipment, modules of the shelter
// and goods of shops, which the market must not touch.
static Item* FindInInventory(const items::ItemsOperationContext& context, const AccountContext& account,
                             const UniqueId& itemId) {
  // Being known to the context is not enough: the inventory must be among the item's parents, at
  // whatever depth. Callers get the same null for an unknown item and for one that lies elsewhere.
  Item* item = context.FindItem(itemId);
  return item && items::ItemUtils::ContainsAmongParents(*item, account.Account().GetInventoryId()) ? item : nullptr;
}

// --- Asking for items

ItemOperationPtr GetItemsInfoItemOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                        const core::ConnectionIdPtr& sender) {
  using Statuses = GetItemsInfoItemOperationResponse::Statuses;
  static const engine::Logger kLog = engine::Logger::Get("GetItemsInfoItemOperationRequest");
  const auto response = std::make_shared<GetItemsInfoItemOperationResponse>();
  response->OperationId = OperationId;
  const AccountContext* account = context.GetAccountContext(sender);
  if (!account) {
    kLog.Error("Can't get account context");
    response->Status = Statuses::UnknownError;
    return response;
  }
  for (const UniqueId& id : ItemIds) {
    // A missing id does not end the loop. With three ids of which the second is unknown, Items
    // gets the first and the third, and Status ends as CanNotFindItem. Items can thus be shorter
    // than ItemIds, and callers must match entries by id, not by position.
    if (const Item* item = FindInInventory(context, *account, id)) {
      response->Items.push_back(items::ItemFactory::CreateDtoWithContainerFrom(*item));
      continue;
    }
    kLog.Error("Can't find item in account (ItemId={ItemId};AccountId={AccountId})", id, account->GetAccountId());
    response->Status = Statuses::CanNotFindItem;
  }
  return response;
}

// --- Taking items and money

namespace {

using TakeResponse = TakeItemsFromAccountItemOperationResponse;

const engine::Logger kTakeLog = engine::Logger::Get("TakeItemsFromAccountItemOperationRequest");

// Takes items and money out of an account. The destructor puts everything back unless Complete was called.
class Withdrawal {
 public:
  // Both references are kept, so the context and the account must outlive this object.
  Withdrawal(items::ItemsOperationContext& context, const AccountContext& account)
      : _context(context), _account(account) {}
  // Two copies would hold the same undo steps and could both run them.
  Withdrawal(const Withdrawal&) = delete;
  Withdrawal& operator=(const Withdrawal&) = delete;
  ~Withdrawal() {
    // A destructor can't return a failure, so a rollback that did not work is only logged.
    if (!_isComplete && !_undo.RevertAll())
      kTakeLog.Error("Can not revert RemoveItems (AccountId={AccountId})", _account.GetAccountId());
  }

  // Checks everything before the first change, against the quantity left at that moment. The same
  // id may therefore come twice: with a stack of 10, taking 6 and then 5 fails at the second call,
  // which finds only 4. False means that the caller should give up the whole withdrawal.
  bool TakeItem(const UniqueId& itemId, int32_t count);
  TakeResponse::Statuses TakeMoney(const items::ItemAsResource& money);
  void Complete(TakeResponse& response);

  items::ErrorCodes ErrorCode = items::ErrorCodes::None;  // why an item can't leave its place

 private:
  bool Remove(Item& item);
  void RememberQuantity(StackableComponent& stack);
  void AddTaken(const Item& item);

  items::ItemsOperationContext& _context;
  // Used for lookups and log texts; the changes go through the items that are found in it.
  const AccountContext& _account;
  // Filled step by step as changes are made, and run only if Complete was not reached.
  core::RevertStack _undo;
  bool _isComplete = false;
  // Items that stay in the account with another quantity. Keyed by id, so two takings from one
  // stack give one entry. The raw pointers hold because Remove erases the entry of an item that
  // leaves.
  engine::OrderedMap<UniqueId, Item*> _changedItems;
  std::vector<UniqueId> _deletedItemIds;
  // A set, because several items may leave the same container. Taking a part of a stack adds
  // nothing here: the item itself is reported as changed.
  engine::OrderedSet<UniqueId> _changedContainerIds;
  std::vector<items::ItemWithContainerDto> _takenItems;
};

bool Withdrawal::TakeItem(const UniqueId& itemId, int32_t count) {
  const UniqueId& accountId = _account.GetAccountId();
  Item* item = FindInInventory(_context, _account, itemId);
  if (!item) {
    kTakeLog.Error("Can't find item (ItemId={ItemId};AccountId={AccountId})", itemId, accountId);
    return false;
  }
  // A negative count would make the stack grow: -2 from a stack of 10 would leave 12.
  if (count < 1) {
    kTakeLog.Error("Count must be positive (ItemId={ItemId};AccountId={AccountId})", itemId, accountId);
    return false;
  }
  auto* stack = item->GetComponent<StackableComponent>();
  if (!stack && count != 1) {
    kTakeLog.Error(
        "Count must be equal to 1 for non stackable items (ItemId={ItemId};Count={Count};AccountId={AccountId})",
        itemId, count, accountId);
    return false;
  }
  if (stack && count > stack->Quantity) {
    kTakeLog.Error(
        "Count must be less or equal than stackable quantity "
        "(ItemId={ItemId};Quantity={QUantity};Count={Count};AccountId={AccountId})",
        itemId, stack->Quantity, count, accountId);
    return false;
  }
  // Zero means that the item goes as a whole, which is always so for an item that does not stack.
  const int32_t left = stack ? stack->Quantity - count : 0;
  if (left > 0) {
    // The old quantity must be recorded before the first assignment below, or the rollback would
    // restore a wrong number.
    RememberQuantity(*stack);
    // The stack shows the taken amount just while it is copied. Taking 3 of 10 sets 3, AddTaken
    // describes an item with 3 units, and then the stack gets the 7 that are left.
    stack->Quantity = count;
    AddTaken(*item);
    stack->Quantity = left;
    _changedItems.Set(itemId, item);
    return true;
  }
  // Holds the item while Remove detaches it from its parent and from the manager, since it is
  // still read afterwards.
  const items::ItemPtr kept = item->shared_from_this();
  if (!Remove(*item)) {
    kTakeLog.Error("Can't remove items from account (AccountId={AccountId})", accountId);
    return false;
  }
  // Described only after the removal succeeded, so a refused item never gets among the taken ones.
  // The lost place does not matter, as AddTaken clears it anyway.
  AddTaken(*kept);
  return true;
}

TakeResponse::Statuses Withdrawal::TakeMoney(const items::ItemAsResource& money) {
  // Nothing to pay is a success that leaves the account untouched.
  if (money.Count < 1) return TakeResponse::Statuses::Success;
  const std::vector<Item*> currencies = items::AccountUtils::GetCurrencies(_account.Account());
  // TryRemoveItems may alter these stacks, and which ones is not known beforehand, so every
  // quantity is recorded first. The rollback then works even if the call fails halfway.
  for (Item* item : currencies)
    if (auto* stack = item->GetComponent<StackableComponent>()) RememberQuantity(*stack);
  std::vector<Item*> deleted, changed;
  if (!items::AccountUtils::TryRemoveItems(currencies, money.ItemTemplateId, money.Count, deleted, changed)) {
    kTakeLog.Error("Can't take resource from account (ItemTemplateId={ItemId};Count={Count};AccountId={AccountId})",
                   money.ItemTemplateId, money.Count, _account.GetAccountId());
    return TakeResponse::Statuses::NotEnoughResources;
  }
  // Changed stacks are noted before the emptied ones are removed. A stack noted by an earlier call
  // and emptied now is erased from the map again by Remove.
  for (Item* item : changed) _changedItems.Set(item->Id(), item);
  for (Item* item : deleted) {
    // TryRemoveItems only lists the emptied stacks. They leave through Remove, which gives them
    // the same undo steps and records as other items.
    if (Remove(*item)) continue;
    kTakeLog.Error("Can't remove resource items (AccountId={AccountId})", _account.GetAccountId());
    return TakeResponse::Statuses::CanNotRemoveItem;
  }
  // Money is described by newly created items, not by copies of the stacks: 500 drawn from two
  // stacks is made from the template with a count of 500. A failure here comes after the stacks
  // were changed, and the destructor restores them.
  const auto taken = items::ItemWithOptionalContainerUtils::CreateItems(
      {.Count = money.Count, .ItemTemplateId = money.ItemTemplateId}, _context.ItemsManager(), true);
  if (!taken) return TakeResponse::Statuses::UnknownError;
  items::ItemWithOptionalContainerUtils::CreateRewardsFromItems(*taken, _takenItems, items::ItemStatusId::None);
  return TakeResponse::Statuses::Success;
}

// Detaches the item from its parent and then from the manager. Each undo step is pushed right
// after its action succeeded, so a rollback never reverts something that did not happen.
bool Withdrawal::Remove(Item& item) {
  const items::ItemPtr kept = item.shared_from_this();
  // The place must be remembered before the removal: both the undo step and ParentId below need it
  // afterwards.
  const items::ParentCache place(item, _context, items::ItemSlotAccess::ForOwner);
  // On a refusal ErrorCode tells the reason, and no undo step or record has been added yet.
  if (!place.RemoveFromParent(_context, ErrorCode)) return false;
  _undo.Push([&context = _context, place] { return place.RestoreParent(context); });
  _context.ItemsManager().Remove(item.Id());
  // The captured pointer keeps the removed item alive, so the rollback can return the very same
  // object.
  _undo.Push([&manager = _context.ItemsManager(), kept] { return manager.AddPreviouslyRemovedItem(*kept); });
  // An item must not be reported both as changed and as deleted. Taking 3 of 10 units notes it as
  // changed; taking the other 7 leaves zero, and it moves to the deleted ones.
  _changedItems.Erase(item.Id());
  _deletedItemIds.push_back(item.Id());
  _changedContainerIds.Add(place.ParentId());
  return true;
}

void Withdrawal::RememberQuantity(StackableComponent& stack) {
  // The step writes through a reference to the component, so it also owns the item that the
  // component belongs to.
  _undo.Push([&stack, before = stack.Quantity, kept = stack.Owner().shared_from_this()] { stack.Quantity = before; });
}

void Withdrawal::AddTaken(const Item& item) {
  items::ItemWithContainerDto taken = items::ItemFactory::CreateDtoWithContainerFrom(item);
  // The former container and cell mean nothing outside this account.
  taken.Item.ParentId = UniqueId::Empty;
  taken.Item.Position = items::Cell::None;
  // The copy needs ids of its own, because the rest of a split stack stays in the account under
  // the old one.
  _takenItems.push_back(items::CloneAndRemapId().Execute(taken));
}

// Ends the withdrawal for good. It moves the collected lists out, so it may be called once, after
// the last step that can fail.
void Withdrawal::Complete(TakeResponse& response) {
  // Described only now, so that each item shows its final quantity after all takings.
  for (const auto& [id, item] : _changedItems)
    response.ChangedItems.push_back(items::ItemFactory::CreateDtoWithContainerFrom(*item));
  response.ChangedContainerIds.assign(_changedContainerIds.begin(), _changedContainerIds.end());
  response.DeletedItemIds = std::move(_deletedItemIds);
  response.TakenItems = std::move(_takenItems);
  // Set before the events go out: if a listener throws, the destructor must not take back what the
  // response already reports.
  _isComplete = true;
  for (const auto& [id, item] : _changedItems) items::Utils::PublishItemChanged(_context, id);
  for (const UniqueId& id : response.ChangedContainerIds) items::Utils::PublishContainerChanged(_context, id);
}

}  // namespace

ItemOperationPtr TakeItemsFromAccountItemOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                                const core::ConnectionIdPtr& sender) {
  using Statuses = TakeResponse::Statuses;
  const auto response = std::make_shared<TakeResponse>();
  response->OperationId = OperationId;
  const AccountContext* account = context.GetAccountContext(sender);
  // ItemIds and ItemCounts are read in parallel, so different lengths would pair wrong counts or
  // run past the end.
  if (!account || ItemIds.size() != ItemCounts.size()) {
    kTakeLog.Error(account ? "Incorrect arguments" : "Can't get account context");
    response->Status = Statuses::UnknownError;
    return response;
  }
  response->AccountNickname = account->Account().GetNickname();
  // Created after the argument checks. From here on, each return before Complete rolls back what
  // was taken so far.
  Withdrawal withdrawal(context, *account);
  for (size_t i = 0; i < ItemIds.size(); ++i) {
    // Entries are taken in order, and the first failure gives up all of them: if the third item is
    // refused, the first two go back.
    if (withdrawal.TakeItem(ItemIds[i], ItemCounts[i])) continue;
    kTakeLog.Error("Can't take items from account (AccountId={AccountId})", account->GetAccountId());
    response->Status = Statuses::CanNotRemoveItem;
    response->ErrorCode = withdrawal.ErrorCode;
    return response;
  }
  for (const items::ItemAsResource& money : Resources) {
    // Overwritten for each kind of money, but the loop stops at the first failure, so Status is
    // Success whenever Complete is reached.
    response->Status = withdrawal.TakeMoney(money);
    response->ErrorCode = withdrawal.ErrorCode;
    if (response->Status != Statuses::Success) return response;
  }
  // Until this call the changes are provisional. The spending events below must follow it, or they
  // would count money that may still be returned.
  withdrawal.Complete(*response);
  // Quests count the money here as the client does when it hears of the deal.
  for (const items::ItemAsResource& money : Resources)
    items::EventPublisherUtils::PublishCurrencySpentEvents(context.EventPublisher(), account->GetAccountId(),
                                                           UniqueId::Empty, money, {});
  return response;
}

// --- Sending letters

ItemOperationPtr SendLotItemToMailboxItemOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                                const core::ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("SendLotItemToMailboxItemOperationRequest");
  const auto response = std::make_shared<SendLotItemToMailboxItemOperationResponse>();
  response->OperationId = OperationId;
  AccountContext* account = context.GetAccountContext(sender);
  // Both are needed before the letter is dereferenced. Status is already Success, so only the path
  // below writes it.
  if (Letter && account) {
    MailboxManagerUtils::SendLetter(*Letter, *account);
    return response;
  }
  // If both are missing, the message names the letter.
  kLog.Error(Letter ? "Can't get account context" : "Can't send letter. Letter is null.");
  response->Status = SendLotItemToMailboxItemOperationResponse::Statuses::UnknownError;
  return response;
}

}  // namespace meta::market
