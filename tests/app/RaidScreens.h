#pragma once

#include <vector>

#include "core/time/SparseUpdateManager.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/CanvasTree.h"
#include "ui/hud/InGameHudController.h"

namespace app {

inline bool IsInRaid() {
  const auto* hud = engine::FindInScenes<ui::InGameHudController>();
  return hud && hud->IsVisible();
}

// Runs the screens of a running raid without the world around them.
class RaidScreens {
 public:
  RaidScreens() {
    _components = engine::FindObject("InGameView")->FindAllBelow<engine::Component>(engine::Search::Active);
    for (engine::Component* component : _components)
      if (auto* tickable = dynamic_cast<core::ISparseTickable*>(component)) _sparseTickables.push_back(tickable);
    std::erase_if(_components, [](const engine::Component* component) { return !component->IsTicking(); });
  }
  // Does all work of the screens in a frame. Screens that work ten times a second do so in each step.
  void Step() const {
    for (engine::Component* component : _components) component->OnUpdate();
    for (core::ISparseTickable* tickable : _sparseTickables) tickable->SparseTick(0.1f);
    for (engine::Component* component : _components) component->OnLateUpdate();
    for (engine::CanvasTree* tree : engine::CanvasTree::All()) tree->Draw();
  }

 private:
  std::vector<core::ISparseTickable*> _sparseTickables;
  std::vector<engine::Component*> _components;
};

}  // namespace app
