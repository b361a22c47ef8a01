#pragma once

#include <memory>
#include <string_view>

#include "engine/base/Error.h"
#include "engine/types/TypeInfo.h"
#include "items/model/ItemStatusId.h"

namespace items {

class IItemsContainer;
class Item;
class ItemDtoAdditionalDataContainer;

// A part of an item's data and behaviour. An item has at most one component of a class.
//
// A component has two parts. The values from design data are in a record that all items of a template share and that
// never changes. The other values belong to the item: they start with defaults in every new item, and the item's DTO
// has those that differ from the defaults.
class AbstractItemComponent {
 public:
  ENGINE_TYPE(AbstractItemComponent)
  AbstractItemComponent() = default;
  // The copy has no owner yet.
  AbstractItemComponent(const AbstractItemComponent&) {}
  AbstractItemComponent& operator=(const AbstractItemComponent&) = delete;
  virtual ~AbstractItemComponent();

  std::string_view TypeName() const { return GetType().Name(); }
  // Makes the component for a new item of the same template.
  virtual std::unique_ptr<AbstractItemComponent> Clone() const = 0;

  // The item calls this function once, when the component is added.
  void Initialize(Item& owner);
  // Throws before Initialize; components of templates have no owner.
  Item& Owner() const;

  // Whether everybody sees the item's content without searching, as with weapons and their modules.
  virtual bool ShowsContent() const { return false; }

  // Writes only values that differ from the defaults, so that an untouched item writes nothing. The keys begin with the
  // component's name.
  virtual void CreateDto(ItemDtoAdditionalDataContainer& /*data*/) const {}
  // Replaces the whole state; values that are missing in the data get their defaults.
  virtual void ApplyDto(const ItemDtoAdditionalDataContainer& /*data*/) {}

  // --- Content of the component besides items, such as the cartridges in a magazine.

  virtual float ContentMass() const { return 0; }
  virtual void ChangeContentStatuses(ItemStatusId /*statuses*/, StatusMode /*mode*/) {}
  // Copies the state that matters to players, such as quantity, wear and loaded cartridges. `source` has to be of the
  // same class.
  virtual void CopyContentFrom(const AbstractItemComponent& /*source*/) {}

 protected:
  virtual void OnInitialize() {}
  Item* OwnerOrNull() const { return _owner; }

 private:
  Item* _owner = nullptr;
};

// A component that makes its item a container.
class IContainerProvider {
 public:
  ENGINE_INTERFACE(IContainerProvider)
  // The item calls this function once, when the component is added, and owns the container.
  virtual std::unique_ptr<IItemsContainer> InitializeContainer(Item& owner) = 0;
};

// The base of components with a record from the template, which design data has in "_data":
//
//   class RarityComponent final : public DataComponent<RarityComponent, RarityComponentData> {
//    public:
//     ENGINE_TYPE(RarityComponent)
//     int32_t RarityId() const { return _data->RarityId; }
//   };
//
//   void RarityComponent::Describe(engine::TypeBuilder<RarityComponent>& t) {
//     t.TypeId("RarityComponent").Base<AbstractItemComponent>();
//     t.Field("_data", &RarityComponent::_data);
//   }
//
// Clone copies only the record; components that copy more have to override it.
template <class Self, class Data>
class DataComponent : public AbstractItemComponent {
 public:
  DataComponent() : _data(Default()) {}
  explicit DataComponent(Data data) : _data(std::make_shared<const Data>(std::move(data))) {}

  const Data& GetData() const { return *_data; }

  std::unique_ptr<AbstractItemComponent> Clone() const override {
    auto clone = std::make_unique<Self>();
    clone->_data = _data;
    return clone;
  }

 protected:
  std::shared_ptr<const Data> _data;  // never null

 private:
  static const std::shared_ptr<const Data>& Default() {
    static const auto data = std::make_shared<const Data>();
    return data;
  }
};

// The base of components that only mark their item.
template <class Self>
class MarkerComponent : public AbstractItemComponent {
 public:
  std::unique_ptr<AbstractItemComponent> Clone() const override { return std::make_unique<Self>(); }
};

}  // namespace items
