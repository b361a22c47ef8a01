#pragma once

#include "ui/framework/BaseView.h"

namespace ui {

// The panel beside the object in view: its name, and a button for each action.
class InteractiveObjectActionsListView final : public BaseView {
 public:
  ENGINE_TYPE(InteractiveObjectActionsListView)
};

}  // namespace ui
