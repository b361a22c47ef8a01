/*
 * Builds the containers that items own, from the sizes, filters and slots in their components, and
 * saves how far a single grid has grown. Each provider creates a container for the owner it is
 * given and hands over ownership of it. The grid component later reaches that container through
 * its owner, so the container has to exist before state is saved or applied. Saved state holds
 * only the growth beyond the template's size, never the full size.
 */
#include "items/components/ContainerComponents.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("SimpleContainerComponent");
// The owner and key names are shared by CreateDto and ApplyDto; changing one makes the growth in
// existing saved states unreadable.
static constexpr std::string_view kOwnerId = "SimpleContainerComponent";
static constexpr std::string_view kExpandWidth = "expandWidth";
static constexpr std::string_view kExpandHeight = "expandHeight";

std::unique_ptr<IItemsContainer> SimpleContainerComponent::InitializeContainer(Item& owner) {
  return std::make_unique<ItemsContainer>(&owner, Size().Width, Size().Height, ItemsFilter());
}

ItemsContainer* SimpleContainerComponent::GetGrid() const {
  // The cast gives null both when the owner has no container and when it has one of another type.
  // Callers have to check for null.
  auto* grid = dynamic_cast<ItemsContainer*>(Owner().Container());
  if (!grid) kLog.Error("Failed to retrieve container from Owner (Item={Item})", Owner());
  return grid;
}

void SimpleContainerComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  const ItemsContainer* grid = GetGrid();
  if (!grid) return;
  // Growth is measured against the template: a 4x4 template with a 4x6 grid gives 0x2, so only
  // expandHeight is written, as 2.
  const ItemSize expand = ItemSize{grid->Width(), grid->Height()} - Size();
  if (expand == ItemSize::Zero) return;
  // This only logs. The growth is still written below, so the larger size isn't dropped from the
  // state.
  if (!AllowExpand())
    kLog.Error("Container was expanded outside component or template settings has changed (Item={Item})", Owner());
  if (expand.Width < 0 || expand.Height < 0)
    kLog.Error("Can't shrink container (Item={Item};Expand={Expand})", Owner(), expand);
  // Each dimension is judged alone, so one that shrank is left out while the other can still be
  // saved.
  if (expand.Width > 0) data.TryAdd(kOwnerId, kExpandWidth, expand.Width);
  if (expand.Height > 0) data.TryAdd(kOwnerId, kExpandHeight, expand.Height);
}

void SimpleContainerComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  const ItemSize expand{data.RetrieveInt(kOwnerId, kExpandWidth), data.RetrieveInt(kOwnerId, kExpandHeight)};
  // Absent keys mean that the grid keeps its size. Growth in one dimension is enough to go on.
  if (expand.Width < 1 && expand.Height < 1) return;
  ItemsContainer* grid = GetGrid();
  if (!grid) return;
  if (!AllowExpand()) kLog.Error("Found expand data in Dto but is was forbidden in template (Item={Item})", Owner());
  // Only the difference to the present grid is added, so applying the same state twice doesn't
  // grow it twice. With a 4x4 template and a saved 0x2, a new 4x4 grid gets 0x2 and a grid that is
  // already 4x6 gets 0x0. If the template has since become 4x5, the grid ends at 4x7.
  const ItemSize missing = Size() + expand - ItemSize{grid->Width(), grid->Height()};
  grid->Expand(missing.Width, missing.Height);
  if (missing.Width < 0 || missing.Height < 0)
    kLog.Error("Local container is larger than base + expand (Item={Item})", Owner());
}

std::vector<ItemSlot> SlotItemsContainerComponentData::GetItemSlots() const {
  std::vector<ItemSlot> slots;
  // The slot's number is the list's size before the slot is added, so the order in the data
  // decides it. Reordering or inserting slots in a template changes the type of those that follow.
  for (const ContainerSlot& slot : ContainerSlots)
    slots.emplace_back(static_cast<int32_t>(slots.size()), slot.ItemsFilter, ItemSlotAccess::ForEveryone,
                       slot.LocalizedName);
  return slots;
}

