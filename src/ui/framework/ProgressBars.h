#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/locale/Variables.h"
#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/scene/Template.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class Graphic;
class Image;
class LocalizedText;
class RectMask;
class RectTransform;
}  // namespace engine

namespace ui {

// Shows a progress between 0 and a maximum. Derived bars differ in how they draw it. A bar that lacks a reference to
// draw on logs this when it starts, and never changes.
class AbstractProgressBarView : public BaseView {
 public:
  ENGINE_TYPE(AbstractProgressBarView)

  float GetProgress() const { return _progress; }
  float GetMaxProgress() const { return _maxProgress; }
  float GetProgressPercent() const { return _progress / _maxProgress; }  // 0 to 1
  // Limits the value to the range from 0 to the maximum.
  void SetProgress(float progress);
  // Raises a maximum below 0.1 to 0.1.
  virtual void SetMaxProgress(float maxProgress);

  // Draws the progress. Rectangles keep their size, and a text's other bar its progress, until the first SetProgress.
  void OnStart() override;

 protected:
  void RequireReferences() const;
  // Draws the progress. Only called if no reference is missing.
  virtual void OnSetProgress(float progress) = 0;
  // The name of an empty field that the bar needs for drawing; empty if there is none.
  virtual std::string_view MissingReference() const { return {}; }

 private:
  float _progress = 0;
  float _maxProgress = 100;
};

// Scales an object from zero to its whole length.
class FillProgressBarView final : public AbstractProgressBarView {
 public:
  ENGINE_TYPE(FillProgressBarView)
  enum class FillAxis { FillHorizontal = 0, FillVertical = 1 };

 private:
  void OnSetProgress(float progress) override;
  std::string_view MissingReference() const override { return _fillBar ? "" : "_fillBar"; }

  FillAxis _fillAxis = FillAxis::FillHorizontal;
  engine::Ref<engine::RectTransform> _fillBar;
};
void Describe(engine::TypeBuilder<FillProgressBarView::FillAxis>& t);

// Shows a part of an image, such as a ring or a sector.
class RadialProgressBarView final : public AbstractProgressBarView {
 public:
  ENGINE_TYPE(RadialProgressBarView)

 private:
  void OnSetProgress(float progress) override;
  std::string_view MissingReference() const override { return _fillBar ? "" : "_fillBar"; }

  engine::Ref<engine::Image> _fillBar;
  bool _inverted = false;
};

// Uncovers the content below a mask.
class RectMaskProgressBarView final : public AbstractProgressBarView {
 public:
  ENGINE_TYPE(RectMaskProgressBarView)
  enum class FillType { TopToBottom = 0, BottomToTop = 1, LeftToRight = 2, RightToLeft = 3 };

 private:
  void OnSetProgress(float progress) override;
  std::string_view MissingReference() const override { return _fillMask ? "" : "_fillMask"; }

  FillType _fillType = FillType::BottomToTop;
  engine::Ref<engine::RectMask> _fillMask;
};
void Describe(engine::TypeBuilder<RectMaskProgressBarView::FillType>& t);

// Resizes a rectangle from one size to another.
class RectProgressBarView final : public AbstractProgressBarView {
 public:
  ENGINE_TYPE(RectProgressBarView)
  void OnStart() override { RequireReferences(); }

 private:
  void OnSetProgress(float progress) override;
  std::string_view MissingReference() const override { return _targetRect ? "" : "_targetRect"; }

  engine::Vec2 _startSize;
  engine::Vec2 _endSize;
  engine::Ref<engine::RectTransform> _targetRect;
};

// A segment of a SegmentedProgressBarView.
class ProgressBarSegmentView final : public engine::Component {
 public:
  ENGINE_TYPE(ProgressBarSegmentView)
  void SetColor(const engine::Color& color) const;

 private:
  std::vector<engine::Ref<engine::Graphic>> _graphics;
};

// A row of segments. Each segment lights up once the progress has reached its end.
class SegmentedProgressBarView final : public AbstractProgressBarView {
 public:
  ENGINE_TYPE(SegmentedProgressBarView)

 private:
  void OnSetProgress(float progress) override;
  std::string_view MissingReference() const override {
    return !_segmentTemplate ? "_segmentTemplate" : !_segmentsRoot ? "_segmentsRoot" : "";
  }

  int32_t _segmentsCount = 33;
  engine::AssetRef<engine::Template> _segmentTemplate;  // a ProgressBarSegmentView
  engine::Ref<engine::SceneObject> _segmentsRoot;
  engine::Color _activeSegmentColor;
  engine::Color _inactiveSegmentColor = {0.5f, 0.5f, 0.5f, 1};
  std::vector<engine::Ref<ProgressBarSegmentView>> _segments;
};

// A text with {value} and {max-value}. Another bar can show the same progress.
class TextProgressBarView final : public AbstractProgressBarView {
 public:
  ENGINE_TYPE(TextProgressBarView)
  void SetMaxProgress(float maxProgress) override;
  void OnCreate() override;
  void OnStart() override { RequireReferences(); }

 private:
  void OnSetProgress(float progress) override;
  std::string_view MissingReference() const override { return _localizedText ? "" : "_localizedText"; }

  engine::Ref<engine::LocalizedText> _localizedText;
  engine::Ref<AbstractProgressBarView> _progressBarView;
  std::shared_ptr<engine::FloatVariable> _progressVariable = std::make_shared<engine::FloatVariable>();
  std::shared_ptr<engine::FloatVariable> _maxProgressVariable = std::make_shared<engine::FloatVariable>();
};

}  // namespace ui
