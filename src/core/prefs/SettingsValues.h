#pragma once

#include "core/values/LocalizedReference.h"
#include "engine/types/TypeInfo.h"

// What the player chooses on the settings screen, one control each.
namespace core {

// A switch.
struct SettingsBoolValue {
  ENGINE_RECORD(SettingsBoolValue)
  bool Value = false;
  LocalizedReference LocalizedName;  // beside it; not in files
};

// A slider.
class SettingsRangeValue {
 public:
  ENGINE_RECORD(SettingsRangeValue)

  SettingsRangeValue() = default;
  SettingsRangeValue(float value, float minValue, float maxValue, float step = 0)
      : _minValue(minValue), _maxValue(maxValue), _step(step) {
    SetValue(value);
  }

  float Value() const { return _value; }
  // Takes the nearest whole step, and keeps to the bounds.
  void SetValue(float value);
  float MinValue() const { return _minValue; }
  float MaxValue() const { return _maxValue; }
  float Step() const { return _step; }  // 0: any value

 private:
  float _minValue = 0.01f;
  float _maxValue = 4;
  float _step = 0;
  float _value = 0;
};

// One of several.
template <class T>
struct SettingsGenericValue {
  ENGINE_RECORD(SettingsGenericValue)
  T Value{};
};

template <class T>
void SettingsGenericValue<T>::Describe(engine::TypeBuilder<SettingsGenericValue>& t) {
  t.Field("Value", &SettingsGenericValue::Value);
}

}  // namespace core
