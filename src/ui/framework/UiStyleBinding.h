#pragma once

#include "ui/framework/Bindings.h"
#include "ui/framework/UiStyleConfig.h"

namespace ui {

// The looks of widgets by a property: a flag or an enumeration. The source that describes a view with such a field
// includes UiStyleConfigType.h.
template <class T>
class UiStyleBinding final : public PropertyBinding<UiStyleBinding<T>, T> {
 public:
  ENGINE_RECORD(UiStyleBinding)
  void SetValue(const T& value) const { _uiStyle.SetValue(value); }

 private:
  UiStyleGroupConfig<T> _uiStyle;
};

}  // namespace ui
