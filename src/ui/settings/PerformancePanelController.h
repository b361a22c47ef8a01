#pragma once

#include "engine/scope/EntryPoints.h"

namespace battle {
class PerformanceManager;
class PhotoStudioManager;
}  // namespace battle
namespace engine {
class World;
}

namespace ui {

// Writes a raid's measurements to the debug overlay, once a frame.
class PerformancePanelController final : public engine::ITickable {
 public:
  explicit PerformancePanelController(const battle::PerformanceManager& performanceManager)
      : _performanceManager(performanceManager) {}
  void Tick() override;

 private:
  const battle::PerformanceManager& _performanceManager;
};

// Writes the shelter's measurements to the debug overlay, once in 10 frames.
class ShelterPerformancePanelController final : public engine::ITickable {
 public:
  // `world` is the client's.
  ShelterPerformancePanelController(engine::World& world, const battle::PhotoStudioManager& photoStudioManager);
  void Tick() override;

 private:
  engine::World& _world;
  const battle::PhotoStudioManager& _photoStudioManager;
  int _frames = 0;
};

}  // namespace ui
