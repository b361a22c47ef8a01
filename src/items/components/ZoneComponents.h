#pragma once

#include <cstdint>

#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"
#include "items/model/AbstractItemComponent.h"

// Components of items in the world that detect the characters around them.
namespace items {

struct TriggerZoneComponentData {
  ENGINE_RECORD(TriggerZoneComponentData)
  core::Vector3Data Size;
  core::Vector3Data Offset;  // the position of the zone's centre, relative to the item
};
class TriggerZoneComponent final : public DataComponent<TriggerZoneComponent, TriggerZoneComponentData> {
 public:
  ENGINE_TYPE(TriggerZoneComponent)
  using DataComponent::DataComponent;

  const core::Vector3Data& Size() const { return _data->Size; }
  const core::Vector3Data& Offset() const { return _data->Offset; }
};

struct LocationComponentData {
  ENGINE_RECORD(LocationComponentData)
  int32_t LocationId = 0;
};
// Makes the zone a location that quests can refer to.
class LocationComponent final : public DataComponent<LocationComponent, LocationComponentData> {
 public:
  ENGINE_TYPE(LocationComponent)
  using DataComponent::DataComponent;

  int32_t LocationId() const { return _data->LocationId; }
};

struct ExitZoneComponentData {
  ENGINE_RECORD(ExitZoneComponentData)
  float TimeToExit = 0;  // seconds
  // Templates of the items that mark the exit while it is open, and while it is closed.
  core::UniqueId ActiveHighlightItemTemplateId;
  core::UniqueId DisabledHighlightItemTemplateId;
};

// An exit from a raid.
class ExitZoneComponent final : public DataComponent<ExitZoneComponent, ExitZoneComponentData> {
 public:
  ENGINE_TYPE(ExitZoneComponent)
  using DataComponent::DataComponent;

  float TimeToExit() const { return _data->TimeToExit; }
  const core::UniqueId& ActiveHighlightItemTemplateId() const { return _data->ActiveHighlightItemTemplateId; }
  const core::UniqueId& DisabledHighlightItemTemplateId() const { return _data->DisabledHighlightItemTemplateId; }
};

}  // namespace items
