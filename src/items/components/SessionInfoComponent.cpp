/*
 * Builds an item that carries only a session's player configuration on top of the default item,
 * and registers and clones the component that holds it.
 */
#include "items/components/SessionInfoComponent.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// The copy constructor carries PlayersCount over to the clone.
std::unique_ptr<AbstractItemComponent> SessionInfoComponent::Clone() const {
  return std::make_unique<SessionInfoComponent>(*this);
}

void SessionInfoComponent::Describe(engine::TypeBuilder<SessionInfoComponent>& t) {
  t.TypeId("SessionInfoComponent").Base<AbstractItemComponent>();
}

ItemPtr ItemUtils::CreateSessionInfoItem(int32_t playersCountConfiguration) {
  ItemPtr item = Item::CreateDefault();
  auto component = std::make_unique<SessionInfoComponent>();
  // Must come before the move below, which leaves the pointer null.
  component->PlayersCount = playersCountConfiguration;
  item->AddComponent(std::move(component));
  return item;
}

}  // namespace items
