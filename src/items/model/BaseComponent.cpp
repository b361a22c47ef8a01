/*
 * Joins the values of an item's template, read through _data, with the state of the single item:
 * its size extension, its rotated and broken flags and the operation it takes part in. CreateDto
 * writes that state into the additional data of an item DTO and ApplyDto reads it back with the
 * same owner id and keys, so the two have to change together. The Describe functions register the
 * fields with the type system. For BaseComponent that is only _data; the state goes through the
 * two DTO functions instead.
 */
#include "items/model/BaseComponent.h"

#include <utility>

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

// Each value of this component is written and read under this owner id. A change here would make
// data that was written with the old id unreadable.
static constexpr std::string_view kOwnerId = "BaseComponent";
static constexpr std::string_view kRotated = "rotated";

// Only OperationDuration counts; ActionDuration and ActionsCount don't change the end. A start at
// 12:00:00 with a duration of 90 ends at 12:01:30.
engine::UtcTime ContinuousOperationDto::GetEndDateTime() const {
  return StartDateTime + engine::Duration::FromSeconds(OperationDuration);
}

// There is one fallback and no default, so the result is empty when both names are empty.
const std::string& BaseComponent::IconVisualName() const {
  return _data->IconVisualName.empty() ? _data->VisualName : _data->IconVisualName;
}

const std::string& BaseComponent::DroppedVisualName() const {
  // Static because the method returns a reference, which has to stay valid after the call.
  static const std::string defaultVisual = "Loot_Objects/DroppedItem_Default";
  if (!_data->DroppedVisualName.empty()) return _data->DroppedVisualName;
  // The own name wins, then the visual, then the default, so the result is never empty.
  return _data->VisualName.empty() ? defaultVisual : _data->VisualName;
}

// An empty optional ends the participation.
void BaseComponent::SetParticipateInContinuousOperation(std::optional<ContinuousOperationDto> operation) {
  _participateInOperation = std::move(operation);
}

// The copy starts with all state of this item and then loses two flags: it is neither rotated nor
// broken. The size extension and the operation stay as they were.
std::unique_ptr<AbstractItemComponent> BaseComponent::Clone() const {
  auto clone = std::make_unique<BaseComponent>(*this);
  clone->_isRotated = false;
  clone->_isBroken = false;
  return clone;
}

void BaseComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  // Only values that differ from the default are written, each on its own: an extension of 1 by 0
  // gives a "width" and no "height". A reader has to take a missing key as 0, false or no
  // operation.
  if (_sizeExtension.Width > 0) data.TryAdd(kOwnerId, "width", _sizeExtension.Width);
  if (_sizeExtension.Height > 0) data.TryAdd(kOwnerId, "height", _sizeExtension.Height);
  if (_isRotated) data.TryAdd(kOwnerId, kRotated, true);
  if (_isBroken) data.TryAdd(kOwnerId, "broken", true);
  if (_participateInOperation) data.TryAddRecord(kOwnerId, "participate_in_operation", *_participateInOperation);
}

// Replaces the whole state and doesn't merge: an operation that the component had before is
// dropped when the data has none.
void BaseComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  _sizeExtension = SizeExtensionInDto(data);
  _isRotated = IsRotatedInDto(data);
  _isBroken = data.RetrieveBool(kOwnerId, "broken");
  const auto* operation = data.TryGetRecord<ContinuousOperationDto>(kOwnerId, "participate_in_operation");
  // Copies the record, so the component keeps no pointer into the container.
  _participateInOperation = operation ? std::optional(*operation) : std::nullopt;
}

// Static, so the rotation can be read from a DTO without building a component. ApplyDto uses it
// too, which keeps both answers the same.
bool BaseComponent::IsRotatedInDto(const ItemDtoAdditionalDataContainer& data) {
  return data.RetrieveBool(kOwnerId, kRotated);
}

ItemSize BaseComponent::SizeExtensionInDto(const ItemDtoAdditionalDataContainer& data) {
  return {data.RetrieveInt(kOwnerId, "width"), data.RetrieveInt(kOwnerId, "height")};
}

void ContinuousOperationDto::Describe(engine::TypeBuilder<ContinuousOperationDto>& t) {
  // The mark is the one that the container defines for its records; CreateDto stores this type
  // there with TryAddRecord.
  t.TypeId("ContinuousOperationDto").Mark(ItemDtoAdditionalDataContainer::kRecordMark);
  t.Field("OperationId", &ContinuousOperationDto::OperationId).Key(0);
  t.Field("CanBeStopped", &ContinuousOperationDto::CanBeStopped).Key(1);
  t.Field("OperationDuration", &ContinuousOperationDto::OperationDuration).Key(2);
  t.Field("ActionDuration", &ContinuousOperationDto::ActionDuration).Key(3);
  t.Field("ActionsCount", &ContinuousOperationDto::ActionsCount).Key(4);
  t.Field("StartDateTime", &ContinuousOperationDto::StartDateTime).Key(5);
  t.Field("MainItemId", &ContinuousOperationDto::MainItemId).Key(6);
}

void BaseComponentData::ItemImageSettings::Describe(engine::TypeBuilder<ItemImageSettings>& t) {
  t.Field("ItemPosition", &ItemImageSettings::ItemPosition);
  t.Field("ItemRotation", &ItemImageSettings::ItemRotation);
}

void BaseComponentData::Describe(engine::TypeBuilder<BaseComponentData>& t) {
  t.Field("Mass", &BaseComponentData::Mass);
  t.Field("Size", &BaseComponentData::Size);
  t.Field("IsResizable", &BaseComponentData::IsResizable);
  t.Field("MaxSize", &BaseComponentData::MaxSize);
  t.Field("LocalizedName", &BaseComponentData::LocalizedName);
  t.Field("LocalizedShortName", &BaseComponentData::LocalizedShortName);
  t.Field("LocalizedDescription", &BaseComponentData::LocalizedDescription);
  t.Field("IconName", &BaseComponentData::IconName);
  t.Field("VisualName", &BaseComponentData::VisualName);
  t.Field("IconVisualName", &BaseComponentData::IconVisualName);
  t.Field("DroppedVisualName", &BaseComponentData::DroppedVisualName);
  t.Field("ItemImageSetting", &BaseComponentData::ItemImageSetting);
}

void BaseComponent::Describe(engine::TypeBuilder<BaseComponent>& t) {
  t.TypeId("BaseComponent").Base<AbstractItemComponent>();
  t.Field("_data", &BaseComponent::_data);
}

}  // namespace items
