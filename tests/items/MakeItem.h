#pragma once

#include <cctype>
#include <memory>
#include <string>
#include <utility>

#include "engine/types/TypeRegistry.h"
#include "items/components/BaseComponent.h"
#include "items/components/ContainerComponents.h"
#include "items/containers/IItemsContainer.h"

// Items for tests, without templates.
namespace items {

// Has the given components besides those of every default item.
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

// Accepts items that are that heavy.
class MassFilter final : public IItemsFilter {
 public:
  explicit MassFilter(float mass) : _mass(mass) {}
  const engine::TypeInfo& GetType() const override { return IItemsFilter::StaticType(); }
  bool IsCompatible(const Item& item) const override { return item.GetComponent<BaseComponent>()->Mass() == _mass; }
  bool IsCompatible(std::span<Item* const>, FilterPolicy) const override { return false; }

 private:
  float _mass;
};

// Design data with the numbers of types: "@ItemSlot" becomes 59620.
inline std::string WithTypeIds(std::string text) {
  for (size_t at = text.find('@'); at != std::string::npos; at = text.find('@', at)) {
    size_t end = at + 1;
    while (end < text.size() && std::isalnum(static_cast<unsigned char>(text[end]))) ++end;
    const uint16_t id = engine::TypeRegistry::ComputeId(std::string_view(text).substr(at + 1, end - at - 1));
    text.replace(at, end - at, std::to_string(id));
  }
  return text;
}

}  // namespace items
