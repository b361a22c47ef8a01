#pragma once

#include <cstdint>

#include "core/values/LocalizedReference.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/IItemsFilter.h"

// Components that restrict where an item can be taken, put or used.
namespace items {

// Marks keys, which locks require.
class KeyComponent final : public MarkerComponent<KeyComponent> {
 public:
  ENGINE_TYPE(KeyComponent)
};

// Requirements for taking the item out of certain containers and for putting it into others. A missing filter requires
// nothing.
struct InteractionRequirementsComponentData {
  ENGINE_RECORD(InteractionRequirementsComponentData)
  ItemsFilterPtr SourceFilter;  // the containers from which taking has requirements
  ItemsFilterPtr SourceParentRequirements;
  ItemsFilterPtr SourceRequirements;  // for the container or the player's item that hosts attributes
  ItemsFilterPtr DestinationFilter;   // the same for the container where the item is put
  ItemsFilterPtr DestinationRequiredCondition;
  ItemsFilterPtr DestinationRequirements;
  core::LocalizedReference SourceErrorMessage;
  core::LocalizedReference SourceParentErrorMessage;
  core::LocalizedReference DestinationErrorMessage;
  core::LocalizedReference DestinationParentErrorMessage;
};

class InteractionRequirementsComponent final
    : public DataComponent<InteractionRequirementsComponent, InteractionRequirementsComponentData> {
 public:
  ENGINE_TYPE(InteractionRequirementsComponent)
  using DataComponent::DataComponent;
};

struct UnlockRequirementsComponentData {
  ENGINE_RECORD(UnlockRequirementsComponentData)
  ItemsFilterPtr Requirements;
};

// For items that stand for an exit zone: the requirements that a player has to meet to use the exit.
class UnlockRequirementsComponent final
    : public DataComponent<UnlockRequirementsComponent, UnlockRequirementsComponentData> {
 public:
  ENGINE_TYPE(UnlockRequirementsComponent)
  using DataComponent::DataComponent;

  const ItemsFilterPtr& Requirements() const { return _data->Requirements; }
};

struct SessionEntranceRestrictionComponentData {
  ENGINE_RECORD(SessionEntranceRestrictionComponentData)
  enum class RestrictionMode : int32_t { Always = 0, OnlyWhenInOtherContainer = 1 };

  RestrictionMode RestrictionPolicy = RestrictionMode::Always;
};
void Describe(engine::TypeBuilder<SessionEntranceRestrictionComponentData::RestrictionMode>& t);

// Keeps players who have the item out of battle sessions.
class SessionEntranceRestrictionComponent final
    : public DataComponent<SessionEntranceRestrictionComponent, SessionEntranceRestrictionComponentData> {
 public:
  ENGINE_TYPE(SessionEntranceRestrictionComponent)
  using DataComponent::DataComponent;
  using RestrictionMode = SessionEntranceRestrictionComponentData::RestrictionMode;

  RestrictionMode RestrictionPolicy() const { return _data->RestrictionPolicy; }
};

}  // namespace items
