#include "items/attributes/AttributeData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void Describe(engine::TypeBuilder<AttributeType>& t) {
  t.Value("Number", AttributeType::Number).Value("Switch", AttributeType::Switch);
}

void AttributeValue::Describe(engine::TypeBuilder<AttributeValue>& t) {
  t.Field("AttributeType", &AttributeValue::AttributeType);
  t.Field("FloatBaseValue", &AttributeValue::FloatBaseValue);
  t.Field("BoolBaseValue", &AttributeValue::BoolBaseValue);
}

void AttributeData::Describe(engine::TypeBuilder<AttributeData>& t) {
  t.Field("Id", &AttributeData::Id);
  t.Field("LocalizedName", &AttributeData::LocalizedName);
  t.Field("AttributeType", &AttributeData::AttributeType);
  t.Field("FloatBaseValue", &AttributeData::FloatBaseValue);
  t.Field("BoolBaseValue", &AttributeData::BoolBaseValue);
  t.Field("IsHidden", &AttributeData::IsHidden);
  t.Field("DisplayOptions", &AttributeData::DisplayOptions);
  t.Field("DisplayPriority", &AttributeData::DisplayPriority);
  t.Field("ModificationValueFormat", &AttributeData::ModificationValueFormat);
}

}  // namespace items
