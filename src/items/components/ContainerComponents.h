#pragma once

#include <vector>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/containers/SplittedItemsContainer.h"
#include "items/model/AbstractItemComponent.h"

// Components that make an item a container, or change its size.
namespace items {

struct SimpleContainerComponentData {
  ENGINE_RECORD(SimpleContainerComponentData)
  ItemSize Size{1, 1};
  ItemsFilterPtr ItemsFilter;
  bool AllowExpand = false;  // can become larger than Size, such as a stash that the player extends
};

// A container with one grid. The item's state has the rows and columns that were added to the grid.
class SimpleContainerComponent final : public DataComponent<SimpleContainerComponent, SimpleContainerComponentData>,
                                       public IContainerProvider {
 public:
  ENGINE_TYPE(SimpleContainerComponent)
  using DataComponent::DataComponent;

  ItemSize Size() const { return _data->Size; }
  const ItemsFilterPtr& ItemsFilter() const { return _data->ItemsFilter; }
  bool AllowExpand() const { return _data->AllowExpand; }

  std::unique_ptr<IItemsContainer> InitializeContainer(Item& owner) override;
  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  // Never makes the grid smaller.
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 private:
  ItemsContainer* GetGrid() const;
};

struct SlotItemsContainerComponentData {
  ENGINE_RECORD(SlotItemsContainerComponentData)

  struct ContainerSlot {
    ENGINE_RECORD(ContainerSlot)
    ItemsFilterPtr ItemsFilter;
    core::LocalizedReference LocalizedName;
  };

  bool IsInspectedByDefault = false;
  std::vector<ContainerSlot> ContainerSlots;

  // The type of each slot is its index: 0, 1, 2...
  std::vector<ItemSlot> GetItemSlots() const;
};

// A container with a row of slots.
class SlotItemsContainerComponent final
    : public DataComponent<SlotItemsContainerComponent, SlotItemsContainerComponentData>,
      public IContainerProvider {
 public:
  ENGINE_TYPE(SlotItemsContainerComponent)
  using DataComponent::DataComponent;

  bool IsInspectedByDefault() const { return _data->IsInspectedByDefault; }
  bool ShowsContent() const override { return IsInspectedByDefault(); }
  std::unique_ptr<IItemsContainer> InitializeContainer(Item& owner) override;
};

// A container with several grids.
class SplittedContainerComponent final : public AbstractItemComponent, public IContainerProvider {
 public:
  ENGINE_TYPE(SplittedContainerComponent)
  SplittedContainerComponent() = default;
  explicit SplittedContainerComponent(std::vector<SplittedContainerData> data) : _data(std::move(data)) {}

  const std::vector<SplittedContainerData>& GetData() const { return _data; }
  std::unique_ptr<IItemsContainer> InitializeContainer(Item& owner) override;
  std::unique_ptr<AbstractItemComponent> Clone() const override;

 private:
  std::vector<SplittedContainerData> _data;
};

struct ParentResizeComponentData {
  ENGINE_RECORD(ParentResizeComponentData)
  ItemSize Resize;
};

// Enlarges the item to which this item is attached, if that one is resizable.
class ParentResizeComponent final : public DataComponent<ParentResizeComponent, ParentResizeComponentData> {
 public:
  ENGINE_TYPE(ParentResizeComponent)
  using DataComponent::DataComponent;

  ItemSize Resize() const { return _data->Resize; }
};

struct NestedItemsComponentData {
  ENGINE_RECORD(NestedItemsComponentData)
  std::vector<core::UniqueId> ItemTemplateIdList;
};

// Templates of items that are shown as parts of this item when it lies in the world.
class NestedItemsComponent final : public DataComponent<NestedItemsComponent, NestedItemsComponentData> {
 public:
  ENGINE_TYPE(NestedItemsComponent)
  using DataComponent::DataComponent;

  const std::vector<core::UniqueId>& ItemTemplateIdList() const { return _data->ItemTemplateIdList; }
};

// Makes screens show the items in this container as pages, each with a container of its own.
class PagedContainerViewComponent final : public MarkerComponent<PagedContainerViewComponent> {
 public:
  ENGINE_TYPE(PagedContainerViewComponent)
};

}  // namespace items
