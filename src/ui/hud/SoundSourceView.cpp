/*
 * Shows one heard sound by its category icon, its distance and an equalizer whose columns jump and
 * fall. UpdateWith takes in a sound and passes its power to the equalizer, which lowers it over
 * time. UpdateView has to be called once per frame, because the equalizer moves by the frame's
 * delta. When the show time is over and the power is gone, the view hides itself and raises
 * OnFinishEvent.
 */
#include "ui/hud/SoundSourceView.h"

#include <algorithm>
#include <cmath>

#include "core/utils/CheckUtils.h"
#include "engine/base/Random.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "ui/controllers/DistanceMeter.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("SoundSourceView");

// --- DigitalEqualizerView

void DigitalEqualizerView::Describe(engine::TypeBuilder<DigitalEqualizerView>& t) {
  t.Base<BaseView>();
  t.Field("_soundPowerLevelRange", &DigitalEqualizerView::_soundPowerLevelRange);
  t.Field("_bpm", &DigitalEqualizerView::_bpm);
  t.Field("_powerLevelDecreaseSpeed", &DigitalEqualizerView::_powerLevelDecreaseSpeed);
  t.Field("_columnMaxHeight", &DigitalEqualizerView::_columnMaxHeight);
  t.Field("_columnImpulseForce", &DigitalEqualizerView::_columnImpulseForce);
  t.Field("_columnGravity", &DigitalEqualizerView::_columnGravity);
  t.Field("_columnImpulseAffectChance", &DigitalEqualizerView::_columnImpulseAffectChance);
  t.Field("_powerLevelDeviation", &DigitalEqualizerView::_powerLevelDeviation);
  t.Field("_changeAlphaWithPowerLevel", &DigitalEqualizerView::_changeAlphaWithPowerLevel);
  t.Field("_alphaRange", &DigitalEqualizerView::_alphaRange);
  t.Field("_columnRenderers", &DigitalEqualizerView::_columnRenderers);
  t.Field("_columnImages", &DigitalEqualizerView::_columnImages);
}

void DigitalEqualizerView::OnCreate() {
  // One entry per image, since UpdateColumns uses the same index for both lists.
  _columnsData.resize(_columnImages.size());
}

void DigitalEqualizerView::RegisterSound(float soundPowerLevel) {
  // NaN would pass through the clamp in UpdateEqualizer and stay in the level for good.
  if (std::isnan(soundPowerLevel)) {
    kLog.Error("Incoming power level is NaN");
    soundPowerLevel = 0;
  }
  _soundPowerLevel = soundPowerLevel;
  // The next update then gives an impulse at once instead of waiting for the old beat to end.
  _impulseDelay = 0;
}

// Maps a level to 0 to 1, and levels outside the range to its ends. In a range of 10 to 50, a
// level of 20 gives 0.25. The upper end has to be above the lower one, or this divides by zero.
float DigitalEqualizerView::RelativePowerLevel(float powerLevel) const {
  const auto [low, high] = _soundPowerLevelRange;
  return (std::clamp(powerLevel, low, high) - low) / (high - low);
}

void DigitalEqualizerView::UpdateEqualizer() {
  const float delta = engine::FrameClock::Get().Delta();
  // The speed is added, so it has to be negative for the level to fall.
  _soundPowerLevel =
      std::clamp(_soundPowerLevel + _powerLevelDecreaseSpeed * delta, _soundPowerLevelRange.x, _soundPowerLevelRange.y);
  // The delay runs only while there is power. Its rate works as impulses per second: a _bpm of 4
  // gives one every 0.25 seconds.
  if (!PowerLevelIsZero() && (_impulseDelay -= delta) <= 0) {
    GenerateImpulse();
    _impulseDelay = 1 / _bpm;
  }
  // Runs without power too, so that columns still in the air can come down.
  UpdateColumns();
  if (!_changeAlphaWithPowerLevel) return;
  const float share = RelativePowerLevel(_soundPowerLevel);
  _columnRenderers->SetAlpha(_alphaRange.x + (_alphaRange.y - _alphaRange.x) * share);
}

