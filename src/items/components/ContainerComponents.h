#pragma once

#include <vector>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/containers/SplittedItemsContainer.h"
#include "items/model/AbstractItemComponent.h"

// What makes an item a container, and what shapes it.
namespace items {

struct SimpleContainerComponentData {
  ENGINE_RECORD(SimpleContainerComponentData)
  ItemSize Size{1, 1};
  ItemsFilterPtr ItemsFilter;
  bool AllowExpand = false;  // beyond that size, such as a stash that the player enlarges
};

// A grid. What it has grown by belongs to the item's state.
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
  // Only ever grows the grid.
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

  // Their types are their places: 0, 1, 2...
  std::vector<ItemSlot> GetItemSlots() const;
};

// A row of slots.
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

// Several grids.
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

// How much larger the item makes a resizable one that it is attached to.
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

// Templates of items that are shown as part of this one when it lies in the world.
class NestedItemsComponent final : public DataComponent<NestedItemsComponent, NestedItemsComponentData> {
 public:
  ENGINE_TYPE(NestedItemsComponent)
  using DataComponent::DataComponent;

  const std::vector<core::UniqueId>& ItemTemplateIdList() const { return _data->ItemTemplateIdList; }
};

// Screens show the items in this container as pages, which hold the items that count.
class PagedContainerViewComponent final : public MarkerComponent<PagedContainerViewComponent> {
 public:
  ENGINE_TYPE(PagedContainerViewComponent)
};

}  // namespace items
