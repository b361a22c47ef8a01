/*
 * Runs decorative effects, each from its own component. Gradient and old screen write a swinging
 * value into a material on every update; that material is a copy which OnCreate makes, so OnCreate
 * has to run first. The pixel grid and the stepped texture count a timer down, then draw new
 * random values. The moving object and the button work with tweens, and kill the running one
 * before they start another, so that two don't write the same value at once.
 */
#include "ui/framework/animation/EffectAnimators.h"

#include <algorithm>
#include <cmath>

#include "core/utils/CheckUtils.h"
#include "engine/base/Random.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Camera.h"
#include "engine/render/IRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"

namespace ui {

namespace {

float Draw(engine::Vec2 range) {
  return engine::PresentationRandom::Float(range.x, range.y);
}

// Returns a value that moves from range.x to range.y and back. The speed is the number of ways per second.
float ToAndFro(engine::Vec2 range, float speed) {
  // The value depends on the clock alone, so animators with equal settings swing together. At
  // speed 1, a time of 0.25 gives a quarter of the way, 1 the far end and 1.5 half the way back.
  // With a negative speed the remainder is negative too, which the inner abs corrects.
  const double way = std::fmod(engine::FrameClock::Get().Time() * speed, 2.0);
  return engine::Lerp(range.x, range.y, static_cast<float>(1 - std::abs(std::abs(way) - 1)));
}

// Gives a graphic its own copy of its material, so that changes don't affect other graphics.
std::shared_ptr<engine::Material> GiveOwnMaterial(engine::Graphic& graphic) {
  // Stays a plain "Canvas" material if the graphic has none to copy from.
  auto own = std::make_shared<engine::Material>("Canvas");
  if (graphic.GetMaterial()) own->CopyFrom(*graphic.GetMaterial());
  graphic.SetMaterial(engine::AssetRef<engine::Material>(own));
  return own;
}

}  // namespace

// --- GradientAnimator

void GradientAnimator::Describe(engine::TypeBuilder<GradientAnimator>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_strength", &GradientAnimator::_strength);
  t.Field("_speed", &GradientAnimator::_speed);
  t.Field("_graphic", &GradientAnimator::_graphic);
}

void GradientAnimator::OnCreate() {
  // Has to come before the copy, which dereferences the graphic.
  core::CheckUtils::ReferenceExistOrThrow(_graphic, "_graphic", Object().Name());
  _material = GiveOwnMaterial(*_graphic);
}

void GradientAnimator::OnUpdate() {
  // Looked up on the first update, then shared by all instances.
  static const int32_t kStrength = engine::PropertyId("_Strength");
  _material->SetFloat(kStrength, ToAndFro(_strength, _speed));
}

// --- OldScreenAnimator

void OldScreenAnimator::Describe(engine::TypeBuilder<OldScreenAnimator>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_graphic", &OldScreenAnimator::_graphic);
  t.Field("_tileSize", &OldScreenAnimator::_tileSize);
  t.Field("_spotStrength", &OldScreenAnimator::_spotStrength);
  t.Field("_spotStrengthSpeed", &OldScreenAnimator::_spotStrengthSpeed);
  t.Field("_canvas", &OldScreenAnimator::_canvas);
}

void OldScreenAnimator::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_graphic, "_graphic", Object().Name());
  _material = GiveOwnMaterial(*_graphic);
  // Must be known before FitTextures, which prefers the pixel size of the canvas's camera to that
  // of the screen.
  if (!_canvas) _canvas = engine::RootCanvas(Object());
  FitTextures();
}

void OldScreenAnimator::OnUpdate() {
  static const int32_t kSpotStrength = engine::PropertyId("_SpotStrength");
  _material->SetFloat(kSpotStrength, ToAndFro(_spotStrength, _spotStrengthSpeed));
  FitTextures();
}

