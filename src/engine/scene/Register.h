#pragma once

namespace engine {

class AssetService;
class TypeRegistry;

void RegisterSceneTypes(TypeRegistry& r);
// Enables the service to load settings files as the class that they name.
void AddSceneAssets(AssetService& service);

}  // namespace engine
