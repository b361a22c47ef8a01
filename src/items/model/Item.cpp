/*
 * Keeps an item's components, container and parent link in step with the data derived from them.
 * AddComponent initializes a component, takes over a container it provides, and remembers its type
 * for quick lookups. Size, rotation and similar state go through Base to the BaseComponent. Each
 * item with statuses is also counted in its parent, so changes of parent or components stand
 * between CountInParent(-1) and CountInParent(1). Lookups also work for templates, whose
 * remembered types are empty.
 */
#include "items/model/Item.h"

#include <algorithm>
#include <utility>

#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/model/StatusesComponent.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("Item");

Item::Item() = default;

Item::Item(const core::UniqueId& id, const Item* itemTemplate) : _id(id), _template(itemTemplate) {
  if (_template) CopyComponentsFrom(*_template);
}

Item::~Item() = default;

ItemPtr Item::CreateDefault() {
  return CreateDefault(core::UniqueId::New(), nullptr);
}

ItemPtr Item::CreateDefault(const core::UniqueId& uniqueId, std::unique_ptr<BaseComponent> baseComponent) {
  auto item = std::make_shared<Item>(uniqueId);
  item->AddComponent(baseComponent ? std::move(baseComponent) : std::make_unique<BaseComponent>());
  item->AddComponent(std::make_unique<StatusesComponent>());
  return item;
}

// A null or duplicate component is logged and skipped, so the item still gets the remaining ones.
void Item::CopyComponentsFrom(const Item& sourceItem) {
  _components.reserve(sourceItem._components.size());
  for (const auto& component : sourceItem._components) {
    if (!component) {
      kLog.Error("Item {ItemId} contains null component", sourceItem._id);
    } else if (!AddComponent(component->Clone())) {
      kLog.Error("Item {ItemId} already have component {ComponentType}", _id, component->TypeName());
    }
  }
}

const core::UniqueId& Item::TemplateId() const {
  return _template ? _template->_id : core::UniqueId::Empty;
}

// Moving an item takes two calls, the first with null. A new parent is refused while the old one
// is set, so at most one of the two content versions changes per call.
bool Item::SetParent(Item* newParent) {
  if (newParent && _parent) {
    kLog.Warn("Item already has a parent. You should remove it from previous parent first.");
    return false;
  }
  // Must run while _parent is still the old parent. Taking a mint item out of a parent with three
  // mint items lowers both `all` and `mint` from 3 to 2; the second call then finds no parent and
  // does nothing.
  CountInParent(-1);
  if (_parent) ++_parent->_contentVersion;
  _parent = newParent;
  if (_parent) ++_parent->_contentVersion;
  CountInParent(1);
  return true;
}

bool Item::IsInspectable() const {
  if (!_isInspectable)
    _isInspectable = IsContainer() &&
                     std::ranges::none_of(_components, [](const auto& component) { return component->ShowsContent(); });
  return *_isInspectable;
}

BaseComponent& Item::Base() const {
  if (_baseComponent) return *_baseComponent;
  // Templates get their components from design data, not from AddComponent, which would have set the field.
  auto* base = static_cast<BaseComponent*>(FindPart(BaseComponent::StaticType()));
  if (!base) throw engine::InvalidOperation("The item has no BaseComponent: " + ToLogText());
  return *base;
}

ItemSize Item::Size() const {
  const BaseComponent& base = Base();
  return base.IsResizable() ? base.Size() + base.SizeExtension() : base.Size();
}

ItemSize Item::SizeWithoutExtension() const {
  return Base().Size();
}

ItemSize Item::MaxSize() const {
  return Base().MaxSize();
}

// Turns the size back to the unrotated form before it subtracts. For a base size of 2 by 1, a
// rotated size of 1 by 3 becomes 3 by 1, and the extension 1 by 0. Size adds the extension only
// for resizable items.
void Item::SetSize(ItemSize size, bool isRotated) {
  BaseComponent& base = Base();
  base.SetSizeExtension((isRotated ? size.Swapped() : size) - base.Size());
}

bool Item::IsResizable() const {
  return Base().IsResizable();
}

bool Item::IsRotated() const {
  return Base().IsRotated();
}

void Item::SetRotated(bool value) {
  Base().SetRotated(value);
}

bool Item::IsBroken() const {
  return Base().IsBroken();
}

void Item::SetBroken(bool value) {
  Base().SetBroken(value);
}

bool Item::IsLocked() const {
  return Base().IsParticipatingInContinuousOperation();
}

bool Item::AddComponent(std::unique_ptr<AbstractItemComponent> component) {
  if (!component) throw engine::ArgumentNull("component");
  if (HasComponent(component->GetType())) return false;
  // Subtracts what the item counted so far. If the new component is the StatusesComponent, nothing
  // was counted yet, and the call at the end adds the item for the first time.
  CountInParent(-1);
  // The reference is to the component itself, not to the vector's element, so it stays valid when
  // the vector grows.
  AbstractItemComponent& added = *_components.emplace_back(std::move(component));
  // Comes before Initialize, so that lookups made from there already find the new component.
  RememberTypes();
  added.Initialize(*this);
  if (auto* provider = engine::As<IContainerProvider>(&added)) _itemsContainer = provider->InitializeContainer(*this);
  if (auto* base = engine::As<BaseComponent>(&added)) _baseComponent = base;
  CountInParent(1);
  return true;
}

