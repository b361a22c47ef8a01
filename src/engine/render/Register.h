#pragma once

namespace engine {

class AssetService;
class TypeRegistry;

void RegisterRenderTypes(TypeRegistry& r);
// Enables the service to distinguish render textures from pictures.
void AddRenderAssets(AssetService& service);

}  // namespace engine