std::unique_ptr<IItemsContainer> SlotItemsContainerComponent::InitializeContainer(Item& owner) {
  auto container = std::make_unique<SlotItemsContainer>(&owner, _data->GetItemSlots());
  // Set at creation, so the container starts with the same answer that ShowsContent gives.
  container->SetInspected(IsInspectedByDefault());
  return container;
}

std::unique_ptr<IItemsContainer> SplittedContainerComponent::InitializeContainer(Item& owner) {
  return std::make_unique<SplittedItemsContainer>(&owner, _data);
}

// This class derives directly from AbstractItemComponent instead of DataComponent, so it supplies
// its own copy. The copy has its own list of grids.
std::unique_ptr<AbstractItemComponent> SplittedContainerComponent::Clone() const {
  return std::make_unique<SplittedContainerComponent>(*this);
}

void SimpleContainerComponentData::Describe(engine::TypeBuilder<SimpleContainerComponentData>& t) {
  t.Field("Size", &SimpleContainerComponentData::Size);
  t.Field("ItemsFilter", &SimpleContainerComponentData::ItemsFilter);
  t.Field("AllowExpand", &SimpleContainerComponentData::AllowExpand);
}

void SimpleContainerComponent::Describe(engine::TypeBuilder<SimpleContainerComponent>& t) {
  // The provider interface is registered next to the base, as for the slot and splitted
  // containers.
  t.TypeId("SimpleContainerComponent").Base<AbstractItemComponent>().Implements<IContainerProvider>();
  t.Field("_data", &SimpleContainerComponent::_data);
}

void SlotItemsContainerComponentData::ContainerSlot::Describe(engine::TypeBuilder<ContainerSlot>& t) {
  t.Field("ItemsFilter", &ContainerSlot::ItemsFilter);
  t.Field("LocalizedName", &ContainerSlot::LocalizedName);
}

void SlotItemsContainerComponentData::Describe(engine::TypeBuilder<SlotItemsContainerComponentData>& t) {
  t.Field("IsInspectedByDefault", &SlotItemsContainerComponentData::IsInspectedByDefault);
  t.Field("ContainerSlots", &SlotItemsContainerComponentData::ContainerSlots);
}

void SlotItemsContainerComponent::Describe(engine::TypeBuilder<SlotItemsContainerComponent>& t) {
  t.TypeId("SlotItemsContainerComponent").Base<AbstractItemComponent>().Implements<IContainerProvider>();
  t.Field("_data", &SlotItemsContainerComponent::_data);
}

void SplittedContainerComponent::Describe(engine::TypeBuilder<SplittedContainerComponent>& t) {
  t.TypeId("SplittedContainerComponent").Base<AbstractItemComponent>().Implements<IContainerProvider>();
  // Here the field is the list of grids itself, not a record that wraps it.
  t.Field("_data", &SplittedContainerComponent::_data);
}

void ParentResizeComponentData::Describe(engine::TypeBuilder<ParentResizeComponentData>& t) {
  t.Field("Resize", &ParentResizeComponentData::Resize);
}

void ParentResizeComponent::Describe(engine::TypeBuilder<ParentResizeComponent>& t) {
  t.TypeId("ParentResizeComponent").Base<AbstractItemComponent>();
  t.Field("_data", &ParentResizeComponent::_data);
}

void NestedItemsComponentData::Describe(engine::TypeBuilder<NestedItemsComponentData>& t) {
  t.Field("ItemTemplateIdList", &NestedItemsComponentData::ItemTemplateIdList);
}

void NestedItemsComponent::Describe(engine::TypeBuilder<NestedItemsComponent>& t) {
  t.TypeId("NestedItemsComponent").Base<AbstractItemComponent>();
  t.Field("_data", &NestedItemsComponent::_data);
}

// A marker has no data, so its presence on the item is all the information and no field is
// registered.
void PagedContainerViewComponent::Describe(engine::TypeBuilder<PagedContainerViewComponent>& t) {
  t.TypeId("PagedContainerViewComponent").Base<AbstractItemComponent>();
}

}  // namespace items
