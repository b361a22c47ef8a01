#pragma once

namespace engine {
class AssetService;
class TypeRegistry;
}  // namespace engine

namespace app {

// Everything that content can name, in the order that decides which of two types keeps an id: for the program and the
// tools that load content.
void RegisterTypes(engine::TypeRegistry& r);
// The classes of assets that files choose among.
void AddAssetKinds(engine::AssetService& assets);

}  // namespace app
