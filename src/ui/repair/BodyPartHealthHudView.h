#pragma once

#include <vector>

#include "engine/assets/AssetService.h"
#include "ui/repair/AbstractHealthView.h"

namespace engine {
class Image;
}

namespace ui {

class ValueMappedColorPaletteAsset;

// Tints the picture of a body part by its health.
class BodyPartHealthHudView final : public AbstractHealthView {
 public:
  ENGINE_TYPE(BodyPartHealthHudView)

  void UpdateView() override;

  void OnCreate() override;

 private:
  std::vector<engine::Ref<engine::Image>> _images;
  engine::AssetRef<ValueMappedColorPaletteAsset> _palette;  // by the number of the status
  Status _lastStateUpdate = Status::Invalid;
};

}  // namespace ui