void DigitalEqualizerView::GenerateImpulse() {
  for (ColumnData& column : _columnsData) {
    // Each column draws its own chance, so an impulse moves only some of them. At 0.25 it is about
    // a quarter.
    if (engine::PresentationRandom::Float(0, 1) > _columnImpulseAffectChance) continue;
    const float powerLevel =
        _soundPowerLevel + engine::PresentationRandom::Float(-_powerLevelDeviation, _powerLevelDeviation);
    // The velocity is replaced, not added to, so impulses in quick succession don't pile up. The
    // random deviation gives the columns different peaks.
    column.Velocity = _columnImpulseForce;
    column.MaxHeight = RelativePowerLevel(powerLevel) * _columnMaxHeight;
  }
}

void DigitalEqualizerView::UpdateColumns() {
  const float delta = engine::FrameClock::Get().Delta();
  for (size_t i = 0; i < _columnsData.size(); ++i) {
    ColumnData& column = _columnsData[i];
    const float height = column.Height + column.Velocity * delta;
    column.Height = std::clamp(height, 0.0f, column.MaxHeight);
    // If the clamp changed the height, the column has hit the floor or its peak and stops, and
    // gravity acts again from the next frame. From 9 at a velocity of 50, a step of 0.1 seconds
    // leads to 14. With a peak of 10, the column stays at 10 with no velocity. Gravity is added,
    // so it has to be negative to pull down.
    column.Velocity = column.Height == height ? column.Velocity + _columnGravity * delta : 0;
    engine::Color color = _columnImages[i]->GetColor();
    // Measured against the common maximum and not the column's own peak, so low columns stay
    // faint.
    color.a = column.Height / _columnMaxHeight;
    _columnImages[i]->SetColor(color);
  }
}

// --- SoundSourceView

void SoundSourceView::CategoryDescription::Describe(engine::TypeBuilder<CategoryDescription>& t) {
  t.Field("Category", &CategoryDescription::Category);
  t.Field("Icon", &CategoryDescription::Icon);
  t.Field("Color", &CategoryDescription::Color);
}

void SoundSourceView::Describe(engine::TypeBuilder<SoundSourceView>& t) {
  t.Base<BaseView>();
  t.Field("_soundPowerLevelRange", &SoundSourceView::_soundPowerLevelRange);
  t.Field("_showDuration", &SoundSourceView::_showDuration);
  t.Field("_defaultCategoryDescription", &SoundSourceView::_defaultCategoryDescription);
  t.Field("_categories", &SoundSourceView::_categories);
  t.Field("_distanceMeterController", &SoundSourceView::_distanceMeterController);
  t.Field("_categoryView", &SoundSourceView::_categoryView);
  t.Field("_categoryImage", &SoundSourceView::_categoryImage);
  t.Field("_equalizerView", &SoundSourceView::_equalizerView);
  t.Field("_canvasRenderersToColorize", &SoundSourceView::_canvasRenderersToColorize);
  t.Field("_group", &SoundSourceView::_group);
}

// The references are tested at creation because the later methods use them without a null test.
void SoundSourceView::OnCreate() {
  const std::string& name = Object().Name();
  core::CheckUtils::ReferenceExistOrThrow(_categoryView, "_categoryView", name);
  core::CheckUtils::ReferenceExistOrThrow(_categoryImage, "_categoryImage", name);
  core::CheckUtils::ReferenceExistOrThrow(_distanceMeterController, "_distanceMeterController", name);
  core::CheckUtils::ReferenceExistOrThrow(_equalizerView, "_equalizerView", name);
}

