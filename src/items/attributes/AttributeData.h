#pragma once

#include <cstdint>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "items/attributes/AttributeValue.h"

namespace items {

// What an attribute is and what everybody has of it.
struct AttributeData {
  ENGINE_RECORD(AttributeData)
  int32_t Id = 0;  // an AttributeId
  core::LocalizedReference LocalizedName;
  items::AttributeType AttributeType = items::AttributeType::Number;
  float FloatBaseValue = 0;
  bool BoolBaseValue = false;
  bool IsHidden = false;
  uint8_t DisplayOptions = 0;  // flags for panels that list attributes
  int32_t DisplayPriority = 0;
  core::LocalizedReference ModificationValueFormat;

  int32_t GetId() const { return Id; }
  AttributeValue GetValue() const { return {AttributeType, FloatBaseValue, BoolBaseValue}; }
};

using IAttributeDataRepository = core::IMultiObjectDataRepository<AttributeData, int32_t>;

class AttributeDataRepository final : public core::MultiObjectDataRepository<AttributeData, int32_t> {
 public:
  std::string_view FilePath() const override { return "attributes.json"; }
};

}  // namespace items
