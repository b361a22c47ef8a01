#pragma once

#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class Canvas;
class Graphic;
class Image;
class Material;
class RawImage;
class RectTransform;
class Selectable;
}  // namespace engine

// Decorative animations for screens, which start by themselves. Ranges go from the smallest to the greatest value.
namespace ui {

// Moves the "_Strength" of a graphic's material up and down.
class GradientAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(GradientAnimator)
  void OnCreate() override;
  void OnUpdate() override;

 private:
  engine::Vec2 _strength = {0, 1};
  float _speed = 1;  // how often a second the strength goes from one end to the other
  engine::Ref<engine::Graphic> _graphic;
  std::shared_ptr<engine::Material> _material;  // the component's own copy
};

// An old screen: fine lines of the same size on every display, with a glow whose "_SpotStrength" moves up and down.
class OldScreenAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(OldScreenAnimator)
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void FitTextures();

  engine::Ref<engine::Graphic> _graphic;
  engine::Vec2 _tileSize = {50, 50};  // pixels
  engine::Vec2 _spotStrength = {0, 1};
  float _spotStrengthSpeed = 1;         // how often a second the glow goes from one end to the other
  engine::Ref<engine::Canvas> _canvas;  // by default the canvas that contains the object
  std::shared_ptr<engine::Material> _material;
  engine::Vec2 _screenSize = {-1, -1};  // the screen size for which the textures were made
};

// Gives the images below an object new random colours at intervals.
class PixelGridAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(PixelGridAnimator)
  struct ColorData {
    ENGINE_RECORD(ColorData)
    engine::Color Color;
    engine::Vec2 ChanceRange;  // the random numbers from 0 to 1 that select the colour; excludes the end
  };

  void OnCreate() override;
  void OnUpdate() override;

 private:
  void Recolor() const;

  engine::Ref<engine::SceneObject> _gridRoot;
  float _interval = 1;             // seconds
  std::vector<ColorData> _colors;  // the first colour is also used for numbers outside all ranges
  std::vector<engine::Ref<engine::Image>> _pixels;
  float _timer = 0;
};

// Shows the parts of a texture one after the other.
class SteppedUvAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(SteppedUvAnimator)
  void OnCreate() override;
  void OnEnable() override { Step(); }
  void OnUpdate() override;

 private:
  void Step() const;

  engine::Ref<engine::RawImage> _target;
  float _stepDuration = 0.5f;  // seconds
  // As fractions of the texture.
  engine::Vec2 _xRange = {0, 1};
  engine::Vec2 _yRange = {0, 1};
  engine::Vec2 _sizeRange = {0.05f, 0.2f};
  bool _preserveAspectRatio = true;
  float _timer = 0;
};

// Moves an object about within its parent.
class RandomMovingAnimation final : public engine::Component {
 public:
  ENGINE_TYPE(RandomMovingAnimation)
  void OnEnable() override { Play(); }
  void OnDisable() override { _way.Kill(); }

 private:
  void Play();

  engine::Ref<engine::RectTransform> _target;
  bool _animateX = false;
  bool _animateY = true;
  float _minTime = 2;  // the shortest time for one way, in seconds
  float _maxTime = 3;
  engine::Ease _ease = engine::Ease::InOutBounce;
  engine::Tween _way;
};

// Shrinks a button while it is pressed.
class SelectableScalableAnimator final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(SelectableScalableAnimator)
  enum class TransitionState { Normal = 0, Pressed = 1 };

  void ResetState() { SetTransitionState(TransitionState::Normal, true); }
  void SetTransitionState(TransitionState state, bool withoutAnimation);
  // Stops the button at its current size.
  void StopAnimation() { _animation.Kill(); }

  engine::PointerKinds Handles() const override { return engine::Pointer::Press | engine::Pointer::Release; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnCreate() override;
  void OnEnable() override { ResetState(); }
  void OnDisable() override { ResetState(); }

 private:
  engine::Ref<engine::Selectable> _selectable;  // by default the one on this object
  engine::Ref<engine::RectTransform> _target;
  bool _disableAnimation = false;
  engine::Vec2 _normalScale = {1, 1};
  engine::Vec2 _pressScale = {0.95f, 0.95f};
  engine::Ease _animationEase = engine::Ease::Linear;
  float _animationTime = 0.15f;  // seconds
  engine::Tween _animation;
};

}  // namespace ui
