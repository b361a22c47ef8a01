#pragma once

#include <cstdint>

#include "core/values/LocalizedReference.h"
#include "items/filters/IItemsFilter.h"
#include "items/model/AbstractItemComponent.h"

// Who may take what where.
namespace items {

// Marks what locks ask for.
class KeyComponent final : public MarkerComponent<KeyComponent> {
 public:
  ENGINE_TYPE(KeyComponent)
};

// What has to be fulfilled for taking the item out of certain places and for putting it into others. What is missing
// asks for nothing.
struct InteractionRequirementsComponentData {
  ENGINE_RECORD(InteractionRequirementsComponentData)
  ItemsFilterPtr SourceFilter;  // the places that it can't simply be taken from
  ItemsFilterPtr SourceParentRequirements;
  ItemsFilterPtr SourceRequirements;  // any of the place and the player's item that hosts attributes
  ItemsFilterPtr DestinationFilter;   // the same for where it goes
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

// What a player has to have for the exit zone that the item stands for.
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

// Keeps the item out of battle sessions.
class SessionEntranceRestrictionComponent final
    : public DataComponent<SessionEntranceRestrictionComponent, SessionEntranceRestrictionComponentData> {
 public:
  ENGINE_TYPE(SessionEntranceRestrictionComponent)
  using DataComponent::DataComponent;
  using RestrictionMode = SessionEntranceRestrictionComponentData::RestrictionMode;

  RestrictionMode RestrictionPolicy() const { return _data->RestrictionPolicy; }
};

}  // namespace items
