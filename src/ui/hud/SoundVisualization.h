#pragma once

#include <vector>

#include "battle/stage/sound/SoundEventsOwner.h"
#include "engine/scene/Template.h"
#include "ui/controllers/AbstractController.h"

namespace battle {
class ISoundVisualizationDataProvider;
}
namespace engine {
class RectTransform;
}

namespace ui {

class SoundSourceView;

// A ring around the middle of the screen. Its sectors light up in the directions from which the player hears sounds.
class SoundVisualizationView final : public BaseView {
 public:
  ENGINE_TYPE(SoundVisualizationView)

  struct CategoryDescription {
    ENGINE_RECORD(CategoryDescription)
    int32_t Category = 0;
    int32_t Priority = 0;
  };

  // In each frame: first these, in this order, then UpdateViews.
  void StartAddEvents() { _soundEvents.clear(); }
  void AddSoundEvent(const battle::SoundEventData& soundEventData) { _soundEvents.push_back(soundEventData); }
  void FinalizeAddingEvents(engine::Vec3 ownerPosition, engine::Vec3 ownerDirection);
  void UpdateViews() const;

  // 0 is ahead of the player; the others follow clockwise.
  size_t CalculateSectorIndex(engine::Vec3 position) const;

  void OnCreate() override;
  void OnEnable() override;

 private:
  void ShowNewSounds();
  void MoveOldSounds();
  SoundSourceView* FindSector(const battle::SoundEventData& soundEventData) const;

  float _radius = 250;
  float _sectorSize = 15;  // degrees
  std::vector<CategoryDescription> _categories;
  engine::Ref<engine::RectTransform> _soundSourcesRoot;
  engine::AssetRef<engine::Template> _soundSourceTemplate;
  std::vector<battle::SoundEventData> _soundEvents;
  std::vector<engine::Ref<SoundSourceView>> _soundSourceViews;
  std::vector<bool> _updatedSoundSourceView;  // the sectors that have got a sound in this frame
  engine::Vec3 _ownerForward;
  engine::Vec3 _ownerPosition;
};

class SoundVisualizationController final : public GenericController<SoundVisualizationView> {
 public:
  ENGINE_TYPE(SoundVisualizationController)

  // The provider has to be valid until Shutdown.
  void InitializeFrom(const battle::ISoundVisualizationDataProvider& dataProvider);
  void Shutdown() { _dataProvider = nullptr; }

  void OnUpdate() override;

 private:
  int32_t _soundEventsUpdateFrequency = 10;  // frames between two looks
  float _minSoundLevelToHearInDb = -40;
  float _sensitivity = 1;
  std::vector<int32_t> _ignoreCategories;
  battle::SoundEventsOwner _soundEventsOwner;
  const battle::ISoundVisualizationDataProvider* _dataProvider = nullptr;
  uint64_t _lastUpdateFrame = 0;
};

}  // namespace ui
