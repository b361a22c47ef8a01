#pragma once

#include <memory>

#include "engine/render/Material.h"

namespace engine {

// For objects that want to change a shared material only for themselves: the first call replaces it by a copy, which is
// also stored in `own`. Makes a new material if there is none.
inline Material& OwnMaterial(AssetRef<Material>& material, std::shared_ptr<Material>& own) {
  if (!own || own.get() != material.Get()) {
    own = std::make_shared<Material>();
    if (material) own->CopyFrom(*material);
    material = AssetRef<Material>(own);
  }
  return *own;
}

}  // namespace engine
