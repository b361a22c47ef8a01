/*
 * Turns a progress value into something drawn: a scaled or resized rectangle, an image's fill
 * amount, a mask's padding, coloured segments or a text. The base class limits and stores the
 * value before it calls the derived OnSetProgress; that order matters, because most overrides
 * ignore the argument and read GetProgressPercent. The setters skip drawing while a reference is
 * missing, and OnStart is where the lack is reported. The text bar also passes its values on to a
 * second bar.
 */
#include "ui/framework/ProgressBars.h"

#include <algorithm>

#include "core/utils/CheckUtils.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace ui {

void AbstractProgressBarView::Describe(engine::TypeBuilder<AbstractProgressBarView>& t) {
  t.Base<BaseView>();
}

void AbstractProgressBarView::SetProgress(float progress) {
  _progress = std::clamp(progress, 0.0f, _maxProgress);
  // The overrides use their required references unchecked, so this test keeps an incomplete bar
  // from drawing. The value is stored all the same.
  if (MissingReference().empty()) OnSetProgress(_progress);
}

void AbstractProgressBarView::SetMaxProgress(float maxProgress) {
  // The lower limit keeps GetProgressPercent from dividing by zero and the range given to clamp
  // valid.
  _maxProgress = std::max(maxProgress, 0.1f);
  // Fits the progress to the new range and redraws: 80 of 100 becomes 50 when the maximum drops to
  // 50, and raising it again doesn't bring the 80 back.
  SetProgress(_progress);
}

void AbstractProgressBarView::OnStart() {
  // Has to come before the drawing, which relies on the references being there.
  RequireReferences();
  OnSetProgress(_progress);
}

void AbstractProgressBarView::RequireReferences() const {
  const std::string_view missing = MissingReference();
  core::CheckUtils::ReferenceExistOrThrow(missing.empty(), missing, Object().Name());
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
  engine::RectTransform& bar = *_fillBar;
  // Starts from the present scale so that the other axes keep theirs.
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
  _fillBar->SetFillAmount(_inverted ? 1 - shown : shown);
}

void Describe(engine::TypeBuilder<RectMaskProgressBarView::FillType>& t) {
  using F = RectMaskProgressBarView::FillType;
  t.Value("TopToBottom", F::TopToBottom).Value("BottomToTop", F::BottomToTop);
  t.Value("LeftToRight", F::LeftToRight).Value("RightToLeft", F::RightToLeft);
}

void RectMaskProgressBarView::Describe(engine::TypeBuilder<RectMaskProgressBarView>& t) {
  t.Base<AbstractProgressBarView>();
  t.Field("_fillType", &RectMaskProgressBarView::_fillType);
  t.Field("_fillMask", &RectMaskProgressBarView::_fillMask);
}

void RectMaskProgressBarView::OnSetProgress(float) {
  engine::RectMask& mask = *_fillMask;
  const engine::Vec2 hidden =
      static_cast<engine::RectTransform&>(mask.GetTransform()).Size() * (1 - GetProgressPercent());
  engine::Vec4 padding = mask.Padding();  // left, bottom, right, top
  // The padding goes on the side that the bar reaches last. At 25% of a mask 200 wide, filled from
  // left to right, the right padding is 200 * 0.75 = 150. The other sides keep what they had.
  switch (_fillType) {
    case FillType::TopToBottom:
      padding.y = hidden.y;
      break;
    case FillType::BottomToTop:
      padding.w = hidden.y;
      break;
    case FillType::LeftToRight:
      padding.z = hidden.x;
      break;
    case FillType::RightToLeft:
      padding.x = hidden.x;
      break;
  }
  mask.SetPadding(padding);
}

void RectProgressBarView::Describe(engine::TypeBuilder<RectProgressBarView>& t) {
  t.Base<AbstractProgressBarView>();
  t.Field("_startSize", &RectProgressBarView::_startSize);
  t.Field("_endSize", &RectProgressBarView::_endSize);
  t.Field("_targetRect", &RectProgressBarView::_targetRect);
}

void RectProgressBarView::OnSetProgress(float) {
  _targetRect->SetSizeDelta(engine::Lerp(_startSize, _endSize, GetProgressPercent()));
}

void ProgressBarSegmentView::Describe(engine::TypeBuilder<ProgressBarSegmentView>& t) {
  t.Base<engine::Component>();
  t.Field("_graphics", &ProgressBarSegmentView::_graphics);
}

void ProgressBarSegmentView::SetColor(const engine::Color& color) const {
  for (const engine::Ref<engine::Graphic>& graphic : _graphics) graphic->SetColor(color);
}

void SegmentedProgressBarView::Describe(engine::TypeBuilder<SegmentedProgressBarView>& t) {
  using V = SegmentedProgressBarView;
  t.Base<AbstractProgressBarView>();
  t.Field("_segmentsCount", &V::_segmentsCount);
  t.Field("_segmentTemplate", &V::_segmentTemplate);
  t.Field("_segmentsRoot", &V::_segmentsRoot);
  t.Field("_activeSegmentColor", &V::_activeSegmentColor);
  t.Field("_inactiveSegmentColor", &V::_inactiveSegmentColor);
}

void SegmentedProgressBarView::OnSetProgress(float) {
  const auto count = static_cast<size_t>(_segmentsCount);
  // Segments are made on the first draw and reused after that.
  while (_segments.size() < count)
    _segments.emplace_back(engine::Instantiate(*_segmentTemplate, _segmentsRoot.Get())->Find<ProgressBarSegmentView>());
  // Rounds down, so that a segment lights up only when it is complete: half of 33 segments is
  // 16.5, which lights 16.
  const auto filled = static_cast<size_t>(GetProgressPercent() * static_cast<float>(count));
  for (size_t i = 0; i < count; ++i)
    if (const ProgressBarSegmentView* segment = _segments[i].Get())
      segment->SetColor(i < filled ? _activeSegmentColor : _inactiveSegmentColor);
}

void TextProgressBarView::Describe(engine::TypeBuilder<TextProgressBarView>& t) {
  t.Base<AbstractProgressBarView>();
  t.Field("_localizedText", &TextProgressBarView::_localizedText);
  t.Field("_progressBarView", &TextProgressBarView::_progressBarView);
}

void TextProgressBarView::OnCreate() {
  if (!_localizedText) return;  // OnStart reports the missing reference
  _progressVariable->Set(GetProgress());
  _maxProgressVariable->Set(GetMaxProgress());
  engine::VariableList& variables = _localizedText->GetString().Variables();
  // The text gets the same variable objects that the setters write to later, so registering them
  // once is enough.
  variables.Set("value", _progressVariable);
  variables.Set("max-value", _maxProgressVariable);
}

void TextProgressBarView::SetMaxProgress(float maxProgress) {
  AbstractProgressBarView::SetMaxProgress(maxProgress);
  _maxProgressVariable->Set(GetMaxProgress());
  // The base call has already passed on the progress, which fits the second bar's old maximum as
  // long as both had the same one. The limited value is handed on, not the argument, so that both
  // bars divide by the same number.
  if (_progressBarView) _progressBarView->SetMaxProgress(GetMaxProgress());
}

void TextProgressBarView::OnSetProgress(float progress) {
  _progressVariable->Set(progress);
  if (_progressBarView) _progressBarView->SetProgress(progress);
}

}  // namespace ui
