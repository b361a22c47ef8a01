/*
 * Describes the switch and slider values for the type system and keeps a slider's number on its
 * steps and within its bounds.
 */
#include "core/prefs/SettingsValues.h"

#include "core/values/MathUtils.h"
#include "engine/base/Numeric.h"
#include "engine/types/TypeBuilder.h"

namespace core {

void SettingsBoolValue::Describe(engine::TypeBuilder<SettingsBoolValue>& t) {
  t.Field("Value", &SettingsBoolValue::Value);
  t.Field("LocalizedName", &SettingsBoolValue::LocalizedName).NotWritten();
}

void SettingsRangeValue::Describe(engine::TypeBuilder<SettingsRangeValue>& t) {
  t.Field("_minValue", &SettingsRangeValue::_minValue);
  t.Field("_maxValue", &SettingsRangeValue::_maxValue);
  t.Field("_step", &SettingsRangeValue::_step);
  // Reading goes through SetValue, which uses the bounds and step that the object holds at that
  // moment.
  t.Field("Value", &SettingsRangeValue::_value, &SettingsRangeValue::SetValue);
  t.Field("LocalizedName", &SettingsRangeValue::_localizedName).NotWritten();
}

void SettingsRangeValue::SetValue(float value) {
  // Steps count from 0, not from the minimum. With step 5, 52.5 / 5 = 10.5 rounds to the even 10
  // and gives 50.
  if (_step != 0) value = engine::RoundHalfEven(value / _step) * _step;
  // Clamping comes last, because rounding can pass a bound: 103 becomes 105, then 100 for a
  // maximum of 100.
  _value = MathUtils::Clamp(value, _minValue, _maxValue);
}

}  // namespace core
