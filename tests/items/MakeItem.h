#pragma once

#include <memory>
#include <utility>

#include "items/components/ContainerComponents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"

// Makes items for tests, without templates.
namespace items {

// Makes an item with the given components, besides the components of every default item.
template <class... Components>
ItemPtr MakeItem(BaseComponentData base, Components... components) {
  ItemPtr item = Item::CreateDefault(core::UniqueId::New(), std::make_unique<BaseComponent>(std::move(base)));
  (item->AddComponent(std::make_unique<Components>(std::move(components))), ...);
  return item;
}

inline ItemPtr MakeItem(int32_t width, int32_t height) {
  return MakeItem({.Size = {width, height}});
}

inline ItemPtr MakeBag(int32_t width, int32_t height) {
  return MakeItem({}, SimpleContainerComponent({.Size = {width, height}}));
}

// Accepts only items of exactly the given mass.
class MassFilter final : public IItemsFilter {
 public:
  explicit MassFilter(float mass) : _mass(mass) {}
  const engine::TypeInfo& GetType() const override { return IItemsFilter::StaticType(); }
  bool IsCompatible(const Item& item) const override { return item.GetComponent<BaseComponent>()->Mass() == _mass; }
  bool IsCompatible(std::span<Item* const>, FilterPolicy) const override { return false; }

 private:
  float _mass;
};

}  // namespace items
