/*
 * Turns templates and DTOs into live items and live items back into DTOs. On the way in, ApplyDto
 * compares the item's place with the DTO, takes the item out of its parent if they differ, applies
 * the component state and puts the item where the DTO says. ApplyChanges empties a container and
 * hands its flat list to the manager entry by entry, so a parent has to come before its content.
 * On the way out, the components write their state into one data container, and the position is
 * read from the parent.
 */
#include "items/dto/ItemFactory.h"

#include "core/utils/LoggerUtils.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/model/StatusesComponent.h"

namespace items {

namespace ItemFactory {

static const engine::Logger kLog = engine::Logger::Get("ItemFactory");

ItemPtr CreateInstance(const IItemTemplatesRepository& templates, const core::UniqueId& itemId,
                       const core::UniqueId& templateId) {
  if (const Item* itemTemplate = templates.TryGetData(templateId)) return std::make_shared<Item>(itemId, itemTemplate);
  core::LoggerUtils::ErrorWithCallstack(
      kLog, "Failed to create item from templateId {TemplateId} - item template with this ID does not exist",
      templateId);
  return nullptr;
}

ItemPtr CreateInstance(const IItemTemplatesRepository& templates, IItemsManager& itemsManager, const ItemDto& dto) {
  ItemPtr item = CreateInstance(templates, dto.Id, dto.TemplateId);
  // An item that can't be placed is dropped, so a caller never gets one that lies elsewhere than
  // the DTO says.
  return item && ApplyDto(itemsManager, *item, dto) ? item : nullptr;
}

ItemPtr CreateOrUpdateInstance(const IItemTemplatesRepository& templates, IItemsManager& itemsManager,
                               const ItemDto& dto) {
  Item* item = itemsManager.Find(dto.Id);
  if (!item) return CreateInstance(templates, itemsManager, dto);
  // Null means here that the DTO couldn't be applied, although the item was found.
  return ApplyDto(itemsManager, *item, dto) ? item->shared_from_this() : nullptr;
}

// The registration flag matters only for an item that the manager doesn't know yet. The item
// itself is made and placed first, and its content follows only if that worked.
ItemPtr CreateOrUpdateInstance(IItemsManager& itemsManager, const ItemWithContainerDto& dto, bool registration) {
  ItemPtr item;
  if (Item* known = itemsManager.Find(dto.Item.Id)) {
    if (ApplyDto(itemsManager, *known, dto.Item)) item = known->shared_from_this();
  } else {
    item = registration ? itemsManager.Create(dto.Item) : itemsManager.CreateWithoutRegistration(dto.Item);
  }
  if (item && item->IsContainer() && dto.Container)
    ItemsContainerFactory::ApplyChanges(itemsManager, *item->Container(), *dto.Container);
  return item;
}

// Lets components read from an empty container when the DTO has no data, so that callers need no
// case of their own for it. The result refers into the DTO and must not outlive it.
static const ItemDtoAdditionalDataContainer& DataOf(const ItemDto& dto) {
  static const ItemDtoAdditionalDataContainer emptyAdditionalData;
  return dto.AdditionalData ? *dto.AdditionalData : emptyAdditionalData;
}

void ApplyDtoWithoutRegistration(Item& item, const ItemDto& dto) {
  for (const auto& component : item.Components()) component->ApplyDto(DataOf(dto));
  if (item.IsContainer()) item.Container()->SetInspected(dto.IsInspected);
}

// Returns whether the item lies elsewhere, is turned otherwise or has another size than the DTO says.
static bool MustMove(const Item& item, const ItemDto& dto) {
  const Item* parent = item.Parent();
  // Without a parent on both sides there is no place to compare, and the state can be applied
  // directly.
  if (!parent) return !dto.ParentId.IsEmpty();
  const ItemDtoAdditionalDataContainer& data = DataOf(dto);
  // Rotation and size count as a move because they decide which cells the item covers. A DTO with
  // Cell::None differs from any real cell, so an item lying in one is taken out and put into a
  // free place.
  return parent->Id() != dto.ParentId || parent->Container()->GetItemPosition(item) != dto.Position ||
         item.IsRotated() != BaseComponent::IsRotatedInDto(data) ||
         (item.IsResizable() && item.Size() - item.SizeWithoutExtension() != BaseComponent::SizeExtensionInDto(data));
}

static bool PlaceAt(IItemsContainer& container, Item& item, Cell position) {
  return position == Cell::None ? container.AddItem(item) : container.AddItem(item, position);
}

// Puts the item where the server has it. Items in its way move to any free place until the server tells their own.
static bool ReplaceOthers(IItemsContainer& container, Item& item, Cell position) {
  // Holds the removed items, which might otherwise lose their last owner while they are in no
  // container.
  std::vector<ItemPtr> evicted;
  bool isPlaced = false;
  const ItemSize size = item.SizeWithRotation();
  // Walks the cells that the turned item would cover, row by row: with a size of 3 by 2, i = 4
  // gives the offset {1, 1}. If no cell has an occupant, nothing is tried again, since the
  // container refused the item for another reason.
  for (int32_t i = 0; i < size.Width * size.Height && !isPlaced; ++i) {
    const Item* occupant = container.GetItemAt(position + Cell{i % size.Width, i / size.Width});
    if (!occupant) continue;
    evicted.push_back(container.RemoveItem(*occupant));
    // Trying again after each removal keeps the number of displaced items small. Further cells of
    // an item that was just removed are empty by now and are skipped above.
    isPlaced = container.AddItem(item, position);
    kLog.Warn(
        "Possible sync issue item is trying to replace old item in Container "
        "(ItemId={ItemId};OldItemId={OldItemId};ParentId={ParentId};Result={Result})",
        item.Id(), evicted.back()->Id(), container.OwnerId(), isPlaced);
  }
  // Only now may the others return, as they could otherwise take the cells that the item still
  // needs. They may land in other cells than before.
  for (const ItemPtr& other : evicted) container.AddItem(*other);
  return isPlaced;
}

static bool PlaceAsTold(IItemsManager& itemsManager, Item& item, const ItemDto& dto) {
  const Item* parent = itemsManager.Find(dto.ParentId);
  if (!parent) {
    kLog.Error("Can't find parent for item (ParentId={ParentId};ItemId={ItemId})", dto.ParentId, item.Id());
    return false;
  }
  IItemsContainer* container = parent->Container();
  if (!container) {
    kLog.Error("Parent is not a container (Parent={Parent})", *parent);
    return false;
  }
  // Containers check this only by way of parents, which items equipped by a character don't have.
  if (item.IsContainer() && item.Container()->FindItem(dto.ParentId, true)) {
    kLog.Error("Item can't lie inside itself (Item={Item};Parent={Parent})", item, *parent);
    return false;
  }
  if (PlaceAt(*container, item, dto.Position)) return true;
  // Only a manager that isn't authoritative gives way to the told position. With Cell::None there
  // are no particular cells to clear.
  const bool mayReplace = !itemsManager.IsAuthoritative() && dto.Position != Cell::None;
  if (mayReplace && ReplaceOthers(*container, item, dto.Position)) return true;
  kLog.Error("Can't add item to parent (Item={Item};Parent={Parent})", item, *parent);
  return false;
}

// Works in the order remove, apply, place. A failure to place is undone only for an authoritative
// manager.
bool ApplyDto(IItemsManager& itemsManager, Item& item, const ItemDto& dto) {
  if (!MustMove(item, dto)) {
    ApplyDtoWithoutRegistration(item, dto);
    return true;
  }
  // The container may hold the last shared pointer, so without this one RemoveItem could destroy
  // the item while it is still in use here.
  const ItemPtr kept = item.shared_from_this();
  const Item* formerParent = item.Parent();
  const bool wasRotated = item.IsRotated();
  const ItemSize formerSize = item.Size();
  Cell formerPosition = Cell::None;
  if (formerParent) {
    // The position has to be read before the removal, as the container no longer knows it
    // afterwards.
    formerPosition = formerParent->Container()->GetItemPosition(item);
    formerParent->Container()->RemoveItem(item);
  }
  // Changes rotation and size while the item lies in no container, so no container holds it with a
  // footprint other than the one it was added with.
  ApplyDtoWithoutRegistration(item, dto);
  // An empty parent id is a valid target: the item stays without a parent, and that counts as
  // success.
  if (dto.ParentId.IsEmpty() || PlaceAsTold(itemsManager, item, dto)) return true;
  if (formerParent && itemsManager.IsAuthoritative()) {
    // Rotation and size come first, because the old position fits only the old footprint. The
    // other state from the DTO stays applied.
    item.SetRotated(wasRotated);
    item.SetSize(formerSize, false);
    PlaceAt(*formerParent->Container(), item, formerPosition);
  }
  return false;
}

bool ApplyDtoWithContainer(IItemsManager& itemsManager, Item& item, const ItemWithContainerDto& dto) {
  // The content stays untouched when the item itself is refused.
  if (!ApplyDto(itemsManager, item, dto.Item)) return false;
  if (item.IsContainer() && dto.Container)
    ItemsContainerFactory::ApplyChanges(itemsManager, *item.Container(), *dto.Container);
  return true;
}

static ItemDtoAdditionalDataContainer CollectData(const Item& item, const IItemStatusProvider* itemStatusProvider) {
  ItemDtoAdditionalDataContainer data;
  for (const auto& component : item.Components()) {
    if (itemStatusProvider && component->GetType().IsA<StatusesComponent>()) {
      // A temporary component stands in for the item's own, so the DTO shows the status that the
      // provider knows while the item keeps its real one.
      StatusesComponent provided;
      provided.ReplaceStatuses(itemStatusProvider->GetItemStatusId(item.Id()));
      provided.CreateDto(data);
    } else {
      component->CreateDto(data);
    }
  }
  return data;
}

ItemDto CreateDtoFrom(const Item& item, const IItemStatusProvider* itemStatusProvider) {
  ItemDto dto;
  dto.Id = item.Id();
  dto.TemplateId = item.TemplateId();
  dto.Position = Cell::None;
  if (const Item* parent = item.Parent()) {
    dto.ParentId = parent->Id();
    dto.Position = parent->Container()->GetItemPosition(item);
  }
  dto.IsInspected = item.IsContainer() && ItemUtils::IsInspected(item, itemStatusProvider);
  ItemDtoAdditionalDataContainer data = CollectData(item, itemStatusProvider);
  // DataOf turns the missing value back into an empty container when the DTO is read.
  if (!data.IsEmpty()) dto.AdditionalData = std::move(data);
  return dto;
}

ItemWithContainerDto CreateDtoWithContainerFrom(const Item& item) {
  ItemWithContainerDto dto{CreateDtoFrom(item), std::nullopt};
  if (item.IsContainer()) dto.Container = ItemsContainerFactory::CreateDtoFrom(*item.Container());
  return dto;
}

}  // namespace ItemFactory

namespace ItemsContainerFactory {

static const engine::Logger kLog = engine::Logger::Get("ItemsContainerDto");

static ItemsContainerDto CreateDto(const IItemsContainer& container, const IItemStatusProvider* itemStatusProvider,
                                   bool recursively) {
  // The list exists even for an empty container. ApplyChanges would take a missing list as unknown
  // content and leave the old items in place.
  ItemsContainerDto dto{container.OwnerId(), std::vector<ItemDto>()};
  dto.Items->reserve(static_cast<size_t>(container.ItemsCount()));
  for (const Item& item : container.GetItems(recursively))
    dto.Items->push_back(ItemFactory::CreateDtoFrom(item, itemStatusProvider));
  return dto;
}

ItemsContainerDto CreateDtoFrom(const IItemsContainer& container, const IItemStatusProvider* itemStatusProvider) {
  return CreateDto(container, itemStatusProvider, true);
}

ItemsContainerDto CreateTopLevelOnlyDtoFrom(const IItemsContainer& container,
                                            const IItemStatusProvider* itemStatusProvider) {
  return CreateDto(container, itemStatusProvider, false);
}

// Each entry goes to the parent that its own ParentId names; the target is only emptied here and
// named in the log.
void ApplyChanges(IItemsManager& itemsManager, IItemsContainer& target, const ItemsContainerDto& dto) {
  // An absent list changes nothing, while an empty one goes on and clears the container.
  if (!dto.Items) return;
  target.RemoveAllItems();
  for (size_t i = 0; i < dto.Items->size(); ++i) {
    const ItemDto& itemDto = (*dto.Items)[i];
    const ItemPtr item = itemsManager.CreateOrUpdate(itemDto);
    if (!item) {
      kLog.Error("Can't create or update item for container {ItemId}", target.OwnerId());
      // One failed entry doesn't stop the others.
      continue;
    }
    // A container is directly followed by its content, so a look at the next entry suffices. In
    // the list bag, ammo in the bag, pouch, the bag is emptied before the ammo arrives, while the
    // pouch comes last and keeps what it has.
    const bool hasContents = i + 1 < dto.Items->size() && (*dto.Items)[i + 1].ParentId == item->Id();
    if (item->IsContainer() && hasContents) item->Container()->RemoveAllItems();
  }
}

}  // namespace ItemsContainerFactory
}  // namespace items
