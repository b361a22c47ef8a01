/*
 * Turns the sounds the player hears into lit sectors of a ring. Every few frames the controller
 * refills its store of sound events if the sound system reports changes, and in each update it
 * passes all stored events to the view with the player's present position and direction. The view
 * finds the sector for each sound, shows the new ones first and then moves older ones whose sector
 * has changed. Both passes share one flag for each sector, which marks those that got a sound in
 * this frame.
 */
#include "ui/hud/SoundVisualization.h"

#include <algorithm>

#include "battle/raid/hud/IHudDataProvider.h"
#include "core/utils/CheckUtils.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "ui/hud/SoundSourceView.h"

namespace ui {

void SoundVisualizationView::CategoryDescription::Describe(engine::TypeBuilder<CategoryDescription>& t) {
  t.Field("Category", &CategoryDescription::Category);
  t.Field("Priority", &CategoryDescription::Priority);
}

void SoundVisualizationView::Describe(engine::TypeBuilder<SoundVisualizationView>& t) {
  t.Base<BaseView>();
  t.Field("_radius", &SoundVisualizationView::_radius);
  t.Field("_sectorSize", &SoundVisualizationView::_sectorSize);
  t.Field("_categories", &SoundVisualizationView::_categories);
  t.Field("_soundSourcesRoot", &SoundVisualizationView::_soundSourcesRoot);
  t.Field("_soundSourceTemplate", &SoundVisualizationView::_soundSourceTemplate);
}

void SoundVisualizationView::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_soundSourcesRoot, "_soundSourcesRoot", Object().Name());
  core::CheckUtils::ReferenceExistOrThrow(_soundSourceTemplate, "_soundSourceTemplate", Object().Name());
  // Keeps the division below away from zero and the count at one or more. A size of 15 gives 24
  // sectors; the count is rounded down, so 25 gives 14.
  _sectorSize = std::clamp(_sectorSize, 1.0f, 360.0f);
  const auto count = static_cast<size_t>(360 / _sectorSize);
  for (size_t i = 0; i < count; ++i) {
    const float bearing = static_cast<float>(i) * _sectorSize;
    // At a bearing of 90 the offset {0, 250, 0} is turned by -90 degrees about z and lands on the
    // right, so rising indices run clockwise.
    const engine::Quat outward = engine::Quat::Euler(0, 0, -bearing);
    engine::SceneObject& sector = *engine::Instantiate(*_soundSourceTemplate, &_soundSourcesRoot->Object());
    sector.GetTransform().SetLocalPosition(engine::Rotate(outward, {0, _radius, 0}));
    sector.GetTransform().SetLocalRotation(outward);
    auto& view = *sector.FindBelow<SoundSourceView>();
    view.KeepDistanceUpright(outward);
    view.SetVisible(false);
    _soundSourceViews.push_back(&view);
  }
  _updatedSoundSourceView.resize(count);
}

// The HUD returns after a screen: what was heard before that would look new.
void SoundVisualizationView::OnEnable() {
  for (const auto& view : _soundSourceViews) view->SetVisible(false);
}

// Needs the position and direction that FinalizeAddingEvents stores, and the sectors from
// OnCreate. The height of the sound is dropped, so only its horizontal direction counts.
size_t SoundVisualizationView::CalculateSectorIndex(engine::Vec3 position) const {
  const engine::Vec3 way = position - _ownerPosition;
  const engine::Vec3 direction = engine::NormalizeOrZero(engine::Vec3{way.x, 0, way.z});
  float bearing = engine::SignedAngle(_ownerForward, direction, engine::Vec3::Up());
  if (bearing < 0) bearing += 360;
  // Half a sector is added so that sector 0 is centred on straight ahead. With 24 sectors of 15
  // degrees, a bearing of 355 gives 362.5 / 15, cut to 24, which the remainder turns into 0.
  return static_cast<size_t>((bearing + _sectorSize / 2) / _sectorSize) % _soundSourceViews.size();
}

void SoundVisualizationView::FinalizeAddingEvents(engine::Vec3 ownerPosition, engine::Vec3 ownerDirection) {
  _ownerPosition = ownerPosition;
  _ownerForward = engine::NormalizeOrZero(ownerDirection);
  // The flags hold for one frame. ShowNewSounds sets them and MoveOldSounds reads them, so the two
  // calls can't be swapped.
  std::fill(_updatedSoundSourceView.begin(), _updatedSoundSourceView.end(), false);
  ShowNewSounds();
  MoveOldSounds();
}

// Returns the sector that shows a sound of the same source, or null.
SoundSourceView* SoundVisualizationView::FindSector(const battle::SoundEventData& soundEventData) const {
  const auto sector = std::ranges::find_if(_soundSourceViews, [&](const auto& view) {
    const battle::SoundEventData& shown = view->SoundEventData();
    if (!view->IsVisible() || !shown.IsValid()) return false;
    // Sounds with an owner match by the owner alone, so a later sound of the same owner counts as
    // the same source. One without an owner has to equal the shown sound.
    return soundEventData.HasOwner() ? shown.OwnerId == soundEventData.OwnerId : shown == soundEventData;
  });
  return sector == _soundSourceViews.end() ? nullptr : sector->Get();
}

