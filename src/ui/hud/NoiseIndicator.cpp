/*
 * Turns the player's own playing sounds into a level in metres and shows it as lit elements and an
 * icon. The controller looks at the sound system every few frames, gathers the farthest reach
 * while it visits the sounds, and hands that to the view. The view keeps the peak for a delay and
 * then lowers it on its own updates. The controller stays idle until InitializeFrom has given it a
 * provider.
 */
#include "ui/hud/NoiseIndicator.h"

#include <algorithm>
#include <cmath>

#include "battle/raid/hud/IHudDataProvider.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Sprite.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"

namespace ui {

void NoiseIndicatorView::NoiseLevel::Describe(engine::TypeBuilder<NoiseLevel>& t) {
  t.Field("Percent", &NoiseLevel::Percent);
  t.Field("Sprite", &NoiseLevel::Sprite);
  t.Field("Color", &NoiseLevel::Color);
}

void NoiseIndicatorView::Describe(engine::TypeBuilder<NoiseIndicatorView>& t) {
  t.Base<BaseView>().Mark(engine::Steps::kUpdate);
  t.Field("_icon", &NoiseIndicatorView::_icon);
  t.Field("_soundPropagationRange", &NoiseIndicatorView::_soundPropagationRange);
  t.Field("_powerLevelDecreaseDuration", &NoiseIndicatorView::_powerLevelDecreaseDuration);
  t.Field("_decreaseDelay", &NoiseIndicatorView::_decreaseDelay);
  t.Field("_noiseLevels", &NoiseIndicatorView::_noiseLevels);
  t.Field("_noiseElements", &NoiseIndicatorView::_noiseElements);
}

// The HUD returns after a screen: the noise before that is long over.
void NoiseIndicatorView::OnEnable() {
  // The low end of the range means silence, so OnUpdate does nothing until a louder sound comes.
  _powerCurrentLevel = _soundPropagationRange.x;
  Redraw();
}

void NoiseIndicatorView::SetSoundPowerLevel(float power) {
  // A sound as loud as the shown level also restarts the delay, so a steady noise doesn't fall.
  // One of 80 with a range up to 60 is shown as 60 and restarts it as well.
  if (power >= _powerCurrentLevel) _delay = _decreaseDelay;
  _powerCurrentLevel =
      std::clamp(std::max(power, _powerCurrentLevel), _soundPropagationRange.x, _soundPropagationRange.y);
  UpdatePowerLevelDecreaseSpeed();
  Redraw();
}

void NoiseIndicatorView::UpdatePowerLevelDecreaseSpeed() {
  // The fall is linear: a level of 30 and a duration of 2 seconds give 15 per second. A duration
  // of zero or less counts as one second.
  _powerLevelDecrease = _powerCurrentLevel / (_powerLevelDecreaseDuration > 0 ? _powerLevelDecreaseDuration : 1);
}

const NoiseIndicatorView::NoiseLevel& NoiseIndicatorView::LevelFor(float percent) const {
  static const NoiseLevel kNone{.Color = {0, 0, 0, 0}};
  if (_noiseLevels.empty()) return kNone;
  // Finds the first level that begins above the value and steps back by one. With levels at 0, 0.3
  // and 0.7, a value of 0.5 gives the one at 0.3, and exactly 0.7 gives the last. A value below
  // the first level still gets the first. This relies on the ascending order.
  const auto above =
      std::ranges::find_if(_noiseLevels, [percent](const NoiseLevel& level) { return level.Percent > percent; });
  return above == _noiseLevels.begin() ? *above : *std::prev(above);
}

void NoiseIndicatorView::Redraw() const {
  const float range = _soundPropagationRange.y - _soundPropagationRange.x;
  const float percent = std::max(0.0f, _powerCurrentLevel - _soundPropagationRange.x) / (range > 0 ? range : 1);
  // Rounded up, so the slightest noise lights one element. With 10 elements and a range of 1 to
  // 60, a level of 31 is about 0.51 and lights 6.
  const auto lit = static_cast<size_t>(std::ceil(static_cast<float>(_noiseElements.size()) * percent));
  for (size_t i = 0; i < _noiseElements.size(); ++i) {
    engine::Color color = _noiseElements[i]->GetColor();
    // Only the alpha changes, so each element keeps its own colour.
    color.a = i < lit ? 1 : 0;
    _noiseElements[i]->SetColor(color);
  }
  const NoiseLevel& level = LevelFor(percent);
  _icon->SetSprite(level.Sprite);
  _icon->SetColor(level.Color);
}

void NoiseIndicatorView::OnUpdate() {
  if (PowerLevelIsZero()) return;
  const float delta = engine::FrameClock::Get().Delta();
  if (_delay > 0) {
    _delay -= delta;
    return;
  }
  // The level stops at the low end of the range, where PowerLevelIsZero becomes true and the
  // updates end.
  _powerCurrentLevel = std::max(_powerCurrentLevel - _powerLevelDecrease * delta, _soundPropagationRange.x);
  Redraw();
}

void NoiseIndicatorController::Describe(engine::TypeBuilder<NoiseIndicatorController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &NoiseIndicatorController::_view);
  t.Field("_soundEventsUpdateFrequency", &NoiseIndicatorController::_soundEventsUpdateFrequency);
  t.Field("_soundEventsForceUpdateTimeout", &NoiseIndicatorController::_soundEventsForceUpdateTimeout);
  t.Field("_ignoreCategories", &NoiseIndicatorController::_ignoreCategories);
}

void NoiseIndicatorController::OnUpdate() {
  const engine::FrameClock& clock = engine::FrameClock::Get();
  // With a frequency of 2, a look at frame 10 is followed by one at frame 13.
  if (!_dataProvider || clock.FrameNumber() <= _lastUpdateFrame + static_cast<uint64_t>(_soundEventsUpdateFrequency))
    return;
  _lastUpdateFrame = clock.FrameNumber();
  const battle::ISoundSystem& soundSystem = battle::SoundSystem::Instance();
  // Without changes the sounds are still visited after the timeout, which counts from the last
  // visit and not from the last look.
  if (clock.SinceSceneLoad() <= _lastUpdateTime + _soundEventsForceUpdateTimeout && !soundSystem.HasChanges(*this))
    return;
  _cachedOwnerId = _dataProvider->GetOwnerId();
  // The results have to be reset before Visit, because VisitPlayingEvent adds to them.
  _maxNoiseLevel = 0;
  _hasOwnSounds = false;
  soundSystem.Visit(*this);
  // Without own sounds the view isn't called, and its level goes on falling.
  if (_hasOwnSounds) View().SetSoundPowerLevel(_maxNoiseLevel);
  _lastUpdateTime = clock.SinceSceneLoad();
}

void NoiseIndicatorController::VisitPlayingEvent(core::Handle, const battle::SoundEvent& soundEvent,
                                                 const battle::SoundOverrideParameters&,
                                                 const battle::TrackableSoundEventsPlayer* owner, engine::Vec3,
                                                 float volume, float maxDistance) {
  if (!owner || owner->OwnerId != _cachedOwnerId ||
      std::ranges::find(_ignoreCategories, soundEvent.Category()) != _ignoreCategories.end())
    return;
  const float baseVolume = soundEvent.GetBaseVolume();
  // The reach shrinks with the volume: half the base volume and a distance of 40 give 20. A sound
  // without a base volume counts with its full distance.
  _maxNoiseLevel = std::max(_maxNoiseLevel, (baseVolume > 0 ? volume / baseVolume : 1) * maxDistance);
  _hasOwnSounds = true;
}

}  // namespace ui
