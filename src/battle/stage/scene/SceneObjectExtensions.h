#pragma once

#include <functional>
#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Renderer;
}

namespace battle {

// Questions to a scene object and all below it.
namespace SceneObjectExtensions {

// A box in the world around the object's place and all that its active parts show.
engine::Aabb CalculateRenderBounds(const engine::SceneObject& object);
// The same for meshes alone, as if the object stood upright: seen from its place, whatever its rotation.
engine::Aabb CalculateRenderLocalBounds(engine::SceneObject& object);

bool AnyLayerIsEmptyRecursively(const engine::SceneObject& object);  // on layer 0

// The object with a canvas that is furthest above this one; null when there is none above it.
engine::SceneObject* FindRootCanvas(const engine::SceneObject& object);

struct SearchSettings {
  bool IncludeInactive = false;  // else nothing below an inactive object is found
  bool SkipEditorOnly = false;   // objects that only serve to edit the content, and all below them
};
void VisitParts(engine::SceneObject& object, const engine::TypeInfo& type, const SearchSettings& settings,
                const std::function<void(void*)>& visit);
template <class T>
std::vector<T*> GetComponentsInChildrenExtended(engine::SceneObject& object, const SearchSettings& settings) {
  std::vector<T*> found;
  VisitParts(object, T::StaticType(), settings, [&](void* part) { found.push_back(static_cast<T*>(part)); });
  return found;
}

struct ComponentCount {
  int Count = 0;  // objects that have one
  int EnabledCount = 0;
  int EnabledLodsCount = 0;  // levels of the enabled groups
};
ComponentCount CountComponentRecursively(const engine::SceneObject& root, const engine::TypeInfo& type,
                                         bool skipEditorOnly);
template <class T>
ComponentCount CountComponentRecursively(const engine::SceneObject& root, bool skipEditorOnly) {
  return CountComponentRecursively(root, T::StaticType(), skipEditorOnly);
}
// Groups of levels of detail.
ComponentCount CountLodGroupRecursively(const engine::SceneObject& root, bool skipEditorOnly);

}  // namespace SceneObjectExtensions

namespace RendererExtensions {

// Null has none.
bool HasTransparentMaterial(const engine::Renderer* renderer);

}  // namespace RendererExtensions
}  // namespace battle
