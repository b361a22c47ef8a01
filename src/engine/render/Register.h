#pragma once

namespace engine {

class AssetService;
class TypeRegistry;

void RegisterRenderTypes(TypeRegistry& r);
// Teaches the service to tell render textures from pictures.
void AddRenderAssets(AssetService& service);

}  // namespace engine