void SoundSourceView::UpdateWith(const battle::SoundEventData& soundEventData) {
  // The first entry of the category wins, and a category without an entry gets the default
  // description.
  const auto found = std::ranges::find(_categories, soundEventData.Category, &CategoryDescription::Category);
  const CategoryDescription& category = found == _categories.end() ? _defaultCategoryDescription : *found;
  _startTime = engine::FrameClock::Get().SinceSceneLoad();
  _soundEventData = soundEventData;
  _distanceMeterController->InitializeFrom(soundEventData.Position);
  _equalizerView->RegisterSound(soundEventData.PowerLevel);
  // A category without an icon leaves the previous sprite in place.
  if (category.Icon) _categoryImage->SetSprite(category.Icon);
  // Brings back the icon and the distance, which ClearSound may have hidden.
  SetSourceVisible(true);
  for (const auto& graphic : _canvasRenderersToColorize) graphic->SetColor(category.Color);
  if (!_isVisible) SetVisible(true);
}

// Takes over the sound of another view as it would be by now, not as if it had just begun. If the
// other view is hidden or has no valid sound, this one stays as it is.
void SoundSourceView::CopyFromWithPowerDownscale(const SoundSourceView& soundSourceView) {
  if (!soundSourceView._isVisible || !soundSourceView._soundEventData.IsValid()) return;
  const double shownFor = engine::FrameClock::Get().SinceSceneLoad() - soundSourceView._startTime;
  const float share = std::clamp(static_cast<float>(shownFor) / _showDuration, 0.0f, 1.0f);
  UpdateWith(soundSourceView._soundEventData);
  // Has to follow UpdateWith, which sets the start to now. Otherwise the sound would get its full
  // show time again.
  _startTime = soundSourceView._startTime;
  const float powerLevel = _soundEventData.PowerLevel;
  // Replaces the full power that UpdateWith registered. With a low end of 0, a power of 40 and a
  // quarter of the show time gone, it registers 30.
  _equalizerView->RegisterSound(powerLevel + (_soundPowerLevelRange.x - powerLevel) * share);
}

// Drops the sound but leaves a weak movement in the equalizer: a range of 0 to 50 gives a level of
// 10. The view isn't hidden here. UpdateView does that once the level has run out and the show
// time is over.
void SoundSourceView::ClearSound() {
  constexpr float kFaint = 0.2f;  // share of the power level range
  _equalizerView->RegisterSound(_soundPowerLevelRange.x + (_soundPowerLevelRange.y - _soundPowerLevelRange.x) * kFaint);
  _soundEventData = {};
  SetSourceVisible(false);
}

void SoundSourceView::SetSourceVisible(bool value) const {
  _categoryView->SetActive(value);
  _distanceMeterController->SetVisible(value);
}

void SoundSourceView::UpdateDistance(engine::Vec3 origin) const {
  if (_distanceMeterController->IsVisible()) _distanceMeterController->SetOrigin(origin);
}

void SoundSourceView::KeepDistanceUpright(engine::Quat sectorRotation) const {
  // The inverse cancels the rotation of the sector, so the distance doesn't turn with it.
  _distanceMeterController->GetTransform().SetLocalRotation(engine::Inverse(sectorRotation));
}

void SoundSourceView::SetVisible(bool value) {
  // Only the alpha changes and the object stays active. The other methods go by this flag.
  _isVisible = value;
  _group->SetAlpha(value ? 1 : 0);
}

void SoundSourceView::UpdateView() {
  if (!_isVisible) return;
  _equalizerView->UpdateEqualizer();
  // The equalizer is updated before this test, so its level is that of the current frame. Both
  // conditions have to be met: a loud sound may outlast the show time, and a weak one stays until
  // that time is over.
  if (engine::FrameClock::Get().SinceSceneLoad() <= _startTime + _showDuration || !_equalizerView->PowerLevelIsZero())
    return;
  // Hidden before the event, so a handler that calls UpdateWith can show the view again. In the
  // reverse order the new sound would be hidden at once.
  SetVisible(false);
  OnFinishEvent.Raise();
}

}  // namespace ui
