#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"
#include "engine/types/TypeInfo.h"

namespace engine {
class RectTransform;
}

namespace ui {

// For what needs a certain width: where the parent is narrower, its object is shown smaller, and still fills the
// parent. Where it would become too small to be read, its parts lie in other places that need less width. On very wide
// screens it can stay together in the middle.
class FitToWidth final : public engine::Component {
 public:
  ENGINE_TYPE(FitToWidth)

  struct NarrowPlace {
    ENGINE_RECORD(NarrowPlace)
    engine::Ref<engine::RectTransform> Part;
    engine::Vec2 Position;
    engine::Vec2 Size;
    bool IsLeftOut = false;
  };

  void OnEnable() override { Fit(); }
  void OnRectChanged() override { Fit(); }

 private:
  void Fit();
  void MoveParts();

  float _width = 1920;
  float _largestWidth = 0;   // 0: as wide as the parent
  float _smallestScale = 0;  // that can be read
  float _narrowWidth = 1920;
  std::vector<NarrowPlace> _narrowPlaces;  // while it is narrow, the places that the parts have else
  bool _isNarrow = false;
};

}  // namespace ui
