/*
 * Shows or hides one view, or logs an error if it is null; the code doesn't depend on the
 * switcher's state type.
 */
#include "ui/framework/style/GenericSwitcher.h"

#include "engine/log/Log.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("GenericSwitcher");

void SetSwitchedViewVisible(BaseView* view, bool visible) {
  if (!view) return kLog.Error("Switcher has null reference by view");
  view->SetVisible(visible);
}

}  // namespace ui
