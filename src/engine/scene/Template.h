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

// A loaded template file: one prototype, which is built, but never active. Its components can be read like any others;
// only Instantiate makes something that runs.
class Template final : public Asset {
 public:
  ENGINE_TYPE(Template)
  Template();
  ~Template() override;

  // Shared by the prototype and all copies.
  int32_t Id() const { return _root->TemplateId(); }
  SceneObject& Root() const { return *_root; }
  // The object or component that the file calls so; "ok/label" reaches into a nested template.
  RefTarget* FindId(std::string_view id) const;
  const std::unordered_map<std::string, AnyRef>& Ids() const { return _ids; }

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;

 private:
  std::unique_ptr<TreeBuilder> _build;  // while it is loaded
  std::unique_ptr<SceneObject> _root;
  std::unordered_map<std::string, AnyRef> _ids;
};

// Where a copy goes.
class Place {
 public:
  static const Place Local;  // the source's local pose under the parent
  static const Place World;  // the source's world pose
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

// Copies an object and all below it: a prototype, or a live one with its present field values. Described fields are
// copied, everything else starts as constructed; references within the tree point into the copy, those out of it stay.
// The copy has the source's name and active flag and is the last child of the parent, without one a root of the active
// scene. `prepare` is called with the copy when its fields are set, before OnCreate. Null when a component refused its
// fields, see Component::OnFieldsSet.
SceneObject* Instantiate(const SceneObject& source, SceneObject* parent = nullptr, const Place& place = Place::Local,
                         const Prepare& prepare = {});
inline SceneObject* Instantiate(const Template& source, SceneObject* parent = nullptr,
                                const Place& place = Place::Local, const Prepare& prepare = {}) {
  return Instantiate(source.Root(), parent, place, prepare);
}
// An instance that keeps the template loaded until its own end.
SceneObject* Instantiate(const AssetRef<Template>& source, SceneObject* parent, const Place& place,
                         const Prepare& prepare = {});
// Copies the component's object and gives the matching component of the copy.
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

// An instance that is on its way. When this goes before anybody has read the result, it is dropped.
class InstanceLoad {
 public:
  InstanceLoad() = default;
  InstanceLoad(InstanceLoad&&) noexcept = default;
  InstanceLoad& operator=(InstanceLoad&&) noexcept = default;

  bool IsDone() const;
  // The object belongs to whoever reads this: ReleaseInstance ends it, not the end of this handle.
  InstanceResult Result() const;
  // Calls f in step 1 of a later frame; never for a receiver that is dead by then: the instance is released instead.
  void OnDone(const RefTarget* receiver, std::function<void(InstanceResult)> f);

 private:
  friend class SceneHost;
  struct State;
  std::shared_ptr<State> _state;
};

// Loads the template of that address and makes an instance of it, which keeps the template loaded until
// ReleaseInstance. A parent that is dead by then fails it.
[[nodiscard]] InstanceLoad InstantiateAsync(std::string_view address, Ref<SceneObject> parent = {},
                                            const Place& place = Place::Local);
// Destroys an instance that InstantiateAsync made. False, and nothing done, for any other object and for none.
bool ReleaseInstance(Ref<SceneObject> instance);

}  // namespace engine
