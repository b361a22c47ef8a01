/*
 * Writes the carried weight and its limit into one label and picks a style by overweight level.
 * The level comes from the caller and isn't derived from the two weights.
 */
#include "ui/items/views/equipment/OverallWeightView.h"

#include "engine/base/TextFormat.h"
#include "engine/ui/Label.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void OverallWeightView::Describe(engine::TypeBuilder<OverallWeightView>& t) {
  t.Base<BaseView>();
  t.Field("_overallWeight", &OverallWeightView::_overallWeight);
  t.Field("_styleGroupConfig", &OverallWeightView::_styleGroupConfig);
}

void OverallWeightView::UpdateWeightView(float carryingWeight, float carryingWeightLimit,
                                         int32_t overweightLevel) const {
  // At most one decimal is shown, so 12.5 and 40 give 12.5/40.
  engine::SetText(_overallWeight, engine::Format("{0:0.#}/{1:0.#}", carryingWeight, carryingWeightLimit));
  _styleGroupConfig.SetValue(overweightLevel);
}

}  // namespace ui
