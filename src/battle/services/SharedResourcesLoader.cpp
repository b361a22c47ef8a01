/*
 * Answers from the handles it has kept, or loads the template, waits for it and keeps its handle.
 */
#include "battle/services/SharedResourcesLoader.h"

#include "engine/base/Error.h"

namespace battle {

engine::Task<engine::AssetRef<engine::Template>> SharedResourcesLoader::GetOrLoad(std::string key) {
  if (const auto* known = _operationHandles.Find(key)) co_return known->Result();
  auto handle = engine::Load<engine::Template>(key);
  co_await handle.Finished();
  // Nothing has been stored at this point, so a failed key isn't remembered.
  if (!handle.IsSucceeded()) throw engine::Error("Failed to load " + key);
  engine::AssetRef<engine::Template> loaded = handle.Result();
  _operationHandles.Set(std::move(key), std::move(handle));
  co_return loaded;
}

}  // namespace battle
