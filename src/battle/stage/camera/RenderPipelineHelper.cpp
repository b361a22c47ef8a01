/*
 * Reads and writes the render scale of the current renderer, and parks the wanted value in
 * _cachedRenderScale while scale 1 is forced. With 0.8 set, forcing parks 0.8; setting 0.5 then
 * changes only the parked value, and the end of forcing applies 0.5.
 */
#include "battle/stage/camera/RenderPipelineHelper.h"

#include <optional>
#include <utility>

#include "engine/render/IRenderer.h"

namespace battle::RenderPipelineHelper {

namespace {

std::optional<float> _cachedRenderScale;  // the scale to return to; set while the native scale is forced

float& CurrentScale() {
  return engine::IRenderer::Current().Quality().renderScale;
}

}  // namespace

void SetRenderScale(float value) {
  (_cachedRenderScale ? *_cachedRenderScale : CurrentScale()) = value;
}

float GetRenderScale() {
  return _cachedRenderScale.value_or(CurrentScale());
}

void ForceNativeRenderScale(bool enable) {
  if (enable) {
    // A repeated call must not park the forced 1 in place of the wanted scale.
    if (!_cachedRenderScale) _cachedRenderScale = CurrentScale();
    CurrentScale() = 1;
  } else if (_cachedRenderScale) {
    CurrentScale() = *std::exchange(_cachedRenderScale, std::nullopt);
  }
}

}  // namespace battle::RenderPipelineHelper
