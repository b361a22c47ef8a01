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

// The objects that a search visits. `Active` skips inactive objects, with everything below.
enum class Search : uint8_t { All, Active };

// A node in the tree of a scene, with a name, a pose and components. An object is owned by its parent, or as a root by
// its scene; use a Ref to refer to it. CreateObject, Instantiate (Template.h) and scenes make objects.
//
// An object is active in the hierarchy when it and all its parents are active. Only then do its components run.
class SceneObject final : public RefTarget {
 public:
  ENGINE_TYPE(SceneObject)
  ~SceneObject() override;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  const std::string& Tag() const { return _tag; }  // "MainCamera", "EditorOnly" or a tag of the game
  void SetTag(std::string tag) { _tag = std::move(tag); }
  int Layer() const { return _layer; }  // 0 to 31, see Project.h
  // Invalid layers are refused, such as the -1 for an unknown layer's name.
  void SetLayer(int layer);
  // The path "Map/Door/Handle", for messages.
  std::string Path() const;

  int32_t InstanceId() const { return _instanceId; }  // unique during this run of the program
  // The same for the prototype and all copies of one template, 0 for other objects: a key for data that is calculated
  // once for all copies.
  int32_t TemplateId() const { return _templateId; }
  // The scene to which the object belongs; null in prototypes.
  Scene* GetScene() const;
  bool IsPrototype() const { return !GetScene(); }

  // --- The tree

  SceneObject* Parent() const { return _parent; }  // null for roots
  size_t ChildCount() const { return _children.size(); }
  SceneObject& Child(size_t place) const { return *_children[place]; }
  bool IsBelow(const SceneObject& other) const;  // also true for the object itself
  // Makes the object the last child of a parent; null makes it a root. With keepWorld it keeps its pose in the world,
  // otherwise its local pose. Does nothing for the same parent. Refuses a parent that is below the object.
  void SetParent(SceneObject* parent, bool keepWorld = true);
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t place);  // moves it to the last place if the index is too large
  void SetFirstSibling() { SetSiblingIndex(0); }
  void SetLastSibling() { SetSiblingIndex(SIZE_MAX); }

  bool IsActiveSelf() const { return _isActiveSelf; }
  bool IsActiveInHierarchy() const { return _isActive; }
  // Calls the callbacks before it returns: deactivating and activating restarts the object.
  void SetActive(bool active);

  // Objects below a headless one aren't drawn, their animators ignore visibility, and searches over all scenes skip
  // them: for the worlds of a server inside a client's process.
  void SetHeadless(bool headless) { _isHeadless = headless; }
  bool IsHeadlessSelf() const { return _isHeadless; }
  bool IsHeadless() const;  // the object or one of its parents is headless

  // --- Components

  Transform& GetTransform() const { return *_transform; }
  std::span<const std::unique_ptr<Component>> Components() const { return _components; }
  // On an active object, calls OnCreate and OnEnable before it returns.
  template <class T>
  T& AddComponent() {
    return static_cast<T&>(AddComponent(T::StaticType()));
  }
  Component& AddComponent(const TypeInfo& type);

  // Find the first component by class or interface, or null: on this object; on it or the nearest parent that has one;
  // on it or an object below, depth first.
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
  // Find all such components, in the same order.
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
  // The same for types that are only known at run time: they pass on the part of the component with that type.
  void ForParts(const TypeInfo& type, const std::function<void(void*)>& f) const;
  void ForPartsBelow(const TypeInfo& type, Search search, const std::function<void(void*)>& f) const;
  void* FindPart(const TypeInfo& type) const;
  void* FindPartAbove(const TypeInfo& type, Search search) const;
  void* FindPartBelow(const TypeInfo& type, Search search) const;

  // Finds an object by its exact name, depth first, starting with this one.
  SceneObject* FindChild(std::string_view name) const;
  // Visits this object and all objects below, depth first. When f returns false, skips the objects below. f must not
  // change the tree.
  void Visit(const std::function<bool(SceneObject&)>& f) const;

  // Functions of the object's transform.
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

  // The first component of an object is always its transform.
  Component& Attach(const ComponentClass& type);
  std::unique_ptr<Component> Detach(Component& component);
  // Adds a new object as the last child of the parent, or as a root of the active scene. Doesn't activate it.
  static SceneObject* Add(std::unique_ptr<SceneObject> object, SceneObject* parent);
  void Adopt(std::unique_ptr<SceneObject> child);
  void Drop(size_t child);
  std::unique_ptr<SceneObject> Detach();
  // Activates or deactivates the components, according to the object's flag and its parent.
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
  bool _isDestroyed = false;      // OnDestroy was called on its components
  bool _isAssetInstance = false;  // made by InstantiateAsync
  Scene* _scene = nullptr;        // only set for roots
  SceneObject* _parent = nullptr;
  Transform* _transform = nullptr;
  std::vector<std::unique_ptr<SceneObject>> _children;
  std::vector<std::unique_ptr<Component>> _components;
};

// Makes an active object that only has a transform. Without a parent it is a
// root of the active scene; otherwise it gets the parent's layer. The transform
// may have a class of its own: CreateObject<RectTransform>("Panel", &screen).
SceneObject& CreateObject(std::string name, SceneObject* parent, const TypeInfo& transform);
template <class T = Transform>
SceneObject& CreateObject(std::string name, SceneObject* parent = nullptr) {
  return CreateObject(std::move(name), parent, T::StaticType());
}

// Destroys a scene object or a single component after the late steps of this frame; ignores null. Until then it still
// exists and can be found. A child that a callback moves out of the destroyed tree survives.
void Destroy(RefTarget* target);
// Destroys an object at once: for replacing scenes, and for tests.
void DestroyNow(RefTarget* target);

// Sets the layer of the object and of all objects below, except those on the excluded layer.
void SetLayerRecursively(SceneObject& object, int layer, int excludedLayer = -1);

}  // namespace engine
