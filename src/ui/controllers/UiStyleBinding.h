#pragma once

#include "ui/controllers/Bindings.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace ui {

// Binds the looks of widgets to a property: a flag or an enumeration. The source that describes a view with such a
// field has to include UiStyleConfigType.h.
template <class T>
class UiStyleBinding final : public PropertyBinding<UiStyleBinding<T>, T> {
 public:
  ENGINE_RECORD(UiStyleBinding)
  void SetValue(const T& value) const { _uiStyle.SetValue(value); }

 private:
  UiStyleGroupConfig<T> _uiStyle;
};

}  // namespace ui
