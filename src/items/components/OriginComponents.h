#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/model/AbstractItemComponent.h"

// Components that tell where an item comes from.
namespace items {

enum class TrackingType : int32_t { None = 0, InAppPurchase = 1 };
void Describe(engine::TypeBuilder<TrackingType>& t);

// The purchase that an item comes from.
class TrackingComponent final : public AbstractItemComponent {
 public:
  ENGINE_TYPE(TrackingComponent)
  TrackingComponent() = default;
  TrackingComponent(items::TrackingType trackingType, const core::UniqueId& trackingId)
      : _trackingType(trackingType), _trackingId(trackingId) {}

  items::TrackingType TrackingType() const { return _trackingType; }
  const core::UniqueId& TrackingId() const { return _trackingId; }
  void SetTrackingId(const core::UniqueId& id) { _trackingId = id; }
  // The template of the item that contained this one, such as a box.
  const core::UniqueId& OriginItemTemplateId() const { return _originItemTemplateId; }
  void SetOriginItemTemplateId(const core::UniqueId& id) { _originItemTemplateId = id; }
  void InitializeFrom(const TrackingComponent& source);

  std::unique_ptr<AbstractItemComponent> Clone() const override;
  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 private:
  items::TrackingType _trackingType = items::TrackingType::None;
  core::UniqueId _trackingId;
  core::UniqueId _originItemTemplateId;
};

// Remembers the place where the item was found.
class FromSpawnPointComponent final : public MarkerComponent<FromSpawnPointComponent> {
 public:
  ENGINE_TYPE(FromSpawnPointComponent)

  const core::UniqueId& SpawnPointId() const { return _spawnPointId; }
  void SetFromSpawnPointId(const core::UniqueId& spawnPointId) { _spawnPointId = spawnPointId; }

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 private:
  core::UniqueId _spawnPointId;
};

}  // namespace items