std::unique_ptr<AbstractItemComponent> Item::RemoveComponent(const AbstractItemComponent& component) {
  const auto found = std::ranges::find(_components, &component, [](const auto& c) { return c.get(); });
  if (found == _components.end()) return nullptr;
  CountInParent(-1);
  std::unique_ptr<AbstractItemComponent> removed = std::move(*found);
  _components.erase(found);
  // The erased element moves later components forward. After removing index 1 of five components,
  // the one at index 4 is at 3 and so needs an entry in _types.
  RememberTypes();
  // Without this, Base would return a pointer to a component that now belongs to the caller.
  if (removed.get() == _baseComponent) _baseComponent = nullptr;
  CountInParent(1);
  return removed;
}

void Item::RememberTypes() {
  for (size_t i = 0; i < _types.size(); ++i) _types[i] = i < _components.size() ? &_components[i]->GetType() : nullptr;
}

// Cast needs the address of the complete object, which dynamic_cast to void* gives. The result
// points to the part of the requested type, so GetComponent can use static_cast even when that
// type is an interface and not the first base.
void* Item::FindPart(const engine::TypeInfo& type) const {
  AbstractItemComponent* component = GetComponent(type);
  return component ? component->GetType().Cast(dynamic_cast<void*>(component), type) : nullptr;
}

AbstractItemComponent* Item::GetComponent(const engine::TypeInfo& type) const {
  for (size_t i = 0; i < _components.size(); ++i) {
    const engine::TypeInfo* own = i < _types.size() ? _types[i] : nullptr;
    // Reads the type from the component itself where none is remembered: from index 4 on, and in
    // templates.
    if (!own && _components[i]) own = &_components[i]->GetType();
    if (own && own->IsA(type)) return _components[i].get();
  }
  return nullptr;
}

// Multiplies the hashes of the modules into the result, so their order doesn't matter. The
// arithmetic is unsigned because it is meant to wrap around. Equal hashes don't prove equal items.
int32_t Item::GetConfigurationHash(bool recursive) const {
  constexpr uint32_t kMixer = 7302013;
  auto hash = static_cast<uint32_t>(std::hash<core::UniqueId>()(TemplateId()));
  hash = (hash ^ kMixer) * 1430287;
  auto hasSlots = [](const Item* item) { return item && GetSlots(*item); };
  // An item that sits in an item with slots is hashed by its template alone, unless `recursive`.
  // Children are hashed with true, so the hash of a whole weapon still includes modules on its
  // modules.
  const bool isModuleAlone = !recursive && hasSlots(_parent);
  if (!isModuleAlone && hasSlots(this))
    for (const Item& child : _itemsContainer->GetItems(false))
      hash *= static_cast<uint32_t>(child.GetConfigurationHash(true)) ^ kMixer;
  return static_cast<int32_t>(hash);
}

// Reads the statuses at the time of the call. A change between the two calls is therefore counted
// correctly, while a change outside of them would leave the parent's counts wrong for good.
void Item::CountInParent(int32_t sign) const {
  if (!_parent) return;
  const auto* component = GetComponent<StatusesComponent>();
  if (!component) return;
  const ItemStatusId statuses = component->CompositeStatuses();
  StatusCounts& counts = _parent->_contentStatuses;
  counts.all += sign;
  if (HasAny(statuses, ItemStatusId::Mint)) counts.mint += sign;
  if (HasAny(statuses, ItemStatusId::Free)) counts.free += sign;
  if (HasAny(statuses, ItemStatusId::FromMarket)) counts.fromMarket += sign;
}

ItemStatusId Item::ContentStatuses() const {
  ItemStatusId statuses = ItemStatusId::None;
  // With three items, two of them mint and one free, 2 differs from 3 and the result is Free
  // alone. With no counted items, 0 equals 0 and the result is Mint.
  if (_contentStatuses.mint == _contentStatuses.all) statuses = statuses | ItemStatusId::Mint;
  if (_contentStatuses.free > 0) statuses = statuses | ItemStatusId::Free;
  if (_contentStatuses.fromMarket > 0) statuses = statuses | ItemStatusId::FromMarket;
  return statuses;
}

std::string Item::ToLogText() const {
  return engine::Format("(Id={0};TemplateId={1})", _id.ToString(), TemplateId().ToString());
}

// The parent, template, counts and remembered types aren't described, so an item filled from its
// description has their initial values.
void Item::Describe(engine::TypeBuilder<Item>& t) {
  t.TypeId("Item");
  t.Field("_id", &Item::_id);
  t.Field("_components", &Item::_components);
}

}  // namespace items
