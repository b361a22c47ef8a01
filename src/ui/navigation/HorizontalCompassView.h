#pragma once

#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/scene/Template.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class CanvasGroup;
class Label;
class RectTransform;
}  // namespace engine

namespace ui {

class CompassBarElement;

// Shows where the player looks, and the directions of marks. All angles are in degrees and grow clockwise from north.
class AbstractCompassView : public BaseView {
 public:
  ENGINE_TYPE(AbstractCompassView)

  // Takes the object in as the mark with that id, which must be new. It is shown after the next redraw.
  virtual void BindToAngle(int32_t id, engine::SceneObject& object) = 0;
  // Hides the mark.
  virtual void Unbind(int32_t id) = 0;
  virtual bool HasObject(int32_t id) const = 0;
  // `relativeAngle` is the angle from the player's direction to the mark, negative to the left.
  virtual void UpdateBoundObject(int32_t id, float angle, float relativeAngle) = 0;
  virtual void SetForwardAngle(float angle) = 0;
};

// A tick of the compass, or one of its labelled marks.
class HorizontalCompassSegmentView final : public BaseView {
 public:
  ENGINE_TYPE(HorizontalCompassSegmentView)
  void SetSegmentName(std::string segmentName) const;
  void SetAlpha(float alpha) const;

 private:
  engine::Ref<engine::Label> _label;              // optional
  engine::Ref<engine::CanvasGroup> _canvasGroup;  // optional
};

// A strip with the part of the horizon before the player. Marks that lie elsewhere wait at the nearer edge, dimmed. The
// templates and marks are anchored to the left edge of the strip. Draws only what has changed.
class HorizontalCompassView final : public AbstractCompassView {
 public:
  ENGINE_TYPE(HorizontalCompassView)

  void BindToAngle(int32_t id, engine::SceneObject& object) override;
  void Unbind(int32_t id) override;
  bool HasObject(int32_t id) const override { return _boundObjects.Has(id); }
  void UpdateBoundObject(int32_t id, float angle, float relativeAngle) override;
  void SetForwardAngle(float angle) override { SetForwardAngle(angle, false); }
  // Without `force`, ignores very small changes.
  void SetForwardAngle(float angle, bool force);
  void MarkAsDirt();

  void OnCreate() override;
  void OnDestroy() override;
  void OnLateUpdate() override;
  void OnRectChanged() override { MarkAsDirt(); }

 private:
  static constexpr float kMaxAngle = 360;
  static constexpr int kBigSegmentStep = 45;

  struct BoundObject {
    engine::Ref<engine::SceneObject> Object;
    engine::Ref<engine::CanvasGroup> CanvasGroup;  // may be missing
    engine::Ref<CompassBarElement> Entry;          // may be missing
    float Angle = 0;                               // 0 to 360
    float Relative = 0;
    float X = 0;  // on the strip
    bool IsInView = false;
  };
  using Segment = engine::Ref<HorizontalCompassSegmentView>;

  static float GetAngleDiff(float from, float to) { return (to < from ? to + kMaxAngle : to) - from; }
  float GetStartAngle() const;
  const BoundObject* FindOutOfView(int32_t endId, float angle) const;
  int GetNearestSegmentAngle(float startAngle) const;
  void CreateSegments();
  void UpdateCompass();
  void PlaceSegments(float startAngle);
  HorizontalCompassSegmentView* GetBigSegment(int angle) const;
  HorizontalCompassSegmentView* GetNextSmallSegment();
  void UpdateBoundObjects(float startAngle);
  void ShowDistances(bool ofObjectsInView);

  float _angleEpsilon = 0.01f;  // the smallest change that is drawn
  float _viewAngle = 60;        // the visible part of the horizon
  int _step = 15;               // between two ticks
  engine::AssetRef<engine::Template> _smallSegmentTemplate;
  engine::AssetRef<engine::Template> _bigSegmentTemplate;
  engine::Ref<engine::RectTransform> _segmentsRoot;
  engine::Ref<engine::RectTransform> _boundObjectsRoot;
  float _outOfViewObjectAlpha = 0.5f;
  float _outOfViewObjectAngleOffset = 3;  // between the marks that wait at one edge
  bool _disableAfterUpdate = true;        // rests until the next change
  float _forwardAngle = 0;

  float _calculatedForAngle = -1;  // the direction that was drawn last
  std::vector<Segment> _smallSegments;
  size_t _nextSmallSegmentIndex = 0;
  std::vector<Segment> _bigSegments;
  engine::OrderedMap<int32_t, BoundObject> _boundObjects;
  std::vector<int32_t> _boundObjectsKeysToRemove;
  std::vector<float> _distancesX;  // where the strip shows distances
  bool _dirt = true;
};

}  // namespace ui
