/*
 * Builds items from descriptions made of a template, a count and optional content, and turns them
 * into dtos for rewards. Creation works recursively: it makes a root, then either fills it from
 * the content descriptions or adds more items until the count is reached. Other functions clone an
 * existing dto up to a given amount, or create a registered tree whose root may have a given id.
 * Failure travels upwards as an empty optional or a null pointer, so callers don't get a partly
 * filled tree as the result.
 */
#include "items/resources/ItemWithOptionalContainer.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/MagazineComponent.h"
#include "items/components/OriginComponents.h"
#include "items/components/StackableComponent.h"
#include "items/dto/DtoIds.h"
#include "items/dto/ItemFactory.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemWithOptionalContainerUtils");

namespace ItemWithOptionalContainerUtils {

namespace {

// Creates items from descriptions. The settings are the same for all items and their contents.
class Creation {
 public:
  Creation(IItemsManager& itemsManager, bool withoutRegistration, const TrackingComponent* trackingSource)
      : _itemsManager(itemsManager), _withoutRegistration(withoutRegistration), _trackingSource(trackingSource) {}

  // One item that can't be created, at whatever depth, makes the whole call return an empty
  // optional. With ContainerContent, even an empty list, the result is a single root whatever
  // Count says. Otherwise Count means units for stackable items and the number of items for
  // others.
  std::optional<Items> CreateItems(const ItemWithOptionalContainer& description) {
    ItemPtr root = CreateItem(description.ItemTemplateId);
    if (!root) return {};
    if (description.ContainerContent) {
      if (description.Count > 1)
        kLog.Warn(
            "Will be created only one root item (ItemTemplateId={ItemTemplateId};IncorrectCount={IncorrectCount})",
            description.ItemTemplateId, description.Count);
      if (!CreateContent(*root, *description.ContainerContent)) return {};
      return Items{std::move(root)};
    }
    Items items{std::move(root)};
    // The root is already in the list, so a Count of 0 or less still gives one item. FillStacks
    // needs a positive quantity, hence the lower limit of 1.
    const bool isComplete = items[0]->HasComponent<StackableComponent>()
                                ? FillStacks(items, std::max(description.Count, 1))
                                : AddItems(items, description.Count);
    return isComplete ? std::optional(std::move(items)) : std::nullopt;
  }

 private:
  ItemPtr CreateItem(const core::UniqueId& templateId) {
    const Item* itemTemplate = _itemsManager.TryGetTemplate(templateId);
    ItemPtr item;
    // A missing template, a failed stack capacity check and a failed creation all leave item null
    // and end in the same error.
    if (itemTemplate && CheckStackCapacity(*itemTemplate))
      item =
          _withoutRegistration ? _itemsManager.CreateWithoutRegistration(templateId) : _itemsManager.Create(templateId);
    if (!item) {
      kLog.Error("Can't create item (ItemTemplateId={ItemTemplateId})", templateId);
      return nullptr;
    }
    SetTracking(_trackingSource, *item);
    return item;
  }

  bool CreateContent(Item& root, const std::vector<ItemWithOptionalContainer>& content) {
    for (const ItemWithOptionalContainer& description : content) {
      // Goes back into CreateItems, so content may have content of its own, and one description
      // can yield several children.
      const std::optional<Items> children = CreateItems(description);
      if (!children) {
        kLog.Error(
            "Can't create items from itemWithOptionalContainer.ContainerContent (ItemTemplateId={ItemTemplateId})",
            root.TemplateId());
        return false;
      }
      for (const ItemPtr& child : *children) PutInto(root, *child);
    }
    return true;
  }

  void PutInto(Item& root, Item& child) {
    if (root.IsContainer()) {
      root.Container()->AddItem(child);
    } else if (auto* magazine = root.GetComponent<MagazineComponent>()) {
      magazine->ForceLoadCartridge(child);
      // The cartridge is now loaded in the magazine, so the child loses its own registration.
      // Children created without registration have none to remove.
      if (!_withoutRegistration) _itemsManager.Remove(child.Id());
    }
  }

  bool FillStacks(Items& items, int32_t quantity) {
    for (;;) {
      auto* stack = items.back()->GetComponent<StackableComponent>();
      stack->SetQuantity(quantity);
      // The stored quantity is read back because a stack may take less than it was offered. If
      // stacks hold 100, then 250 units become 100, 100 and 50, with 150, 50 and 0 left after each
      // round.
      quantity -= stack->Quantity;
      if (quantity == 0) return true;
      if (!AddItem(items)) return false;
    }
  }

  bool AddItems(Items& items, int32_t count) {
    // The cast keeps the comparison signed. Compared with the unsigned size, a negative count
    // would turn into a huge number and the loop would go on creating items.
    while (static_cast<int64_t>(items.size()) < count)
      if (!AddItem(items)) return false;
    return true;
  }

  // Adds another item of the first one's template.
  bool AddItem(Items& items) {
    ItemPtr item = CreateItem(items[0]->TemplateId());
    if (item) items.push_back(item);
    return item != nullptr;
  }

