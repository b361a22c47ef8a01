#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/values/DataRecords.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/Cell.h"

namespace items {

// An operation on the item that takes time and locks the item until it ends. Durations are in seconds.
struct ContinuousOperationDto {
  ENGINE_RECORD(ContinuousOperationDto)
  int32_t OperationId = 0;
  bool CanBeStopped = false;
  float OperationDuration = 0;
  float ActionDuration = 0;
  int32_t ActionsCount = 0;
  engine::UtcTime StartDateTime;
  core::UniqueId MainItemId;

  engine::UtcTime GetEndDateTime() const;

  friend bool operator==(const ContinuousOperationDto&, const ContinuousOperationDto&) = default;
};

struct BaseComponentData {
  ENGINE_RECORD(BaseComponentData)

  // The position of the item's visual when its icon is rendered.
  struct ItemImageSettings {
    ENGINE_RECORD(ItemImageSettings)
    core::Vector3Data ItemPosition;
    core::Vector3Data ItemRotation;
  };

  float Mass = 0;  // the mass of one unit
  ItemSize Size{1, 1};
  bool IsResizable = false;  // attached items can make it larger
  ItemSize MaxSize;          // the limit for IsResizable
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedShortName;
  core::LocalizedReference LocalizedDescription;
  std::string IconName;
  std::string VisualName;
  std::string IconVisualName;
  std::string DroppedVisualName;
  ItemImageSettings ItemImageSetting;
};

// The component that every item has.
class BaseComponent final : public DataComponent<BaseComponent, BaseComponentData> {
 public:
  ENGINE_TYPE(BaseComponent)
  using DataComponent::DataComponent;

  float Mass() const { return _data->Mass; }
  ItemSize Size() const { return _data->Size; }
  bool IsResizable() const { return _data->IsResizable; }
  ItemSize MaxSize() const { return _data->MaxSize; }
  const core::LocalizedReference& LocalizedName() const { return _data->LocalizedName; }
  const core::LocalizedReference& LocalizedShortName() const { return _data->LocalizedShortName; }
  const core::LocalizedReference& LocalizedDescription() const { return _data->LocalizedDescription; }
  const std::string& IconName() const { return _data->IconName; }
  const std::string& VisualName() const { return _data->VisualName; }
  // Without an own name, both return the name of the visual.
  const std::string& IconVisualName() const;
  const std::string& DroppedVisualName() const;
  const BaseComponentData::ItemImageSettings& ItemImageSetting() const { return _data->ItemImageSetting; }

  // By how many cells the item is larger than its template.
  ItemSize SizeExtension() const { return _sizeExtension; }
  void SetSizeExtension(ItemSize size) { _sizeExtension = size; }
  bool IsRotated() const { return _isRotated; }
  void SetRotated(bool value) { _isRotated = value; }
  bool IsBroken() const { return _isBroken; }
  void SetBroken(bool value) { _isBroken = value; }

  bool IsParticipatingInContinuousOperation() const { return _participateInOperation.has_value(); }
  const std::optional<ContinuousOperationDto>& ParticipateInOperation() const { return _participateInOperation; }
  void SetParticipateInContinuousOperation(std::optional<ContinuousOperationDto> operation);

  std::unique_ptr<AbstractItemComponent> Clone() const override;
  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;
  // The values that ApplyDto would set.
  static bool IsRotatedInDto(const ItemDtoAdditionalDataContainer& data);
  static ItemSize SizeExtensionInDto(const ItemDtoAdditionalDataContainer& data);

 private:
  ItemSize _sizeExtension;
  std::optional<ContinuousOperationDto> _participateInOperation;
  bool _isRotated = false;
  bool _isBroken = false;
};

}  // namespace items
