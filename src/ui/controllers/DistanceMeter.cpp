/*
 * Measures the distance between an origin and a target and writes it to a label. Either setter of
 * the controller measures again and passes the result to the view, which drops changes that are
 * too small.
 */
#include "ui/controllers/DistanceMeter.h"

#include <cmath>

#include "engine/math/Vector.h"
#include "engine/tween/SequencePlayer.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"

namespace ui {

void DistanceMeterView::Describe(engine::TypeBuilder<DistanceMeterView>& t) {
  t.Base<BaseView>();
  t.Field("_distanceLabel", &DistanceMeterView::_distanceLabel);
  t.Field("_minDistanceChangeThreshold", &DistanceMeterView::_minDistanceChangeThreshold);
  t.Field("_tweenAnimation", &DistanceMeterView::_tweenAnimation);
  t.Field("_suffix", &DistanceMeterView::_suffix);
}

void DistanceMeterView::SetDistance(float meters) {
  // Compares with the last accepted distance, not the last one passed in, so slow movement adds
  // up. With a threshold of 1 and 10.9 accepted, the label reads 10, as decimals are cut off; 11.8
  // is ignored, and 12 is shown. The first distance always passes.
  if (_currentDistance && std::abs(meters - *_currentDistance) < _minDistanceChangeThreshold) return;
  _currentDistance = meters;
  _distanceLabel->SetText(std::to_string(static_cast<int32_t>(meters)) + _suffix);
}

void DistanceMeterView::SetBlinkAnimationVisible(bool isVisible) const {
  engine::SequencePlayer* animation = _tweenAnimation.Get();
  // Repeated calls with the same value must not restart a running animation.
  if (!animation || animation->IsPlaying() == isVisible) return;
  if (isVisible) return animation->Restart();
  animation->Rewind();
}

void DistanceMeterController::Describe(engine::TypeBuilder<DistanceMeterController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &DistanceMeterController::_view);
}

void DistanceMeterController::SetTarget(engine::Vec3 target) {
  TargetPosition = target;
  View().SetDistance(Distance(_originPosition, TargetPosition));
}

void DistanceMeterController::SetOrigin(engine::Vec3 origin) {
  _originPosition = origin;
  View().SetDistance(Distance(_originPosition, TargetPosition));
}

}  // namespace ui