void SoundVisualizationView::ShowNewSounds() {
  for (const battle::SoundEventData& soundEvent : _soundEvents) {
    const size_t index = CalculateSectorIndex(soundEvent.Position);
    SoundSourceView& target = *_soundSourceViews[index];
    const battle::SoundEventData& shown = target.SoundEventData();
    // A louder sound keeps its sector: shown at -20, it stays when one of -30 arrives. An equally
    // loud one gets through.
    if (shown.IsValid() && target.IsVisible() && shown.PowerLevel > soundEvent.PowerLevel) continue;
    // Keeps one source from lighting two sectors. The search runs before the target takes the
    // sound, or it could find the target itself and leave the former sector lit.
    if (SoundSourceView* former = FindSector(soundEvent); former && former != &target) former->ClearSound();
    target.UpdateWith(soundEvent);
    target.UpdateDistance(_ownerPosition);
    _updatedSoundSourceView[index] = true;
  }
}

// Moves sounds that have ended to other sectors as the player turns, so that they keep their place in the world.
void SoundVisualizationView::MoveOldSounds() {
  for (size_t i = 0; i < _soundSourceViews.size(); ++i) {
    SoundSourceView& view = *_soundSourceViews[i];
    // Also skips sectors that a sound was moved to earlier in this loop, so that no sound is moved
    // twice.
    if (_updatedSoundSourceView[i] || !view.IsVisible() || !view.SoundEventData().IsValid()) continue;
    const size_t index = CalculateSectorIndex(view.SoundEventData().Position);
    SoundSourceView& target = *_soundSourceViews[index];
    // A sound of this frame gives way to a moved one only if it isn't louder; otherwise the older
    // sound stays where it is.
    if (index == i ||
        (_updatedSoundSourceView[index] && target.SoundEventData().PowerLevel > view.SoundEventData().PowerLevel))
      continue;
    target.CopyFromWithPowerDownscale(view);
    target.UpdateDistance(_ownerPosition);
    _updatedSoundSourceView[index] = true;
    view.ClearSound();
  }
}

void SoundVisualizationView::UpdateViews() const {
  for (const auto& view : _soundSourceViews) view->UpdateView();
}

void SoundVisualizationController::Describe(engine::TypeBuilder<SoundVisualizationController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &SoundVisualizationController::_view);
  t.Field("_soundEventsUpdateFrequency", &SoundVisualizationController::_soundEventsUpdateFrequency);
  t.Field("_minSoundLevelToHearInDb", &SoundVisualizationController::_minSoundLevelToHearInDb);
  t.Field("_sensitivity", &SoundVisualizationController::_sensitivity);
  t.Field("_ignoreCategories", &SoundVisualizationController::_ignoreCategories);
}

void SoundVisualizationController::InitializeFrom(const battle::ISoundVisualizationDataProvider& dataProvider) {
  static const engine::Logger kLog = engine::Logger::Get("SoundVisualizationController");
  _dataProvider = &dataProvider;
  _soundEventsOwner.InitializeFrom(_minSoundLevelToHearInDb, _sensitivity, kLog, _ignoreCategories);
}

void SoundVisualizationController::OnUpdate() {
  if (!_dataProvider) return;
  const uint64_t frame = engine::FrameClock::Get().FrameNumber();
  const battle::ISoundSystem& soundSystem = battle::SoundSystem::Instance();
  // With a frequency of 10 and a look at frame 100, the next look is at frame 111. The frame is
  // noted even when nothing has changed.
  if (frame > _lastUpdateFrame + static_cast<uint64_t>(_soundEventsUpdateFrequency)) {
    _lastUpdateFrame = frame;
    if (soundSystem.HasChanges(_soundEventsOwner)) {
      _soundEventsOwner.CleanUpSoundEvents();
      _soundEventsOwner.OwnerId = _dataProvider->GetOwnerId();
      _soundEventsOwner.OwnerPosition = _dataProvider->GetOwnerPosition();
      _soundEventsOwner.OwnerRotation = _dataProvider->GetOwnerRotation();
      soundSystem.Visit(_soundEventsOwner);
    }
  }
  SoundVisualizationView& view = View();
  view.StartAddEvents();
  for (const auto& [ownerId, collection] : _soundEventsOwner.SoundEvents())
    for (const battle::SoundEventData& soundEvent : collection->SoundEvents()) view.AddSoundEvent(soundEvent);
  // Read anew in each frame, not just when events are collected, so that sounds change sectors as
  // soon as the player turns.
  view.FinalizeAddingEvents(_dataProvider->GetOwnerPosition(), engine::ForwardOf(_dataProvider->GetOwnerRotation()));
  view.UpdateViews();
}

}  // namespace ui
