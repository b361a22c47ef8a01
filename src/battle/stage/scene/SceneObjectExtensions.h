#pragma once

#include <functional>
#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Renderer;
}

namespace battle {

// Queries about a scene object and all objects below it.
namespace SceneObjectExtensions {

// A box in world space that contains the object's position and all its active renderers.
engine::Aabb CalculateRenderBounds(const engine::SceneObject& object);
// A box for the meshes alone, relative to the object's position, as if the object weren't rotated.
engine::Aabb CalculateRenderLocalBounds(engine::SceneObject& object);

bool AnyLayerIsEmptyRecursively(const engine::SceneObject& object);  // whether any object is on layer 0

// The topmost parent with a canvas; null when there is none.
engine::SceneObject* FindRootCanvas(const engine::SceneObject& object);

struct SearchSettings {
  bool IncludeInactive = false;  // with false, skips inactive objects and all objects below them
  bool SkipEditorOnly = false;   // skips objects that are only used for editing, and all objects below them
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
  int Count = 0;  // objects with such a component
  int EnabledCount = 0;
  int EnabledLodsCount = 0;  // levels of detail in the enabled groups
};
ComponentCount CountComponentRecursively(const engine::SceneObject& root, const engine::TypeInfo& type,
                                         bool skipEditorOnly);
template <class T>
ComponentCount CountComponentRecursively(const engine::SceneObject& root, bool skipEditorOnly) {
  return CountComponentRecursively(root, T::StaticType(), skipEditorOnly);
}
// Counts groups of levels of detail.
ComponentCount CountLodGroupRecursively(const engine::SceneObject& root, bool skipEditorOnly);

}  // namespace SceneObjectExtensions

namespace RendererExtensions {

// False for null.
bool HasTransparentMaterial(const engine::Renderer* renderer);

}  // namespace RendererExtensions
}  // namespace battle
