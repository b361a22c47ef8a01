#pragma once

#include <cstdint>
#include <string>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "items/attributes/AttributeValue.h"

namespace items {

// Describes an attribute, with the base value that it has for everybody.
struct AttributeData {
  ENGINE_RECORD(AttributeData)

  // How panels show an attribute's value beside the one that it is compared with. Flags.
  enum DisplayOption : uint8_t {
    ShowSummaryValue = 1,             // the value itself rather than the change
    ShowAbsoluteValueChange = 2,      // the change as a number, not in percent
    ConvertToSpeedValueFromTime = 4,  // the value is a factor for a duration, shown as one for a speed
    IncreaseIsNegative = 8,           // a lower value is better for the player
    UseArrowSign = 16,
    ForceUseOriginBaseValue = 32  // compared with the base value that everybody has
  };

  int32_t Id = 0;  // an AttributeId
  core::LocalizedReference LocalizedName;
  items::AttributeType AttributeType = items::AttributeType::Number;
  float FloatBaseValue = 0;
  bool BoolBaseValue = false;
  bool IsHidden = false;
  uint8_t DisplayOptions = 0;
  int32_t DisplayPriority = 0;
  core::LocalizedReference ModificationValueFormat;

  int32_t GetId() const { return Id; }
  AttributeValue GetValue() const { return {AttributeType, FloatBaseValue, BoolBaseValue}; }

  // --- For panels. A switch always counts as unchanged.

  bool Has(DisplayOption option) const { return (DisplayOptions & option) != 0; }
  bool IsChanged(float value, float baseValue) const;
  // Whether the value is as good as the base value or better.
  bool IsPositive(float value, float baseValue) const;
  std::string GetSign(float value, float baseValue) const;  // empty without a change
  // The change with its sign: "+25%".
  std::string GetValueAsReadableString(float value, float baseValue) const;

 private:
  float ComparedBase(float baseValue) const { return Has(ForceUseOriginBaseValue) ? FloatBaseValue : baseValue; }
};

using IAttributeDataRepository = core::IMultiObjectDataRepository<AttributeData, int32_t>;

class AttributeDataRepository final : public core::MultiObjectDataRepository<AttributeData, int32_t> {
 public:
  std::string_view FilePath() const override { return "attributes.json"; }
};

}  // namespace items
