#pragma once

namespace engine {

class AssetService;
class TypeRegistry;

void RegisterSceneTypes(TypeRegistry& r);
// Teaches the service to load settings as the class that their file names.
void AddSceneAssets(AssetService& service);

}  // namespace engine