// Runs on every update, but changes the material only when the size differs from the last one. The
// first call gets through because the stored size starts at -1. Lines of a fixed pixel size need
// more repeats on a larger display: 1920 by 1080 pixels with tiles of 50 give 38.4 by 21.6.
void OldScreenAnimator::FitTextures() {
  static const int32_t kMainTex = engine::PropertyId("_MainTex"), kSpotTex = engine::PropertyId("_SpotTex");
  const engine::Camera* camera = _canvas ? _canvas->EventCamera() : nullptr;
  const engine::IRenderer& renderer = engine::IRenderer::Current();
  const int width = camera ? camera->PixelWidth() : renderer.ScreenWidth();
  const int height = camera ? camera->PixelHeight() : renderer.ScreenHeight();
  const engine::Vec2 size = {static_cast<float>(width), static_cast<float>(height)};
  if (_screenSize == size) return;
  _screenSize = size;
  _material->SetTextureScale(kMainTex, {size.x / _tileSize.x, size.y / _tileSize.y});
  // Dividing integers drops the fraction: 1920 by 1080 gives 1, 2560 by 1080 gives 2. The check
  // avoids a division by zero.
  const auto spots = static_cast<float>(height > 0 ? width / height : 0);  // a whole number of spots
  _material->SetTextureScale(kSpotTex, {spots, 1});
  // Keeps the middle of the texture in the middle of the screen: 2 spots get an offset of -0.5, so
  // the texture runs from -0.5 to 1.5.
  _material->SetTextureOffset(kSpotTex, {(1 - spots) * 0.5f, 0});
}

// --- PixelGridAnimator

void PixelGridAnimator::ColorData::Describe(engine::TypeBuilder<ColorData>& t) {
  t.Field("Color", &ColorData::Color);
  t.Field("ChanceRange", &ColorData::ChanceRange);
}

void PixelGridAnimator::Describe(engine::TypeBuilder<PixelGridAnimator>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_gridRoot", &PixelGridAnimator::_gridRoot);
  t.Field("_interval", &PixelGridAnimator::_interval);
  t.Field("_colors", &PixelGridAnimator::_colors);
}

void PixelGridAnimator::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_gridRoot, "_gridRoot", Object().Name());
  // Searched once: images that are added later keep their colour.
  for (engine::Image* pixel : _gridRoot->FindAllBelow<engine::Image>(engine::Search::Active))
    _pixels.emplace_back(pixel);
  _timer = _interval;
  Recolor();
}

void PixelGridAnimator::OnUpdate() {
  _timer -= engine::FrameClock::Get().Delta();
  if (_timer > 0) return;
  // Begins a full interval whatever the overshoot, so a slow frame causes one change, not several.
  _timer = _interval;
  Recolor();
}

void PixelGridAnimator::Recolor() const {
  // Without colours there is no first one to fall back on.
  if (_colors.empty()) return;
  for (const auto& pixel : _pixels) {
    if (!pixel) continue;
    const float drawn = Draw({0, 1});
    // If ranges overlap, the earlier entry wins. With ranges from 0 to 0.3 and from 0.3 to 0.5,
    // the number 0.3 selects the second. 0.9 selects neither, so the first colour gets that share
    // as well, 0.8 in all.
    const auto color = std::ranges::find_if(
        _colors, [&](const ColorData& each) { return each.ChanceRange.x <= drawn && drawn < each.ChanceRange.y; });
    pixel->SetColor((color == _colors.end() ? _colors.front() : *color).Color);
  }
}

// --- SteppedUvAnimator

void SteppedUvAnimator::Describe(engine::TypeBuilder<SteppedUvAnimator>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_target", &SteppedUvAnimator::_target);
  t.Field("_stepDuration", &SteppedUvAnimator::_stepDuration);
  t.Field("_xRange", &SteppedUvAnimator::_xRange);
  t.Field("_yRange", &SteppedUvAnimator::_yRange);
  t.Field("_sizeRange", &SteppedUvAnimator::_sizeRange);
  t.Field("_preserveAspectRatio", &SteppedUvAnimator::_preserveAspectRatio);
}

void SteppedUvAnimator::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_target, "_target", Object().Name());
}

void SteppedUvAnimator::OnUpdate() {
  _timer -= engine::FrameClock::Get().Delta();
  if (_timer > 0) return;
  _timer = _stepDuration;
  Step();
}

void SteppedUvAnimator::Step() const {
  // OnCreate checks the target only once, and it may be gone by now.
  if (!_target) return;
  const engine::Vec2 place = _target->GetRect().Size();
  // Widens the part to the shape of the target: at 200 by 100 units, a size of 0.1 takes 0.2 by
  // 0.1 of the texture, which leaves a square texture undistorted. A target without height counts
  // as square.
  const float aspect = _preserveAspectRatio && place.y > 0 ? place.x / place.y : 1;
  const float x = Draw(_xRange), y = Draw(_yRange), size = Draw(_sizeRange);
  _target->SetUvRect({x, y, size * aspect, size});
}

