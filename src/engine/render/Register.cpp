/*
 * Puts the render components and assets into the type registry under one module, and gives the
 * asset service a maker that chooses between the two kinds of texture.
 */
#include "engine/render/Register.h"

#include "engine/assets/AssetService.h"
#include "engine/render/Camera.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/Particles.h"
#include "engine/render/RenderFeature.h"
#include "engine/render/RendererGroup.h"
#include "engine/render/Renderers.h"
#include "engine/render/Sprite.h"
#include "engine/render/StateDrivenCamera.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

void RegisterRenderTypes(TypeRegistry& r) {
  r.Module("render");
  r.Add<Camera>();
  r.Add<Light>();
  r.Add<EnvironmentSettings>();
  r.Add<MeshRenderer>();
  r.Add<SkinnedMeshRenderer>();
  r.Add<LineRenderer>();
  r.Add<TrailRenderer>();
  r.Add<ParticleEmitter>();
  r.Add<DetailGroup>();
  r.Add<RendererGroup>();
  r.Add<VirtualCamera>();
  r.Add<StateDrivenCamera>();
  r.Add<CameraBlends>();
  r.Add<CameraBrain>();
  r.Add<ImpulseSource>();
  r.Add<DollyPath>();
  r.Add<DollyCart>();
  r.Add<OutlineFeature>();
  r.Add<LayerFeature>();
  r.Add<SpriteAtlas>();
}

void AddRenderAssets(AssetService& service) {
  // Only the first byte decides: a file that starts with '{' is read as the JSON of a render
  // texture, and anything else, even an empty file, becomes a Texture. The JSON must therefore
  // have no space or byte order mark before its brace.
  service.AddMaker(Texture::StaticType(), [](const TypeInfo&, AssetFile& file) -> std::shared_ptr<Asset> {
    const std::vector<uint8_t> start = file.First(1);
    if (!start.empty() && start[0] == '{') return std::make_shared<RenderTexture>();
    return std::make_shared<Texture>();
  });
}

}  // namespace engine
