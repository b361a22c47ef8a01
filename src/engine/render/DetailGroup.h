#pragma once

#include <vector>

#include "engine/render/Renderer.h"
#include "engine/scene/Component.h"

namespace engine {

struct DetailLevel {
  ENGINE_RECORD(DetailLevel)
  float screenHeight = 0;  // the least part of the picture's height that the object has to cover
  std::vector<Ref<Renderer>> renderers;
};

// Shows an object by other renderers the smaller it appears, and by none below the last level's height. Each camera
// chooses for itself; the quality level's detail bias multiplies the height.
class DetailGroup final : public Component {
 public:
  ENGINE_TYPE(DetailGroup)

  // The finest first.
  const std::vector<DetailLevel>& Levels() const { return _levels; }
  void SetLevels(std::vector<DetailLevel> levels) { _levels = std::move(levels); }
  // The place of the level for an object that covers so much of the height; the number of levels for none.
  size_t LevelFor(float screenHeight) const;
  // The largest side of the object, in metres of its own space.
  float Size() const { return _size; }

  // For the picture that is being made.
  void Show(size_t level) const;

  void OnEnable() override;
  void OnDisable() override;

 private:
  std::vector<DetailLevel> _levels;
  float _size = 1;
};

}  // namespace engine
