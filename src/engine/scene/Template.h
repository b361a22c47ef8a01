#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <unordered_map>

#include "engine/assets/AssetService.h"
#include "engine/math/Types.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class TreeBuilder;

// A loaded template file: a complete but inactive prototype. Its components can be read like others, but only
// Instantiate makes objects that run.
class Template final : public Asset {
 public:
  ENGINE_TYPE(Template)
  Template();
  ~Template() override;

  // The id that the prototype and all copies have.
  int32_t Id() const { return _root->TemplateId(); }
  SceneObject& Root() const { return *_root; }
  // The object or component with that id in the file; "ok/label" means an id in a nested template.
  RefTarget* FindId(std::string_view id) const;
  const std::unordered_map<std::string, AnyRef>& Ids() const { return _ids; }

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;

 private:
  std::unique_ptr<TreeBuilder> _build;  // only set while the template is loaded
  std::unique_ptr<SceneObject> _root;
  std::unordered_map<std::string, AnyRef> _ids;
};

// The pose of a copy.
class Place {
 public:
  static const Place Local;  // the source's local pose, relative to the new parent
  static const Place World;  // the source's pose in the world
  Place(const Pose& world) : _kind(Kind::Given), _pose(world) {}

 private:
  friend SceneObject* Instantiate(const SceneObject& source, SceneObject* parent, const Place& place,
                                  const Prepare& prepare);
  enum class Kind : uint8_t { Local, World, Given };
  explicit Place(Kind kind) : _kind(kind) {}

  Kind _kind;
  Pose _pose;
};

inline const Place Place::Local(Kind::Local);
inline const Place Place::World(Kind::World);

// Copies an object with all objects below: a prototype, or an active object with its current field values. Described
// fields are copied, others start with their constructor's values; references inside the tree refer to the copy. The
// copy has the source's name and active flag, and becomes the last child of the parent, or a root of the active scene.
// `prepare` is called with the copy when its fields are set, before OnCreate. Returns null when a component's
// OnFieldsSet throws.
SceneObject* Instantiate(const SceneObject& source, SceneObject* parent = nullptr, const Place& place = Place::Local,
                         const Prepare& prepare = {});
inline SceneObject* Instantiate(const Template& source, SceneObject* parent = nullptr,
                                const Place& place = Place::Local, const Prepare& prepare = {}) {
  return Instantiate(source.Root(), parent, place, prepare);
}
// Makes a copy that keeps the template loaded until the copy's end.
SceneObject* Instantiate(const AssetRef<Template>& source, SceneObject* parent, const Place& place,
                         const Prepare& prepare = {});
// Copies the component's object, and returns the matching component of the copy.
Component* InstantiateComponent(const Component& source, SceneObject* parent, const Place& place,
                                const Prepare& prepare);
template <class T>
requires std::is_base_of_v<Component, T> T* Instantiate(const T& source, SceneObject* parent = nullptr,
                                                        const Place& place = Place::Local,
                                                        const Prepare& prepare = {}) {
  return static_cast<T*>(InstantiateComponent(source, parent, place, prepare));
}

struct InstanceResult {
  bool succeeded = false;
  Ref<SceneObject> object;
};

// An instance that is being loaded. If this object is destroyed before its result was read, the instance is dropped.
class InstanceLoad {
 public:
  InstanceLoad() = default;
  InstanceLoad(InstanceLoad&&) noexcept = default;
  InstanceLoad& operator=(InstanceLoad&&) noexcept = default;

  bool IsDone() const;
  // Passes the object on to the caller, who has to end it with ReleaseInstance. Destroying this handle doesn't.
  InstanceResult Result() const;
  // Calls f in step 1 of a later frame. If the receiver is destroyed before, releases the instance instead.
  void OnDone(const RefTarget* receiver, std::function<void(InstanceResult)> f);

 private:
  friend class SceneHost;
  struct State;
  std::shared_ptr<State> _state;
};

// Loads a template and makes an instance of it, which keeps the template loaded until ReleaseInstance. Fails when the
// parent was destroyed meanwhile.
[[nodiscard]] InstanceLoad InstantiateAsync(std::string_view address, Ref<SceneObject> parent = {},
                                            const Place& place = Place::Local);
// Destroys an instance of InstantiateAsync. False, without changes, for any other object and for null.
bool ReleaseInstance(Ref<SceneObject> instance);

}  // namespace engine