  IItemsManager& _itemsManager;
  const bool _withoutRegistration;
  const TrackingComponent* const _trackingSource;
};

}  // namespace

std::optional<Items> CreateItems(const ItemWithOptionalContainer& itemWithOptionalContainer,
                                 IItemsManager& itemsManager, bool withoutRegistration,
                                 const TrackingComponent* trackingSource) {
  return Creation(itemsManager, withoutRegistration, trackingSource).CreateItems(itemWithOptionalContainer);
}

// Clones the dto until the copies add up to dtoCount. An empty optional means failure, while a
// dtoCount of 0 or less gives an empty list.
std::optional<Items> CreateItems(const ItemWithContainerDto& dto, int32_t dtoCount, IItemsManager& itemsManager) {
  const core::UniqueId& templateId = dto.Item.TemplateId;
  const Item* itemTemplate = itemsManager.TryGetTemplate(templateId);
  if (!itemTemplate) {
    kLog.Error("Can't get template of item (ItemTemplateId={ItemTemplateId})", templateId);
    return {};
  }
  if (!CheckStackCapacity(*itemTemplate)) return {};
  const bool isStackable = itemTemplate->HasComponent<StackableComponent>();
  Items items;
  for (int32_t left = dtoCount; left > 0;) {
    // Each round makes a fresh clone with remapped ids, so that the copies don't share theirs.
    ItemPtr item = ItemFactory::CreateOrUpdateInstance(itemsManager, CloneAndRemapId().Execute(dto), true);
    if (!item) {
      kLog.Error(isStackable ? "Incorrect clone of stackable (ItemTemplateId={ItemTemplateId})"
                             : "Can't clone item (ItemTemplateId={ItemTemplateId})",
                 templateId);
      return {};
    }
    // Offers the stack all that is left, in place of the quantity from the dto, before the next
    // line reads what it took. If stacks hold 60, a dtoCount of 100 gives 60 and 40.
    if (isStackable) item->GetComponent<StackableComponent>()->SetQuantity(left);
    left -= ItemUtils::GetQuantity(*item);
    items.push_back(std::move(item));
  }
  return items;
}

// Creates one item for each description, without reading its Count. The given itemId is for the
// root alone, and content is created with an empty one.
ItemPtr CreateItemWithRegistration(IItemsManager& itemsManager,
                                   const ItemWithOptionalContainer& itemWithOptionalContainer,
                                   const core::UniqueId& itemId, Items* createdItems) {
  const core::UniqueId& templateId = itemWithOptionalContainer.ItemTemplateId;
  if (!itemsManager.TryGetTemplate(templateId)) return nullptr;
  ItemPtr root = itemId.IsEmpty() ? itemsManager.Create(templateId) : itemsManager.Create(itemId, templateId);
  if (!root) return nullptr;
  // Added before the content is created, so a parent precedes its content, and after a failure the
  // list still has the items created up to then.
  if (createdItems) createdItems->push_back(root);
  if (!itemWithOptionalContainer.ContainerContent) return root;
  for (const ItemWithOptionalContainer& description : *itemWithOptionalContainer.ContainerContent) {
    const ItemPtr child = CreateItemWithRegistration(itemsManager, description, core::UniqueId::Empty, createdItems);
    if (!child) return nullptr;
    if (root->IsContainer()) root->Container()->AddItem(*child);
  }
  return root;
}

// The items serve only as a source for the dtos, so they are created without registration and
// released after each round. A description that fails is left out, and the others still give
// rewards.
std::vector<ItemWithContainerDto> CreateRewardsDto(std::span<const ItemWithOptionalContainer> itemsRewards,
                                                   IItemsManager& itemsManager,
                                                   const TrackingComponent* trackingSource) {
  std::vector<ItemWithContainerDto> rewards;
  for (const ItemWithOptionalContainer& description : itemsRewards)
    if (const auto items = CreateItems(description, itemsManager, true, trackingSource))
      CreateRewardsFromItems(*items, rewards, description.Statuses);
  return rewards;
}

void CreateRewardsFromItems(std::span<const ItemPtr> items, std::vector<ItemWithContainerDto>& rewards,
                            ItemStatusId itemStatusId) {
  for (const ItemPtr& item : items) {
    // Status and inspection are set first, because the dto is made from the item as it is at that
    // moment.
    ItemUtils::SetStatusRecursively(*item, itemStatusId, StatusMode::Add);
    if (item->IsContainer()) item->Container()->SetInspected(true);
    rewards.push_back(ItemFactory::CreateDtoWithContainerFrom(*item));
  }
}

void SetTracking(const TrackingComponent* trackingSource, Item& item) {
  auto* tracking = item.GetComponent<TrackingComponent>();
  // Without a source, or without the component on the item, nothing is changed.
  if (trackingSource && tracking) tracking->InitializeFrom(*trackingSource);
}

}  // namespace ItemWithOptionalContainerUtils

void ItemWithOptionalContainer::Describe(engine::TypeBuilder<ItemWithOptionalContainer>& t) {
  t.Field("Count", &ItemWithOptionalContainer::Count).Key(0);
  t.Field("ItemTemplateId", &ItemWithOptionalContainer::ItemTemplateId).Key(1);
  t.Field("Statuses", &ItemWithOptionalContainer::Statuses).Key(2);
  t.Field("ContainerContent", &ItemWithOptionalContainer::ContainerContent).Key(3);
}

}  // namespace items
