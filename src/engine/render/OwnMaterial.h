#pragma once

#include <memory>

#include "engine/render/Material.h"

namespace engine {

// For those who hold a shared material and want to change how only they look: the first call replaces it by a copy,
// which is kept in `own` beside it. Without a material they get a new one.
inline Material& OwnMaterial(AssetRef<Material>& material, std::shared_ptr<Material>& own) {
  if (!own || own.get() != material.Get()) {
    own = std::make_shared<Material>();
    if (material) own->CopyFrom(*material);
    material = AssetRef<Material>(own);
  }
  return *own;
}

}  // namespace engine
