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

// For content that needs a certain width: if the parent is narrower, the object is scaled down, and still fills the
// parent. If the content would become too small to read, its parts move to other places that need less width. On very
// wide screens, the content can stay together in the middle.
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
  float _smallestScale = 0;  // the smallest scale at which the content can be read
  float _narrowWidth = 1920;
  std::vector<NarrowPlace> _narrowPlaces;  // the places of the parts while the parent is too narrow
  bool _isNarrow = false;
};

}  // namespace ui
