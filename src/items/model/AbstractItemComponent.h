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

// A piece of an item's data and behaviour. An item has at most one component of a class.
//
// A component has two halves. What design data decides stands in a record that all items of a template share and nobody
// changes. The rest is the item's own: it starts fresh in every new item, and goes into the item's DTO where it differs
// from that.
class AbstractItemComponent {
 public:
  ENGINE_TYPE(AbstractItemComponent)
  AbstractItemComponent() = default;
  // The copy belongs to no item yet.
  AbstractItemComponent(const AbstractItemComponent&) {}
  AbstractItemComponent& operator=(const AbstractItemComponent&) = delete;
  virtual ~AbstractItemComponent();

  std::string_view TypeName() const { return GetType().Name(); }
  // The component for a new item of the same template.
  virtual std::unique_ptr<AbstractItemComponent> Clone() const = 0;

  // Called once, by the item that the component is added to.
  void Initialize(Item& owner);
  // Throws before that; components of templates have no owner.
  Item& Owner() const;

  // Whether everybody sees what is inside an item with it, without searching: so it is with weapons and their modules.
  virtual bool ShowsContent() const { return false; }

  // What is written is what ApplyDto wouldn't restore from nothing: an untouched item writes nothing. The keys begin
  // with the component's name.
  virtual void CreateDto(ItemDtoAdditionalDataContainer& /*data*/) const {}
  // Takes over the whole state; what is missing in the data returns to its default.
  virtual void ApplyDto(const ItemDtoAdditionalDataContainer& /*data*/) {}

  // --- What the component holds besides items, such as the cartridges in a magazine.

  virtual float ContentMass() const { return 0; }
  virtual void ChangeContentStatuses(ItemStatusId /*statuses*/, StatusMode /*mode*/) {}
  // Makes an item the copy of another one where that matters to players: how many, how worn, what it is loaded with.
  // `source` is of the same class.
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
  // Called once, when the component is added to the item, which keeps the container.
  virtual std::unique_ptr<IItemsContainer> InitializeContainer(Item& owner) = 0;
};

// The base of components with a template record, which stands in "_data":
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
// A clone gets the record and nothing else; a component that passes on more overrides Clone.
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