// --- RandomMovingAnimation

void RandomMovingAnimation::Describe(engine::TypeBuilder<RandomMovingAnimation>& t) {
  t.Base<engine::Component>();
  t.Field("_target", &RandomMovingAnimation::_target);
  t.Field("_animateX", &RandomMovingAnimation::_animateX);
  t.Field("_animateY", &RandomMovingAnimation::_animateY);
  t.Field("_minTime", &RandomMovingAnimation::_minTime);
  t.Field("_maxTime", &RandomMovingAnimation::_maxTime);
  t.Field("_ease", &RandomMovingAnimation::_ease);
}

// Moves the target to a random place and calls itself again on arrival, so the motion goes on
// until OnDisable kills the tween. Without a target or a parent it ends here, until the component
// is enabled again.
void RandomMovingAnimation::Play() {
  _way.Kill();
  engine::RectTransform* target = _target.Get();
  const engine::RectTransform* parent = target ? target->ParentRect() : nullptr;
  if (!parent) return;
  const engine::Vec2 min = parent->LocalRect().Min(), max = min + parent->Size();
  // Drawn inside the parent's own rectangle: if that begins at -200 and is 400 wide, x lies
  // between -200 and 200. An axis that isn't animated goes to 0, not to its present value.
  const engine::Vec3 goal = {_animateX ? Draw({min.x, max.x}) : 0, _animateY ? Draw({min.y, max.y}) : 0, 0};
  _way = engine::TweenTo<engine::Vec3>(
             target, [target] { return target->LocalPosition(); },
             [target](engine::Vec3 position) { target->SetLocalPosition(position); }, goal, Draw({_minTime, _maxTime}))
             .SetEase(_ease)
             .OnDone([this] { Play(); });
}

// --- SelectableScalableAnimator

void SelectableScalableAnimator::Describe(engine::TypeBuilder<SelectableScalableAnimator>& t) {
  using S = SelectableScalableAnimator;
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
  t.Field("_selectable", &S::_selectable);
  t.Field("_target", &S::_target);
  t.Field("_disableAnimation", &S::_disableAnimation);
  t.Field("_normalScale", &S::_normalScale);
  t.Field("_pressScale", &S::_pressScale);
  t.Field("_animationEase", &S::_animationEase);
  t.Field("_animationTime", &S::_animationTime);
}

void SelectableScalableAnimator::OnCreate() {
  if (!_selectable) _selectable = Find<engine::Selectable>();
}

void SelectableScalableAnimator::OnPointer(engine::PointerKind kind, engine::PointerEvent&) {
  // Handles asks for presses and releases alone, so whatever isn't a press is a release.
  SetTransitionState(kind == engine::Pointer::Press ? TransitionState::Pressed : TransitionState::Normal, false);
}

// Starts from the present scale: a button released halfway, at 0.975, grows from there and takes
// the full animation time. Without an interactable selectable the goal is the normal scale, set at
// once, so pressing a disabled button doesn't shrink it.
void SelectableScalableAnimator::SetTransitionState(TransitionState state, bool withoutAnimation) {
  _animation.Kill();
  engine::RectTransform* target = _target.Get();
  if (!target) return;
  const bool isInteractable = _selectable && _selectable->IsInteractable();
  const engine::Vec2 scale = isInteractable && state == TransitionState::Pressed ? _pressScale : _normalScale;
  // The scales cover width and height; depth keeps its value and adds nothing to the distance
  // below.
  const engine::Vec3 goal = {scale.x, scale.y, target->LocalScale().z};
  const engine::Vec3 way = goal - target->LocalScale();
  // Compares squares, so the limit is a distance of 0.00001. Below it there is nothing to animate.
  if (engine::Dot(way, way) < 1e-10f) return;
  if (withoutAnimation || _disableAnimation || !isInteractable || _animationTime <= 0)
    return target->SetLocalScale(goal);
  _animation = engine::TweenTo<engine::Vec3>(
                   target, [target] { return target->LocalScale(); },
                   [target](engine::Vec3 value) { target->SetLocalScale(value); }, goal, _animationTime)
                   .SetEase(_animationEase);
}

}  // namespace ui
