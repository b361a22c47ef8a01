#pragma once

// Rendered pixels for each pixel of the screen, along each axis. While native scale is forced, new values wait.
namespace battle::RenderPipelineHelper {

void SetRenderScale(float value);
float GetRenderScale();
// Forces scale 1, for example for sharp texts.
void ForceNativeRenderScale(bool enable);

}  // namespace battle::RenderPipelineHelper
