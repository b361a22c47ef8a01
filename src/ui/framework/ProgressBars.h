#pragma once

#include <cstdint>

#include "engine/math/Types.h"
#include "ui/framework/BaseView.h"

namespace engine {
class Image;
class RectTransform;
}  // namespace engine

namespace ui {

// Shows how far something is, between 0 and a maximum. Bars differ in how they draw that.
class AbstractProgressBarView : public BaseView {
 public:
  ENGINE_TYPE(AbstractProgressBarView)

  float GetProgress() const { return _progress; }
  float GetMaxProgress() const { return _maxProgress; }
  float GetProgressPercent() const { return _progress / _maxProgress; }  // 0 to 1
  // Kept between 0 and the maximum.
  void SetProgress(float progress);
  // At least 0.1.
  void SetMaxProgress(float maxProgress);

  void OnStart() override { OnSetProgress(_progress); }

 protected:
  virtual void OnSetProgress(float progress) = 0;

 private:
  float _progress = 0;
  float _maxProgress = 100;
};

// Scales an object from nothing to its whole length.
class FillProgressBarView final : public AbstractProgressBarView {
 public:
  ENGINE_TYPE(FillProgressBarView)
  enum class FillAxis { FillHorizontal = 0, FillVertical = 1 };

 private:
  void OnSetProgress(float progress) override;

  FillAxis _fillAxis = FillAxis::FillHorizontal;
  engine::Ref<engine::RectTransform> _fillBar;
};
void Describe(engine::TypeBuilder<FillProgressBarView::FillAxis>& t);

// Shows a part of an image: of a ring, a sector.
class RadialProgressBarView final : public AbstractProgressBarView {
 public:
  ENGINE_TYPE(RadialProgressBarView)

 private:
  void OnSetProgress(float progress) override;

  engine::Ref<engine::Image> _fillBar;
  bool _inverted = false;
};

}  // namespace ui
