#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/scene/SceneObject.h"

// Functions for loading scenes, and for finding objects in them.

namespace engine {

// Single replaces all loaded scenes, except kept objects; Additive adds one.
enum class SceneMode : uint8_t { Single, Additive };

// A loaded scene: the root objects from its file, and those that were added later.
class Scene {
 public:
  const std::string& Path() const { return _path; }  // "Maps/Harbour.scene"
  const std::string& Name() const { return _name; }  // "Harbour"
  size_t RootCount() const { return _roots.size(); }
  SceneObject& Root(size_t place) const { return *_roots[place]; }

 private:
  friend class SceneHost;
  friend class SceneObject;

  std::string _path;
  std::string _name;
  std::vector<std::unique_ptr<SceneObject>> _roots;
  AnyAssetRef _file;  // keeps the assets that its objects use
};

// A scene that is being loaded; by default none. Copies refer to the same load, and destroying them doesn't end it.
class SceneLoad {
 public:
  float Progress() const;  // 0.9 when only the activation is missing, 1 when the load is done
  bool IsDone() const;     // true when the scene is active, and after a failure
  bool HasFailed() const;
  void AllowActivation();

 private:
  friend class SceneHost;
  struct State;
  std::shared_ptr<State> _state;
};

// Loads the scene file and its assets in the background, and activates the scene in step 1 of a later frame; with
// holdActivation only after it was allowed. For Single, first destroys the objects of the old scenes and resets the
// scene clock. If the file can't be loaded, the old scenes stay.
SceneLoad LoadScene(std::string_view path, SceneMode mode, bool holdActivation = false);

std::vector<Scene*> LoadedScenes();  // in the order of their activation
// The scene that gets new root objects: the last one loaded as Single.
Scene& ActiveScene();
// Keeps the root and all objects below when scenes are replaced.
void KeepAcrossLoads(SceneObject& root);
// Frees assets that aren't in use.
void UnloadUnusedAssets();

// Search all loaded scenes in their order, depth first. Objects below headless ones are skipped, unless `withHeadless`
// is set.
SceneObject* FindObject(std::string_view name);        // only finds active objects
SceneObject* FindObjectWithTag(std::string_view tag);  // only finds active objects
void* FindPartInScenes(const TypeInfo& type, Search search, bool withHeadless);
std::vector<void*> FindPartsInScenes(const TypeInfo& type, Search search, bool withHeadless);
template <class T>
T* FindInScenes(Search search = Search::Active, bool withHeadless = false) {
  return static_cast<T*>(FindPartInScenes(T::StaticType(), search, withHeadless));
}
template <class T>
std::vector<T*> FindAllInScenes(Search search = Search::Active, bool withHeadless = false) {
  std::vector<T*> found;
  for (void* part : FindPartsInScenes(T::StaticType(), search, withHeadless)) found.push_back(static_cast<T*>(part));
  return found;
}
// The roots of all scenes. Kept objects come last.
std::vector<SceneObject*> AllRoots();

// Whether the process is about to end, see Component::OnQuit.
bool IsQuitting();

}  // namespace engine
