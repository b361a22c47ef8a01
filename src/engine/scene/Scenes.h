#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/scene/SceneObject.h"

// Loading scenes, and finding what is in them.

namespace engine {

// Single replaces all loaded scenes, but for kept objects; Additive adds one.
enum class SceneMode : uint8_t { Single, Additive };

// A loaded scene: the roots of its file, and what was made there since.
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
  AnyAssetRef _file;  // keeps what its objects refer to
};

// A scene that is on its way; by default none. Copies are the same load; letting go of them ends nothing.
class SceneLoad {
 public:
  float Progress() const;  // exactly 0.9 when only the activation is left, then 1
  bool IsDone() const;     // it is loaded and active, or failed
  bool HasFailed() const;
  void AllowActivation();

 private:
  friend class SceneHost;
  struct State;
  std::shared_ptr<State> _state;
};

// Reads the scene file and what it refers to in the background; the scene comes up in step 1 of a later frame, held
// loads once they are allowed to. For a Single load, everything of the old scenes is destroyed just before, and the
// scene clock starts anew. When the file can't be loaded, nothing is unloaded.
SceneLoad LoadScene(std::string_view path, SceneMode mode, bool holdActivation = false);

std::vector<Scene*> LoadedScenes();  // in the order of their activation
// The one that new roots go to: the last one loaded as Single.
Scene& ActiveScene();
// The root and all below outlive the replacement of scenes.
void KeepAcrossLoads(SceneObject& root);
// Frees assets that nobody holds.
void UnloadUnusedAssets();

// In all loaded scenes, in their order, then depth first. What lies below headless objects is left out unless asked
// for.
SceneObject* FindObject(std::string_view name);        // active ones only
SceneObject* FindObjectWithTag(std::string_view tag);  // the same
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
// The roots of all scenes, those of kept objects last.
std::vector<SceneObject*> AllRoots();

// The process is about to end, see Component::OnQuit.
bool IsQuitting();

}  // namespace engine
