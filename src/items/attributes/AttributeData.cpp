/*
 * Turns an attribute's value and a value to compare it with into what a panel shows: whether it
 * changed, whether that is good, its sign and its text. The display flags steer each step, and
 * ComparedBase first decides which base counts, so that the methods agree on it. Nothing here
 * changes the data.
 */
#include "items/attributes/AttributeData.h"

#include <cmath>

#include "core/locale/LocalizationUtils.h"
#include "engine/base/Numeric.h"
#include "engine/base/TextFormat.h"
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

// The tolerance of 0.001 keeps float rounding noise from showing up as a change.
bool AttributeData::IsChanged(float value, float baseValue) const {
  return AttributeType == items::AttributeType::Number && std::abs(value - ComparedBase(baseValue)) >= 0.001f;
}

bool AttributeData::IsPositive(float value, float baseValue) const {
  if (AttributeType != items::AttributeType::Number) return false;
  // Either flag reverses the judgement, and both together reverse it just once.
  const bool isLessBetter = Has(ConvertToSpeedValueFromTime) || Has(IncreaseIsNegative);
  return (value >= ComparedBase(baseValue)) != isLessBetter;
}

std::string AttributeData::GetSign(float value, float baseValue) const {
  if (!IsChanged(value, baseValue)) return {};
  // A duration factor that falls means a speed that rises: 0.8 against 1 gives "+" when converted.
  const bool isMore = (value > ComparedBase(baseValue)) != Has(ConvertToSpeedValueFromTime);
  if (Has(UseArrowSign)) return isMore ? "▲" : "▼";
  return isMore ? "+" : "-";
}

std::string AttributeData::GetValueAsReadableString(float value, float baseValue) const {
  const auto round = [](float x) { return engine::RoundHalfEven(x * 100) / 100; };
  const float base = ComparedBase(baseValue);
  float shown = value - base;
  if (Has(ShowSummaryValue)) {
    shown = value;
  } else if (!Has(ShowAbsoluteValueChange) || Has(ConvertToSpeedValueFromTime)) {
    // A base of 0 is replaced by 1 to avoid a division by zero, so a change from 0 to 0.5 shows as
    // 50.
    shown = round(shown * 100 / (base == 0 ? 1 : base));
    // A duration of 0.8 against 1 is -20 percent, and 100 / 80 * 100 - 100 makes it +25 percent
    // speed.
    if (Has(ConvertToSpeedValueFromTime) && shown != 0) shown = round(100 / (shown + 100) * 100 - 100);
  }
  if (auto format = core::LocalizationUtils::CreateLocalizedStringOrNullIfEmpty(ModificationValueFormat)) {
    // The localized text gets the number without plus sign or percent, and has to supply them
    // itself.
    format->SetArguments({engine::FormatNumber(shown, "0.#")});
    return format->Text();
  }
  return engine::FormatNumber(shown, "+0.#;-0.#;+0") + (Has(ShowAbsoluteValueChange) ? "" : "%");
}

}  // namespace items
