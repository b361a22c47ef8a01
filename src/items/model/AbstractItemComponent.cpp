/*
 * Binds a component to its item and refuses access to the owner before that.
 */
#include "items/model/AbstractItemComponent.h"

#include "engine/types/TypeBuilder.h"

namespace items {

AbstractItemComponent::~AbstractItemComponent() = default;

void AbstractItemComponent::Initialize(Item& owner) {
  // Set first, so that OnInitialize can already use Owner().
  _owner = &owner;
  OnInitialize();
}

Item& AbstractItemComponent::Owner() const {
  if (!_owner) throw engine::ArgumentNull("_owner");
  return *_owner;
}

void AbstractItemComponent::Describe(engine::TypeBuilder<AbstractItemComponent>&) {}

}  // namespace items
