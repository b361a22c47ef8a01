#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {

class Place;
class Scene;
using Prepare = std::function<void(SceneObject& copy)>;

// Which objects a search looks at. `Active` doesn't look below an inactive object.
enum class Search : uint8_t { All, Active };

// A node of a scene's tree: a name, a place, and components that make something of it. Objects belong to their parent,
// roots to their scene; hold them by Ref. They are made by CreateObject, Instantiate (Template.h) and scenes.
//
// An object is active in the hierarchy when it and all above it are active themselves; only then its components run.
class SceneObject final : public RefTarget {
 public:
  ENGINE_TYPE(SceneObject)
  ~SceneObject() override;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  const std::string& Tag() const { return _tag; }  // "MainCamera", "EditorOnly" or the game's own
  void SetTag(std::string tag) { _tag = std::move(tag); }
  int Layer() const { return _layer; }  // 0 to 31, see Project.h
  // Others than these are refused: an unknown layer's name gives -1.
  void SetLayer(int layer);
  // "Map/Door/Handle", for messages.
  std::string Path() const;

  int32_t InstanceId() const { return _instanceId; }  // of this run, never given again
  // The same for the prototype and all copies of one template, 0 without one: a key for what is worked out once for
  // all.
  int32_t TemplateId() const { return _templateId; }
  // The scene that the tree belongs to; null in prototypes.
  Scene* GetScene() const;
  bool IsPrototype() const { return !GetScene(); }

  // --- The tree

