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
// itself. It is an id, the template that it was made from, at most one parent (the item whose container holds it), and
// a list of components with all its data.
//
// Items are held by ItemPtr: by the manager in which they are registered, the container that holds them, and whoever
// wants them back later. Lookups give plain pointers, for use on the spot. An item that is in no manager ends when it
// is taken out of its container, unless somebody keeps what the removal gives back.
//
// Constness covers the item's own components, not the items around it. Main thread only.
class Item final : public std::enable_shared_from_this<Item> {
 public:
  ENGINE_RECORD(Item)
  // For readers: templates are items, too, whose components have no owner.
  Item();
  // Gets a clone of each of the template's components. The template has to outlive the item, as design data does.
  explicit Item(const core::UniqueId& id, const Item* itemTemplate = nullptr);
  Item(const Item&) = delete;
  Item& operator=(const Item&) = delete;
  ~Item();

  // An item without template, for data that lives only while the program runs. It has a BaseComponent, its own or a new
  // one, and a StatusesComponent.
  static std::shared_ptr<Item> CreateDefault();
  static std::shared_ptr<Item> CreateDefault(const core::UniqueId& uniqueId,
                                             std::unique_ptr<BaseComponent> baseComponent);

  const core::UniqueId& Id() const { return _id; }
  const core::UniqueId& GetId() const { return _id; }  // as repositories ask for it
  const core::UniqueId& TemplateId() const;            // empty without a template

  // --- Where it is

  bool HasParent() const { return _parent != nullptr; }
  Item* Parent() const { return _parent; }
  // For containers only. An item has to leave its parent (null) before it gets another one: else false.
  bool SetParent(Item* newParent);
  // Grows with every item that comes directly into this one or leaves it: what was found in here then may be gone.
  uint32_t ContentVersion() const { return _contentVersion; }

  bool IsContainer() const { return _itemsContainer != nullptr; }
  IItemsContainer* Container() const { return _itemsContainer.get(); }
  // Whether there is something to search: false for what has no container, for weapons and their modules. The first
  // answer stays.
  bool IsInspectable() const;

  // --- Size and state, which the BaseComponent holds

  // Template and extension together, as it lies when not rotated.
  ItemSize Size() const;
  ItemSize GetSize(bool isRotated) const { return isRotated ? Size().Swapped() : Size(); }
  // What it covers in a grid.
  ItemSize SizeWithRotation() const { return GetSize(IsRotated()); }
  ItemSize SizeWithoutExtension() const;
  ItemSize MaxSize() const;
  // Stores as extension what this size, seen in that rotation, has more than the template's.
  void SetSize(ItemSize size, bool isRotated);
  bool IsResizable() const;

  bool IsRotated() const;
  void SetRotated(bool value);
  bool IsBroken() const;
  void SetBroken(bool value);
  bool IsLocked() const;  // a continuous operation is working on it

  // --- Components

  // False, and the component gone, when the item has one of its class or derived from it.
  bool AddComponent(std::unique_ptr<AbstractItemComponent> component);
  // Takes a component out; a container that it provided stays.
  std::unique_ptr<AbstractItemComponent> RemoveComponent(const AbstractItemComponent& component);
  template <class T>
  bool TryRemoveComponent() {
    const AbstractItemComponent* component = GetComponent(T::StaticType());
    return component && RemoveComponent(*component);
  }

  // The first that is a T, derived from it or implements it, null without one.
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

  // --- The rest

  // Equal for items that look alike: same template, and the same modules attached in any order. Unless `recursive`, a
  // module in a slot is taken without its own modules.
  int32_t GetConfigurationHash(bool recursive) const;

  // What the statuses of the items directly inside come to: Mint when all of them are mint, the others when any has it.
  // Items without statuses don't count.
  ItemStatusId ContentStatuses() const;

  std::string ToLogText() const;  // "(Id=...;TemplateId=...)"

 private:
  friend class StatusesComponent;

  // How many of the items inside have a status.
  struct StatusCounts {
    int32_t all = 0, mint = 0, free = 0, fromMarket = 0;
  };

  void CopyComponentsFrom(const Item& sourceItem);
  void RememberTypes();
  void* FindPart(const engine::TypeInfo& type) const;
  BaseComponent& Base() const;
  // Adds or takes away what the item's own statuses mean to its parent; called around every change of either.
  void CountInParent(int32_t sign) const;

  core::UniqueId _id;
  const Item* _template = nullptr;
  Item* _parent = nullptr;
  StatusCounts _contentStatuses;
  BaseComponent* _baseComponent = nullptr;
  mutable std::optional<bool> _isInspectable;
  uint32_t _contentVersion = 0;
  // Of the first components, so that look-ups touch only the one that they find. Null in templates.
  std::array<const engine::TypeInfo*, 4> _types{};
  std::vector<std::unique_ptr<AbstractItemComponent>> _components;
  std::unique_ptr<IItemsContainer> _itemsContainer;  // goes first: it releases the items inside
};

using ItemPtr = std::shared_ptr<Item>;

}  // namespace items
