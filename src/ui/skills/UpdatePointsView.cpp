/*
 * Shows a number of points as text and switches the style group and the state switcher by whether
 * that number is above zero.
 */
#include "ui/skills/UpdatePointsView.h"

#include <string>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/style/GenericSwitcherType.h"

namespace ui {

void UpdatePointsView::Describe(engine::TypeBuilder<UpdatePointsView>& t) {
  t.Base<BaseView>();
  t.Field("_updatePointsLabel", &UpdatePointsView::_updatePointsLabel);
  t.Field("_uiStyleGroupConfig", &UpdatePointsView::_uiStyleGroupConfig);
  t.Field("_stateSwitcher", &UpdatePointsView::_stateSwitcher);
}

// Zero and negative values both select the false look, while the label still shows the number
// itself.
void UpdatePointsView::SetUpdatePointsCount(int32_t value) {
  _updatePointsLabel->SetText(std::to_string(value));
  _uiStyleGroupConfig.SetValue(value > 0);
  _stateSwitcher.SetState(value > 0);
}

}  // namespace ui