  SceneObject* Parent() const { return _parent; }  // null for roots
  size_t ChildCount() const { return _children.size(); }
  SceneObject& Child(size_t place) const { return *_children[place]; }
  bool IsBelow(const SceneObject& other) const;  // or the same
  // Makes it the last child; null makes it a root. With keepWorld it stays where it is in the world, else its local
  // values stay as they are. The same parent again changes nothing; one below the object itself is refused.
  void SetParent(SceneObject* parent, bool keepWorld = true);
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t place);  // the last place when there are fewer
  void SetFirstSibling() { SetSiblingIndex(0); }
  void SetLastSibling() { SetSiblingIndex(SIZE_MAX); }

  bool IsActiveSelf() const { return _isActiveSelf; }
  bool IsActiveInHierarchy() const { return _isActive; }
  // Callbacks are called before it returns: off and on again restarts the object.
  void SetActive(bool active);

  // Below such an object nothing is drawn, animators don't care whether they are seen, and searches over all scenes
  // pass by: for the worlds of a server that runs within a client.
  void SetHeadless(bool headless) { _isHeadless = headless; }
  bool IsHeadlessSelf() const { return _isHeadless; }
  bool IsHeadless() const;  // it or one above

  // --- Components

  Transform& GetTransform() const { return *_transform; }
  std::span<const std::unique_ptr<Component>> Components() const { return _components; }
  // On an active object, calls OnCreate and OnEnable before it returns.
  template <class T>
  T& AddComponent() {
    return static_cast<T&>(AddComponent(T::StaticType()));
  }
  Component& AddComponent(const TypeInfo& type);

  // The first component by class or interface, null when there is none: on this object; on it or the nearest one above;
  // on it or below, depth first.
  template <class T>
  T* Find() const {
    return static_cast<T*>(FindPart(T::StaticType()));
  }
  template <class T>
  T* FindAbove(Search search = Search::All) const {
    return static_cast<T*>(FindPartAbove(T::StaticType(), search));
  }
  template <class T>
  T* FindBelow(Search search = Search::All) const {
    return static_cast<T*>(FindPartBelow(T::StaticType(), search));
  }
  // All of them, in the same order.
  template <class T>
  std::vector<T*> FindAll() const {
    std::vector<T*> found;
    ForParts(T::StaticType(), [&](void* part) { found.push_back(static_cast<T*>(part)); });
    return found;
  }
  template <class T>
  std::vector<T*> FindAllBelow(Search search = Search::All) const {
    std::vector<T*> found;
    ForPartsBelow(T::StaticType(), search, [&](void* part) { found.push_back(static_cast<T*>(part)); });
    return found;
  }
  // The same for types known at run time: gives the parts that are of the type.
  void ForParts(const TypeInfo& type, const std::function<void(void*)>& f) const;
  void ForPartsBelow(const TypeInfo& type, Search search, const std::function<void(void*)>& f) const;
  void* FindPart(const TypeInfo& type) const;
  void* FindPartAbove(const TypeInfo& type, Search search) const;
  void* FindPartBelow(const TypeInfo& type, Search search) const;

  // By exact name, depth first, this object included.
  SceneObject* FindChild(std::string_view name) const;
  // This object and all below, depth first. Where f answers false, it doesn't look further down. f must not change the
  // tree.
  void Visit(const std::function<bool(SceneObject&)>& f) const;

  // Shortcuts to the transform.
  Vec3 Position() const { return _transform->Position(); }
  Quat Rotation() const { return _transform->Rotation(); }

 private:
  friend class ComponentLife;
  friend class SceneHost;
  friend class Template;
  friend class TreeBuilder;
  friend class TreeCopy;
  friend SceneObject& CreateObject(std::string name, SceneObject* parent, const TypeInfo& transform);
  friend SceneObject* Instantiate(const SceneObject& source, SceneObject* parent, const Place& place,
                                  const Prepare& prepare);
  friend bool TellFieldsSet(SceneObject& root);

  explicit SceneObject(std::string name);

  // The first component of an object is its transform.
  Component& Attach(const ComponentClass& type);
  std::unique_ptr<Component> Detach(Component& component);
  // A new object as the last child of the parent, or as a root of the active scene; doesn't bring it up yet.
  static SceneObject* Add(std::unique_ptr<SceneObject> object, SceneObject* parent);
  void Adopt(std::unique_ptr<SceneObject> child);
  void Drop(size_t child);
  std::unique_ptr<SceneObject> Detach();
  // Brings the components up or down as its flag and its parent say.
  void Refresh();
  static void TellChildrenChanged(SceneObject* parent);
  std::vector<std::unique_ptr<SceneObject>>& Siblings() const;

  std::string _name;
  std::string _tag;
  int32_t _instanceId;
  int32_t _templateId = 0;
  uint8_t _layer = 0;
  bool _isActiveSelf = true;
  bool _isActive = false;
  bool _isHeadless = false;
  bool _isDying = false;          // the root of a tree that is being destroyed
  bool _isDestroyed = false;      // OnDestroy of its components was called
  bool _isAssetInstance = false;  // made by InstantiateAsync
  Scene* _scene = nullptr;        // of roots
  SceneObject* _parent = nullptr;
  Transform* _transform = nullptr;
  std::vector<std::unique_ptr<SceneObject>> _children;
  std::vector<std::unique_ptr<Component>> _components;
};

// A new, active object without components but the transform. Without parent it is a root of the active scene; else it
// starts on the parent's layer. The transform may be of a class of its own: CreateObject<RectTransform>("Panel",
// &screen).
SceneObject& CreateObject(std::string name, SceneObject* parent, const TypeInfo& transform);
template <class T = Transform>
SceneObject& CreateObject(std::string name, SceneObject* parent = nullptr) {
  return CreateObject(std::move(name), parent, T::StaticType());
}

// Ends a scene object or a single component after the late steps of this frame; null is ignored. Until then it lives
// and is found. A child that a callback moves out of the dying tree survives.
void Destroy(RefTarget* target);
// The same at once: for the replacement of scenes and for tests.
void DestroyNow(RefTarget* target);

// The object first, then all below. Those on the excluded layer keep theirs.
void SetLayerRecursively(SceneObject& object, int layer, int excludedLayer = -1);

}  // namespace engine
