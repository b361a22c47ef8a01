#pragma once

#include "core/values/LocalizedReference.h"
#include "engine/types/TypeInfo.h"

// Values of the settings screen, a type for each kind of control. The default preferences give each value its name;
// names aren't stored.
namespace core {

// The value of a switch.
struct SettingsBoolValue {
  ENGINE_RECORD(SettingsBoolValue)
  bool Value = false;
  LocalizedReference LocalizedName;
};

// The value of a slider.
class SettingsRangeValue {
 public:
  ENGINE_RECORD(SettingsRangeValue)

  SettingsRangeValue() = default;
  SettingsRangeValue(float value, float minValue, float maxValue, float step = 0)
      : _minValue(minValue), _maxValue(maxValue), _step(step) {
    SetValue(value);
  }

  float Value() const { return _value; }
  // Rounds the value to the nearest step within the bounds.
  void SetValue(float value);
  float MinValue() const { return _minValue; }
  float MaxValue() const { return _maxValue; }
  float Step() const { return _step; }  // 0: no steps
  const LocalizedReference& LocalizedName() const { return _localizedName; }

 private:
  float _minValue = 0.01f;
  float _maxValue = 4;
  float _step = 0;
  float _value = 0;
  LocalizedReference _localizedName;
};

// A choice between several values.
template <class T>
struct SettingsGenericValue {
  ENGINE_RECORD(SettingsGenericValue)
  T Value{};
  LocalizedReference LocalizedName;
};

template <class T>
void SettingsGenericValue<T>::Describe(engine::TypeBuilder<SettingsGenericValue>& t) {
  t.Field("Value", &SettingsGenericValue::Value);
  t.Field("LocalizedName", &SettingsGenericValue::LocalizedName).NotWritten();
}

}  // namespace core
