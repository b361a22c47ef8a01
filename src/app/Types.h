#pragma once

namespace engine {
class AssetService;
class TypeRegistry;
}  // namespace engine

namespace app {

// Registers all types that content can name, for the program and the tools that load content. If two types have the
// same id, the order decides which type keeps it.
void RegisterTypes(engine::TypeRegistry& r);
// Adds the asset classes that files can name.
void AddAssetKinds(engine::AssetService& assets);

}  // namespace app
