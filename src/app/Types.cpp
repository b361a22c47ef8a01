#include "app/Types.h"

#include "engine/render/Register.h"
#include "engine/scene/Register.h"

namespace app {

void RegisterTypes(engine::TypeRegistry& r) {
  engine::RegisterSceneTypes(r);
  engine::RegisterRenderTypes(r);
}

void AddAssetKinds(engine::AssetService& assets) {
  engine::AddSceneAssets(assets);
  engine::AddRenderAssets(assets);
}

}  // namespace app
