/*
 * Moves rewards from a mailbox letter into a container, one by index or as many as fit. The
 * request's Take creates the items, places them and fills a response, while an undo stack collects
 * how to take it all back. The client runs Take only as a trial and reverts it; the server keeps
 * the result and sends the response. Settle then runs on both sides, taking the records out of the
 * letter and publishing the events, on the client after the received items have been created.
 */
#include "items/operations/moving/TakeItemsFromMailboxLetterOperation.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "core/events/EventBus.h"
#include "core/events/GameEvents.h"
#include "core/utils/RevertStack.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/components/EconomicComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/DtoIds.h"
#include "items/dto/ItemFactory.h"
#include "items/events/ItemEvents.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

using Request = TakeItemsFromMailboxLetterOperationRequest;

static const engine::Logger kLog = engine::Logger::Get("TakeItemsFromMailboxLetterOperationRequest");

void TakeItemsFromMailboxLetterOperationRequest::Describe(engine::TypeBuilder<Request>& t) {
  t.TypeId("TakeItemsFromMailboxLetterOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("Rotate", &Request::Rotate);
  t.Field("LetterId", &Request::LetterId);
  t.Field("Index", &Request::Index);
  t.Field("TargetContainerId", &Request::TargetContainerId);
  t.Field("Position", &Request::Position);
}

void TakeItemsFromMailboxLetterOperationResponse::Describe(
    engine::TypeBuilder<TakeItemsFromMailboxLetterOperationResponse>& t) {
  using Response = TakeItemsFromMailboxLetterOperationResponse;
  t.TypeId("TakeItemsFromMailboxLetterOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("TookCurrencyFromReward", &Response::TookCurrencyFromReward);
  t.Field("ChangedContainerIds", &Response::ChangedContainerIds);
  t.Field("LetterId", &Response::LetterId);
  t.Field("AddedItems", &Response::AddedItems);
  t.Field("TookRewardItemIds", &Response::TookRewardItemIds);
}

std::shared_ptr<Request> Request::TakeSingleItem(const core::UniqueId& letterId, int32_t index,
                                                 const core::UniqueId& targetContainerId, Cell position, bool rotate) {
  auto request = std::make_shared<Request>();
  request->Rotate = rotate;
  request->LetterId = letterId;
  request->Index = index;
  request->TargetContainerId = targetContainerId;
  request->Position = position;
  return request;
}

// The index of -1 selects TakeAll, as any negative index does. The empty container id makes Take
// use the inventory of the player's account.
std::shared_ptr<Request> Request::TakeAllItems(const core::UniqueId& letterId) {
  return TakeSingleItem(letterId, -1, core::UniqueId::Empty, Cell::None, false);
}

// --- Taking items

namespace {

// Makes the undo stack erase the item, wherever it is by then.
void PushForget(core::RevertStack& undo, ItemsOperationContext& context, const ItemPtr& item) {
  // The parent is read when the undo runs, not now, so an item that was never placed counts as
  // already out. The item is erased from the manager even if its container refuses to release it;
  // only the result tells of that. The context is captured by reference and must outlive the
  // stack.
  undo.Push([&context, item] {
    const Item* container = item->Parent();
    const bool isOut = !container || container->Container()->RemoveItem(*item);
    context.ItemsManager().Erase(item->Id());
    return isOut;
  });
}

// Records the id from the letter, not the id of the new item, because Settle looks for the taken
// records by it. Each container is listed once, so three items in one container cause a single
// change event.
void AddTaken(TakeItemsFromMailboxLetterOperationResponse& response, const Item& item,
              const core::UniqueId& recordItemId, const core::UniqueId& containerId) {
  response.TookCurrencyFromReward |= item.HasComponent<CurrencyComponent>();
  response.TookRewardItemIds.push_back(recordItemId);
  if (std::ranges::find(response.ChangedContainerIds, containerId) == response.ChangedContainerIds.end())
    response.ChangedContainerIds.push_back(containerId);
}

}  // namespace

// Shared by the client's trial and the server's execution; a null logger keeps the trial silent.
// Null means that nothing was taken, but items may have been created by then, so the caller has to
// run the undo stack.
std::shared_ptr<TakeItemsFromMailboxLetterOperationResponse> Request::Take(ItemsOperationContext& context,
                                                                           const core::ConnectionIdPtr& player,
                                                                           core::RevertStack& undo,
                                                                           const engine::Logger* logger) {
  const ItemsReward* reward = ItemsRewardUtils::TryGetItemsReward(context, LetterId);
  if (!reward) return nullptr;
  const IAccount* account = context.GetAccount(player);
  // The inventory is stored in the field itself, so the rest of the request works with the
  // resolved id.
  if (TargetContainerId.IsEmpty() && account) TargetContainerId = account->GetInventoryId();
  Item* target = context.FindItem(TargetContainerId);
  if (!target || !target->IsContainer()) {
    if (logger) logger->Error("Container not found (ItemId={ItemId})", TargetContainerId);
    return nullptr;
  }
  // A part that makes a weapon larger needs room around it, which only AddItemOperation makes.
  if (ItemUtils::GetComponentInParent<FirearmComponent>(*target)) return nullptr;
  if (reward->Items.empty()) {
    if (logger) logger->Error("Letter {LetterId} items reward data is empty", LetterId);
    return nullptr;
  }

  auto response = std::make_shared<Response>();
  const std::vector<ItemPtr> items = Index < 0 ? TakeAll(context, *reward, *target, *response, undo, logger)
                                               : TakeSingle(context, *reward, *target, *response, undo, logger);
  if (items.empty()) return nullptr;
  // Done after the placement, so that the data sent to the client includes the container of each
  // item.
  for (const ItemPtr& item : items) response->AddedItems.push_back(ItemFactory::CreateDtoWithContainerFrom(*item));
  response->OperationId = OperationId;
  response->ErrorCode = ErrorCode;
  response->LetterId = LetterId;
  return response;
}

std::vector<ItemPtr> Request::TakeSingle(ItemsOperationContext& context, const ItemsReward& reward, Item& target,
                                         Response& response, core::RevertStack& undo, const engine::Logger* logger) {
  // Negative indexes never get here, as Take sends them to TakeAll. With 3 records, 0 to 2 are
  // valid.
  if (Index >= reward.GetCount()) {
    if (logger) logger->Error("Invalid index {Index}", Index);
    return {};
  }
  const ItemWithContainerDto& record = reward.Items[static_cast<size_t>(Index)];
  const ItemPtr item =
      ItemFactory::CreateOrUpdateInstance(context.ItemsManager(), CloneAndRemapId(logger).Execute(record), true);
  if (!item) {
    if (logger) {
      logger->Error("Can't create clone from item while take single (ItemTemplateId={ItemTemplateId})",
                    record.Item.TemplateId);
    }
    return {};
  }
  // Registered before the placement, so that an item that finds no room is erased, too, when the
  // caller reverts.
  PushForget(undo, context, item);
  // Has to come before the placement, so that the container deals with the item as it will lie.
  item->SetRotated(Rotate);
  IItemsContainer& container = *target.Container();
  // Without a position the container chooses one. An occupied cell is skipped silently: the item
  // then has no parent, and the check below reports NotEnoughSpace.
  if (Position == Cell::None) {
    container.AddItem(*item);
  } else if (!container.GetItemAt(Position)) {
    container.AddItem(*item, Position);
  }
  // Loadouts claim to have room, but take no items this way.
  if (!item->HasParent()) {
    // Set on the request, since the empty list makes Take return no response that could carry it.
    ErrorCode = ErrorCodes::NotEnoughSpace;
    return {};
  }
  AddTaken(response, *item, record.Item.Id, target.Id());
  if (logger) {
    logger->Info("Took item from mailbox to container (itemTemplateId={itemTemplateId};itemId={itemId})",
                 item->TemplateId(), item->Id());
  }
  return {item};
}

// Takes what fits and leaves the rest in the letter. If 3 of 5 records find room, the response
// lists 3, Settle removes these, and the other 2 can be taken later. Only a result without a
// single placed item counts as a failure.
std::vector<ItemPtr> Request::TakeAll(ItemsOperationContext& context, const ItemsReward& reward, Item& target,
                                      Response& response, core::RevertStack& undo, const engine::Logger* logger) const {
  CloneAndRemapId cloneAndRemapId(logger);
  std::vector<std::pair<ItemPtr, core::UniqueId>> created;  // new items, with their ids in the letter
  for (const ItemWithContainerDto& record : reward.Items) {
    ItemPtr item = ItemFactory::CreateOrUpdateInstance(context.ItemsManager(), cloneAndRemapId.Execute(record), true);
    // A record that can't be created doesn't stop the others. Its id never reaches the response,
    // so it stays in the letter.
    if (item) {
      created.emplace_back(std::move(item), record.Item.Id);
    } else if (logger) {
      logger->Error("Can't create clone from item while take all (ItemTemplateId={ItemTemplateId})",
                    record.Item.TemplateId);
    }
  }

  std::vector<ItemPtr> placed;
  for (const auto& [item, recordItemId] : created) {
    // The item may land in a container nested in the target, so the id of the container that took
    // it is reported instead of the target's.
    const std::optional<core::UniqueId> containerId =
        ItemsContainerUtils::AddItemInNestedContainer(*target.Container(), *item);
    // Erased at once, as this item has no entry in the undo stack and would otherwise stay in the
    // manager without a place. Past this check the item has a parent, and containerId is read
    // without a test.
    if (!item->HasParent()) {
      context.ItemsManager().Erase(item->Id());
      continue;
    }
    PushForget(undo, context, item);
    AddTaken(response, *item, recordItemId, *containerId);
    placed.push_back(item);
    if (logger) {
      logger->Info("Took item from mailbox to storage (itemTemplateId={itemTemplateId};itemId={itemId})",
                   item->TemplateId(), item->Id());
    }
  }
  // Compares with the created items, not with the records, so a failed creation doesn't count as a
  // lack of room.
  if (logger && placed.size() < created.size()) {
    logger->Info("Can't add all items to inventory from letter (InventoryId={InventoryId};LetterId={LetterId})",
                 target.Id(), LetterId);
  }
  if (logger && placed.empty()) {
    logger->Error("Can't add any item to inventory from letter (InventoryId={InventoryId};LetterId={LetterId})",
                  target.Id(), LetterId);
  }
  return placed;
}

// --- Execution on client and server

bool Request::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  // The trial only finds out whether the items could be taken. Everything is reverted even on
  // success, because the real items come with the response, under the ids that the server gave
  // them.
  core::RevertStack undo;
  const bool canTake = Take(context, owner, undo, nullptr) != nullptr;
  // The answer is used only if the revert worked; otherwise the request fails, even if the items
  // would have fitted.
  if (undo.RevertAll()) return canTake;
  kLog.Error("Can't revert client changes, may lead to sync issues");
  return false;
}

ItemOperationPtr Request::ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) {
  core::RevertStack undo;
  const std::shared_ptr<Response> response = Take(context, sender, undo, &kLog);
  if (!response) {
    // A failed Take can leave a created item behind, for example one that found no room. After a
    // success the stack isn't run, and the items stay.
    if (!undo.RevertAll()) kLog.Error("Can't revert server changes, may lead to sync issues");
    return Failed();
  }
  // The lookup needs no null check: Take returns a response only after finding the reward of this
  // letter.
  response->Settle(context, sender, *ItemsRewardUtils::TryGetItemsReward(context, LetterId));
  return response;
}

