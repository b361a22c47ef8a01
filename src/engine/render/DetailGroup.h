#pragma once

#include <vector>

#include "engine/render/Renderer.h"
#include "engine/scene/Component.h"

namespace engine {

struct DetailLevel {
  ENGINE_RECORD(DetailLevel)
  float screenHeight = 0;  // the minimum part of the picture's height that the object has to cover
  std::vector<Ref<Renderer>> renderers;
};

// Shows an object with fewer details the smaller it appears, and hides it below the last level's height. Each camera
// chooses its own level; the height is multiplied by the quality level's detail bias.
class DetailGroup final : public Component {
 public:
  ENGINE_TYPE(DetailGroup)

  // The levels, starting with the finest.
  const std::vector<DetailLevel>& Levels() const { return _levels; }
  void SetLevels(std::vector<DetailLevel> levels) { _levels = std::move(levels); }
  // The index of the level for an object that covers that part of the height; the number of levels when it is hidden.
  size_t LevelFor(float screenHeight) const;
  // The longest side of the object, in metres of its local space.
  float Size() const { return _size; }

  // Sets the level for the picture that is being drawn.
  void Show(size_t level) const;

  void OnEnable() override;
  void OnDisable() override;

 private:
  std::vector<DetailLevel> _levels;
  float _size = 1;
};

}  // namespace engine
