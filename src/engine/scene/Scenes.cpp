/*
 * Forwards loading, keeping, unloading and quitting to the current SceneHost or AssetService and
 * holds no state of its own. The searches share FindAnywhere, which walks the roots in the order
 * of AllRoots and hands the objects it doesn't skip to a function, whose first non-null result
 * ends the search. Collecting several parts is the same walk with a function that finds nothing.
 */
#include "engine/scene/Scenes.h"

#include "engine/assets/AssetService.h"
#include "engine/scene/SceneHost.h"

namespace engine {

namespace {

// Returns the first part that f finds, looking at all live objects in order.
template <class F>
void* FindAnywhere(Search search, bool withHeadless, F f) {
  void* found = nullptr;
  for (const SceneObject* root : AllRoots()) {
    root->Visit([&](SceneObject& object) {
      // Returning false only skips the objects below, so Visit still goes on to siblings. Testing
      // `found` first keeps a later sibling from overwriting the result.
      if (found || (search == Search::Active && !object.IsActiveInHierarchy())) return false;
      // Skips the headless object itself too, not just what is below it.
      if (object.IsHeadlessSelf() && !withHeadless) return false;
      found = f(object);
      return !found;
    });
    if (found) break;
  }
  return found;
}

}  // namespace

SceneLoad LoadScene(std::string_view path, SceneMode mode, bool holdActivation) {
  return SceneHost::Current().Load(path, mode, holdActivation);
}

std::vector<Scene*> LoadedScenes() {
  return SceneHost::Current().Scenes();
}

Scene& ActiveScene() {
  return SceneHost::Current().ActiveScene();
}

void KeepAcrossLoads(SceneObject& root) {
  SceneHost::Current().Keep(root);
}

void UnloadUnusedAssets() {
  AssetService::Current().Tidy();
}

std::vector<SceneObject*> AllRoots() {
  return SceneHost::Current().Roots();
}

SceneObject* FindObject(std::string_view name) {
  auto hasName = [&](SceneObject& object) -> void* { return object.Name() == name ? &object : nullptr; };
  return static_cast<SceneObject*>(FindAnywhere(Search::Active, false, hasName));
}

SceneObject* FindObjectWithTag(std::string_view tag) {
  auto hasTag = [&](SceneObject& object) -> void* { return object.Tag() == tag ? &object : nullptr; };
  return static_cast<SceneObject*>(FindAnywhere(Search::Active, false, hasTag));
}

void* FindPartInScenes(const TypeInfo& type, Search search, bool withHeadless) {
  return FindAnywhere(search, withHeadless, [&](const SceneObject& object) { return object.FindPart(type); });
}

std::vector<void*> FindPartsInScenes(const TypeInfo& type, Search search, bool withHeadless) {
  std::vector<void*> found;
  FindAnywhere(search, withHeadless, [&](const SceneObject& object) -> void* {
    object.ForParts(type, [&](void* part) { found.push_back(part); });
    // Null means "not found" to FindAnywhere, so the walk goes on through the remaining objects.
    return nullptr;
  });
  return found;
}

bool IsQuitting() {
  return SceneHost::Current().IsQuitting();
}

}  // namespace engine
