#pragma once

#include <cstdint>

#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"
#include "items/model/AbstractItemComponent.h"

// Items that know who stands around them once they are in the world.
namespace items {

struct TriggerZoneComponentData {
  ENGINE_RECORD(TriggerZoneComponentData)
  core::Vector3Data Size;
  core::Vector3Data Offset;  // of the middle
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
// The zone is a place that quests know.
class LocationComponent final : public DataComponent<LocationComponent, LocationComponentData> {
 public:
  ENGINE_TYPE(LocationComponent)
  using DataComponent::DataComponent;

  int32_t LocationId() const { return _data->LocationId; }
};

struct ExitZoneComponentData {
  ENGINE_RECORD(ExitZoneComponentData)
  float TimeToExit = 0;  // seconds
  // What marks the place, while it is open and while it isn't.
  core::UniqueId ActiveHighlightItemTemplateId;
  core::UniqueId DisabledHighlightItemTemplateId;
};

// A way out of a raid.
class ExitZoneComponent final : public DataComponent<ExitZoneComponent, ExitZoneComponentData> {
 public:
  ENGINE_TYPE(ExitZoneComponent)
  using DataComponent::DataComponent;

  float TimeToExit() const { return _data->TimeToExit; }
  const core::UniqueId& ActiveHighlightItemTemplateId() const { return _data->ActiveHighlightItemTemplateId; }
  const core::UniqueId& DisabledHighlightItemTemplateId() const { return _data->DisabledHighlightItemTemplateId; }
};

}  // namespace items
