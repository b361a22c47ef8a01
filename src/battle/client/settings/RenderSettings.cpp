/*
 * Defines three groups of drawing settings, each of which writes its loaded values to one target
 * when applied. The detail bias goes to the renderer and the layer distances to the main camera,
 * both without using the scope; the overall distance goes to the camera manager found in the
 * scope. A missing camera or manager makes Apply do nothing.
 */
#include "battle/client/settings/RenderSettings.h"

#include "battle/stage/camera/CameraManager.h"
#include "engine/log/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/IRenderer.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("ObjectsDrawDistanceSettings");

}

void LodBiasSettings::Describe(engine::TypeBuilder<LodBiasSettings>& t) {
  t.TypeId("LodBiasSettings").Implements<ISettings>();
  t.Field("_lodBias", &LodBiasSettings::_lodBias);
}

bool LodBiasSettings::IsValid() const {
  // The default of -1 fails this test, so a bias that was never loaded isn't applied.
  return _lodBias >= 0.01f;
}

void LodBiasSettings::Apply(engine::Scope*) const {
  // Checked here too, because SettingsManager tests validity only for overrides.
  if (IsValid()) engine::IRenderer::Current().Quality().detailBias = _lodBias;
}

void ObjectsDrawDistanceSettings::LayerSettings::Describe(engine::TypeBuilder<LayerSettings>& t) {
  t.Field("LayerIndex", &LayerSettings::LayerIndex);
  t.Field("MaxDistance", &LayerSettings::MaxDistance);
}

void ObjectsDrawDistanceSettings::Describe(engine::TypeBuilder<ObjectsDrawDistanceSettings>& t) {
  t.TypeId("ObjectsDrawDistanceSettings").Implements<ISettings>();
  t.Field("_layerSettings", &ObjectsDrawDistanceSettings::_layerSettings);
}

void ObjectsDrawDistanceSettings::Apply(engine::Scope*) const {
  engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  // Starts from the camera's present distances, so layers that aren't listed keep theirs. If a
  // layer is listed twice, the last entry wins.
  auto distances = camera->LayerDistances();
  for (const LayerSettings& layer : _layerSettings) {
    if (layer.LayerIndex >= 0 && static_cast<size_t>(layer.LayerIndex) < distances.size()) {
      distances[static_cast<size_t>(layer.LayerIndex)] = layer.MaxDistance;
    } else {
      // A bad index costs only its own entry; the others still take effect.
      kLog.Error("Invalid layer index {LayerIndex}", layer.LayerIndex);
    }
  }
  camera->SetLayerDistances(distances);
}

void CameraRenderDistanceSettings::Describe(engine::TypeBuilder<CameraRenderDistanceSettings>& t) {
  t.TypeId("CameraRenderDistanceSettings").Implements<ISettings>();
  t.Field("_maxDistance", &CameraRenderDistanceSettings::_maxDistance);
}

void CameraRenderDistanceSettings::Apply(engine::Scope* scope) const {
  auto* cameraManager = scope ? scope->TryGet<ICameraManager>() : nullptr;
  if (cameraManager && IsValid()) cameraManager->SetMaxDrawDistance(_maxDistance);
}

}  // namespace battle
