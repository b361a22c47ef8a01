#pragma once

#include <optional>
#include <vector>

#include "battle/stage/sound/SoundEventData.h"
#include "engine/assets/Asset.h"
#include "engine/base/Event.h"
#include "engine/math/Color.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class CanvasGroup;
class Graphic;
class Image;
class Sprite;
}  // namespace engine

namespace ui {

class DistanceMeterController;

// Columns that jump with the loudness of a sound, and fall back.
class DigitalEqualizerView final : public BaseView {
 public:
  ENGINE_TYPE(DigitalEqualizerView)

  // In decibels. The columns jump with the next update.
  void RegisterSound(float soundPowerLevel);
  void UpdateEqualizer();
  bool PowerLevelIsZero() const { return _soundPowerLevel <= _soundPowerLevelRange.x; }

  void OnCreate() override;

 private:
  struct ColumnData {
    float Velocity = 0;
    float Height = 0;
    float MaxHeight = 0;
  };
  // The place of a power level in the range, 0 to 1.
  float RelativePowerLevel(float powerLevel) const;
  void GenerateImpulse();
  void UpdateColumns();

  engine::Vec2 _soundPowerLevelRange = {-80, 10};
  float _bpm = 120;                      // impulses a second
  float _powerLevelDecreaseSpeed = -20;  // decibels a second
  float _columnMaxHeight = 20;
  float _columnImpulseForce = 20;
  float _columnGravity = -10;
  float _columnImpulseAffectChance = 0.7f;
  float _powerLevelDeviation = 10;
  bool _changeAlphaWithPowerLevel = false;
  engine::Vec2 _alphaRange = {0, 1};
  engine::Ref<engine::CanvasGroup> _columnRenderers;
  std::vector<engine::Ref<engine::Image>> _columnImages;  // show their alpha as their height
  std::vector<ColumnData> _columnsData;                   // one for each image
  float _soundPowerLevel = -80;
  float _impulseDelay = 0;  // seconds until the next impulse
};

// One sector of the ring that shows where sounds come from.
class SoundSourceView final : public BaseView {
 public:
  ENGINE_TYPE(SoundSourceView)

  struct CategoryDescription {
    ENGINE_RECORD(CategoryDescription)
    int32_t Category = 0;
    engine::AssetRef<engine::Sprite> Icon;
    engine::Color Color;
  };

  void UpdateWith(const battle::SoundEventData& soundEventData);
  // Takes the other sector's sound, as faint as it has become by now.
  void CopyFromWithPowerDownscale(const SoundSourceView& soundSourceView);
  // Only the columns stay until they have faded.
  void ClearSound();
  void UpdateDistance(engine::Vec3 origin) const;
  // Keeps the distance readable in a sector that is turned.
  void KeepDistanceUpright(engine::Quat sectorRotation) const;
  void UpdateView();  // call it once a frame

  bool IsVisible() const override { return _isVisible; }
  void SetVisible(bool value) override;

  void OnCreate() override;

  const battle::SoundEventData& SoundEventData() const { return _soundEventData; }
  engine::Event<> OnFinishEvent;  // the sector has gone dark

 private:
  void SetSourceVisible(bool value) const;  // its category and distance

  engine::Vec2 _soundPowerLevelRange = {-80, 10};
  float _showDuration = 1;  // seconds for which a sound is shown at least
  CategoryDescription _defaultCategoryDescription;
  std::vector<CategoryDescription> _categories;
  engine::Ref<DistanceMeterController> _distanceMeterController;
  engine::Ref<engine::SceneObject> _categoryView;
  engine::Ref<engine::Image> _categoryImage;
  engine::Ref<DigitalEqualizerView> _equalizerView;
  std::vector<engine::Ref<engine::Graphic>> _canvasRenderersToColorize;
  engine::Ref<engine::CanvasGroup> _group;
  double _startTime = 0;  // in seconds since the scene was loaded
  bool _isVisible = false;
  battle::SoundEventData _soundEventData;
};

}  // namespace ui
