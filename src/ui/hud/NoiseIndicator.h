#pragma once

#include <vector>

#include "battle/stage/sound/SoundSystem.h"
#include "engine/assets/Asset.h"
#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "ui/controllers/AbstractController.h"

namespace battle {
class INoiseIndicatorDataProvider;
}
namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace ui {

// How far the player's own sounds carry. Holds the loudest sound for a moment, and then falls.
class NoiseIndicatorView final : public BaseView {
 public:
  ENGINE_TYPE(NoiseIndicatorView)

  struct NoiseLevel {
    ENGINE_RECORD(NoiseLevel)
    float Percent = 0;  // 0 to 1: where the level begins
    engine::AssetRef<engine::Sprite> Sprite;
    engine::Color Color;
  };

  // In metres. A quieter sound than the shown one changes nothing.
  void SetSoundPowerLevel(float power);
  bool PowerLevelIsZero() const { return _powerCurrentLevel <= _soundPropagationRange.x; }

  void OnEnable() override;
  void OnUpdate() override;

 private:
  void UpdatePowerLevelDecreaseSpeed();
  void Redraw() const;
  const NoiseLevel& LevelFor(float percent) const;

  engine::Ref<engine::Image> _icon;
  engine::Vec2 _soundPropagationRange = {1, 60};
  float _powerLevelDecreaseDuration = 1;  // seconds
  float _decreaseDelay = 1;
  std::vector<NoiseLevel> _noiseLevels;  // in ascending order
  std::vector<engine::Ref<engine::Image>> _noiseElements;
  float _powerLevelDecrease = 0;  // per second
  float _powerCurrentLevel = 0;
  float _delay = 0;
};

// Listens to the sounds that the player's own character makes.
class NoiseIndicatorController final : public GenericController<NoiseIndicatorView>,
                                       private battle::ISoundSystemVisitor {
 public:
  ENGINE_TYPE(NoiseIndicatorController)

  // The provider has to be valid until Shutdown.
  void InitializeFrom(const battle::INoiseIndicatorDataProvider& dataProvider) { _dataProvider = &dataProvider; }
  void Shutdown() { _dataProvider = nullptr; }

  void OnUpdate() override;

 private:
  void VisitPlayingEvent(core::Handle soundHandle, const battle::SoundEvent& soundEvent,
                         const battle::SoundOverrideParameters& overrideParameters,
                         const battle::TrackableSoundEventsPlayer* owner, engine::Vec3 position, float volume,
                         float maxDistance) override;

  float _soundEventsUpdateFrequency = 2;     // frames between two looks
  float _soundEventsForceUpdateTimeout = 1;  // seconds after which it looks without changes, too
  std::vector<int32_t> _ignoreCategories = {0};
  int32_t _cachedOwnerId = 0;
  bool _hasOwnSounds = false;
  float _maxNoiseLevel = 0;
  uint64_t _lastUpdateFrame = 0;
  double _lastUpdateTime = 0;  // in seconds since the scene was loaded
  const battle::INoiseIndicatorDataProvider* _dataProvider = nullptr;
};

}  // namespace ui
