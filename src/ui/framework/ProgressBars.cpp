#include "ui/framework/ProgressBars.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"

namespace ui {

void AbstractProgressBarView::Describe(engine::TypeBuilder<AbstractProgressBarView>& t) {
  t.Base<BaseView>();
}

void AbstractProgressBarView::SetProgress(float progress) {
  _progress = std::clamp(progress, 0.0f, _maxProgress);
  OnSetProgress(_progress);
}

void AbstractProgressBarView::SetMaxProgress(float maxProgress) {
  _maxProgress = std::max(maxProgress, 0.1f);
  SetProgress(_progress);
}

void Describe(engine::TypeBuilder<FillProgressBarView::FillAxis>& t) {
  t.Value("FillHorizontal", FillProgressBarView::FillAxis::FillHorizontal);
  t.Value("FillVertical", FillProgressBarView::FillAxis::FillVertical);
}

void FillProgressBarView::Describe(engine::TypeBuilder<FillProgressBarView>& t) {
  t.Base<AbstractProgressBarView>();
  t.Field("_fillAxis", &FillProgressBarView::_fillAxis);
  t.Field("_fillBar", &FillProgressBarView::_fillBar);
}

void FillProgressBarView::OnSetProgress(float) {
  engine::RectTransform& bar = *_fillBar.Get();
  engine::Vec3 scale = bar.LocalScale();
  (_fillAxis == FillAxis::FillHorizontal ? scale.x : scale.y) = GetProgressPercent();
  bar.SetLocalScale(scale);
}

void RadialProgressBarView::Describe(engine::TypeBuilder<RadialProgressBarView>& t) {
  t.Base<AbstractProgressBarView>();
  t.Field("_fillBar", &RadialProgressBarView::_fillBar);
  t.Field("_inverted", &RadialProgressBarView::_inverted);
}

void RadialProgressBarView::OnSetProgress(float) {
  const float shown = GetProgressPercent();
  _fillBar.Get()->SetFillAmount(_inverted ? 1 - shown : shown);
}

}  // namespace ui
