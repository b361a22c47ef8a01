#pragma once

// How many pixels are drawn for each one shown, along both axes. While native scale is forced, what is set waits.
namespace battle::RenderPipelineHelper {

void SetRenderScale(float value);
float GetRenderScale();
// Texts are sharp only at the screen's own resolution.
void ForceNativeRenderScale(bool enable);

}  // namespace battle::RenderPipelineHelper