bool TakeItemsFromMailboxLetterOperationResponse::ExecuteLocally(ItemsOperationContext& context,
                                                                 const core::ConnectionIdPtr& owner) {
  static const engine::Logger kLog = engine::Logger::Get("TakeItemsFromMailboxLetterOperationResponse");
  ItemsReward* reward = ItemsRewardUtils::TryGetItemsReward(context, LetterId);
  if (!reward) {
    kLog.Error("Can't get items reward from letter (LetterId={LetterId})", LetterId);
    return false;
  }
  for (const ItemWithContainerDto& dto : AddedItems) {
    // The data already names the container, so no place is searched for here and the client
    // follows the server's choice.
    if (ItemFactory::CreateOrUpdateInstance(context.ItemsManager(), dto, true)) continue;
    kLog.Error("Can't create item taken from letter (LetterId={LetterId};TemplateId={TemplateId};ItemId={ItemId})",
               LetterId, dto.Item.TemplateId, dto.Item.Id);
    return false;
  }
  // Reached only when all items exist, so the letter keeps its records if a creation fails.
  Settle(context, owner, *reward);
  return true;
}

// Removes the taken records first, so that listeners of the events below, and the check for
// remaining rewards, see the letter as it is afterwards.
void TakeItemsFromMailboxLetterOperationResponse::Settle(ItemsOperationContext& context,
                                                         const core::ConnectionIdPtr& player,
                                                         ItemsReward& reward) const {
  // Runs from the back, because a removal shifts the records behind it. If records 1 and 2 of four
  // are taken, removing 2 first leaves 1 in its place; going forward, record 2 would move to index
  // 1 and be passed over.
  for (size_t i = reward.Items.size(); i-- > 0;)
    if (std::ranges::find(TookRewardItemIds, reward.Items[i].Item.Id) != TookRewardItemIds.end())
      ItemsRewardUtils::RemoveItemFromRewards(reward, i);

  core::IEventPublisher& events = context.EventPublisher();
  for (const core::UniqueId& containerId : ChangedContainerIds) Utils::PublishContainerChanged(context, containerId);
  LetterItemsListChangedEventArgs letterChanged;
  letterChanged.LetterId = LetterId;
  events.Publish(std::move(letterChanged));
  if (TookCurrencyFromReward) events.Publish(core::AccountBalanceChangedEventArgs());

  const IAccount* account = context.GetAccount(player);
  // The events below mean that everything was taken, so a letter that still has rewards ends here.
  // They come with the last items, even if these were taken one by one.
  if (reward.HasRewards() || !account) return;
  const IRewardOrigin* origin = reward.RewardOrigin.get();
  // Rewards of another origin, or of none, publish no such event.
  if (const auto* quest = engine::As<QuestCompleteRewardOrigin>(origin)) {
    events.Publish(TakeAllQuestCompleteRewardEventArgs(account->GetId(), quest->QuestDataId));
  } else if (const auto* mission = engine::As<GlobalMapMissionRewardOrigin>(origin)) {
    events.Publish(TakeAllGlobalMapMissionRewardEventArgs(account->GetId(), mission->MissionDataId));
  }
}

}  // namespace items
