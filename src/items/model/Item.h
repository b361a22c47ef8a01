#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/Cell.h"
#include "items/model/ItemStatusId.h"

namespace items {

class BaseComponent;

// Everything that a player owns or finds is an item: a weapon, a stack of cartridges, a body part, a shop, the account
// itself. An item has an id, the template from which it was made, at most one parent (the item whose container holds
// it), and a list of components with all its data.
//
// Items are owned through ItemPtr: by their manager, by their container, and by code that needs them later. Lookups
// return plain pointers for immediate use. An item without a manager is destroyed when it is taken out of its
// container, unless the caller keeps the pointer that the removal returns.
//
// A const item has const components, but the items around it may change. Main thread only.
class Item final : public std::enable_shared_from_this<Item> {
 public:
  ENGINE_RECORD(Item)
  // For deserialization: templates are items, too, whose components have no owner.
  Item();
  // Clones the components of the template, which has to outlive the item, as design data does.
  explicit Item(const core::UniqueId& id, const Item* itemTemplate = nullptr);
  Item(const Item&) = delete;
  Item& operator=(const Item&) = delete;
  ~Item();

  // Makes an item without template, for data that is never stored. It has a StatusesComponent and a BaseComponent: the
  // given one, or a new one.
  static std::shared_ptr<Item> CreateDefault();
  static std::shared_ptr<Item> CreateDefault(const core::UniqueId& uniqueId,
                                             std::unique_ptr<BaseComponent> baseComponent);

  const core::UniqueId& Id() const { return _id; }
  const core::UniqueId& GetId() const { return _id; }  // the function that repositories need
  const core::UniqueId& TemplateId() const;            // empty without a template

  // --- Place

  bool HasParent() const { return _parent != nullptr; }
  Item* Parent() const { return _parent; }
  // For containers only. False when the item still has another parent: set its parent to null before.
  bool SetParent(Item* newParent);
  // Changes whenever an item is put directly into this item or taken out. Search results from before may be outdated.
  uint32_t ContentVersion() const { return _contentVersion; }

  bool IsContainer() const { return _itemsContainer != nullptr; }
  IItemsContainer* Container() const { return _itemsContainer.get(); }
  // Whether players have to search the item to see its content: false for items without container, and for weapons and
  // their modules. The result is stored at the first call.
  bool IsInspectable() const;

  // --- Size and state, which are stored in the BaseComponent

  // The size of the template with the extension, without rotation.
  ItemSize Size() const;
  ItemSize GetSize(bool isRotated) const { return isRotated ? Size().Swapped() : Size(); }
  // The size that the item covers in a grid.
  ItemSize SizeWithRotation() const { return GetSize(IsRotated()); }
  ItemSize SizeWithoutExtension() const;
  ItemSize MaxSize() const;
  // Stores the difference to the template's size as the extension. `size` is the size with that rotation.
  void SetSize(ItemSize size, bool isRotated);
  bool IsResizable() const;

  bool IsRotated() const;
  void SetRotated(bool value);
  bool IsBroken() const;
  void SetBroken(bool value);
  bool IsLocked() const;  // a continuous operation is using the item

  // --- Components

  // False when the item already has a component of that class or a derived one; then destroys the new component.
  bool AddComponent(std::unique_ptr<AbstractItemComponent> component);
  // Removes a component. A container that the component provided stays.
  std::unique_ptr<AbstractItemComponent> RemoveComponent(const AbstractItemComponent& component);
  template <class T>
  bool TryRemoveComponent() {
    const AbstractItemComponent* component = GetComponent(T::StaticType());
    return component && RemoveComponent(*component);
  }

  // The first component that is a T, or derives from T; null when there is none.
  template <class T>
  T* GetComponent() {
    return static_cast<T*>(FindPart(T::StaticType()));
  }
  template <class T>
  const T* GetComponent() const {
    return static_cast<const T*>(FindPart(T::StaticType()));
  }
  AbstractItemComponent* GetComponent(const engine::TypeInfo& type) const;
  template <class T>
  bool HasComponent() const {
    return HasComponent(T::StaticType());
  }
  bool HasComponent(const engine::TypeInfo& type) const { return GetComponent(type) != nullptr; }
  std::span<const std::unique_ptr<AbstractItemComponent>> Components() const { return _components; }

  // --- Other functions

  // Equal for items that look the same: same template, and the same modules in any order. Unless `recursive`, modules
  // of attached modules are ignored.
  int32_t GetConfigurationHash(bool recursive) const;

  // The combined statuses of the items directly inside: Mint when all of them are mint, other statuses when any item
  // has them. Ignores items without statuses.
  ItemStatusId ContentStatuses() const;

  std::string ToLogText() const;  // "(Id=...;TemplateId=...)"

 private:
  friend class StatusesComponent;

  // The number of items directly inside that have each status.
  struct StatusCounts {
    int32_t all = 0, mint = 0, free = 0, fromMarket = 0;
  };

  void CopyComponentsFrom(const Item& sourceItem);
  void RememberTypes();
  void* FindPart(const engine::TypeInfo& type) const;
  BaseComponent& Base() const;
  // Adds the item's statuses to the counts of its parent, or subtracts them. Called around each change of either.
  void CountInParent(int32_t sign) const;

  core::UniqueId _id;
  const Item* _template = nullptr;
  Item* _parent = nullptr;
  StatusCounts _contentStatuses;
  BaseComponent* _baseComponent = nullptr;
  mutable std::optional<bool> _isInspectable;
  uint32_t _contentVersion = 0;
  // The types of the first components, so that lookups don't have to read the components. Null in templates.
  std::array<const engine::TypeInfo*, 4> _types{};
  std::vector<std::unique_ptr<AbstractItemComponent>> _components;
  std::unique_ptr<IItemsContainer> _itemsContainer;  // destroyed first, because this releases the items inside
};

using ItemPtr = std::shared_ptr<Item>;

}  // namespace items
