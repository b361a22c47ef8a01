/*
 * Copies a tree of objects in two passes. The first makes all objects and components and notes in
 * each original where its copy is; the second copies the fields and uses these notes to lead
 * references to the copies. Instantiate adds such a copy to the scene, places it, reports the set
 * fields, and lets the caller prepare it before the refresh.
 */
#include "engine/scene/TreeCopy.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/ComponentLife.h"
#include "engine/scene/Template.h"

namespace engine {

TreeCopy::TreeCopy(const SceneObject& source) : _root(CopyObject(source)) {
  // Starts only when the whole tree exists, because a field may refer to an object that is copied
  // later than its owner.
  for (const SceneObject* object : _originals) {
    for (const auto& original : object->_components) {
      const auto* copy = static_cast<const Component*>(original->_copy);
      const ComponentClass& type = *original->_class;
      type.fields.Copy(type.Start(*copy), type.Start(*original), CopyOf);
    }
  }
}

// The notes lie in the originals themselves, so two copies of the same source must not be in
// progress at once: the first to end would clear the notes of the other.
TreeCopy::~TreeCopy() {
  for (const SceneObject* object : _originals) {
    const_cast<SceneObject*>(object)->_copy = nullptr;
    for (const auto& component : object->_components) component->_copy = nullptr;
  }
}

std::unique_ptr<SceneObject> TreeCopy::CopyObject(const SceneObject& source) {
  std::unique_ptr<SceneObject> copy(new SceneObject(source._name));
  copy->_tag = source._tag;
  copy->_templateId = source._templateId;
  copy->_layer = source._layer;
  copy->_isActiveSelf = source._isActiveSelf;
  copy->_isHeadless = source._isHeadless;
  const_cast<SceneObject&>(source)._copy = copy.get();
  _originals.push_back(&source);

  copy->_components.reserve(source._components.size());
  for (const auto& original : source._components) {
    Component& component = copy->Attach(*original->_class);
    component._isEnabled = original->_isEnabled;
    component._isTicking = original->_isTicking;
    original->_copy = &component;
  }
  copy->_children.reserve(source._children.size());
  for (const auto& child : source._children) copy->Adopt(CopyObject(*child));
  return copy;
}

// Stops at the first component that fails and leaves removing this object to the caller. Failing
// children are dropped here; the index then stays, as the next child has moved into the gap.
bool TellFieldsSet(SceneObject& root) {
  for (const auto& component : root.Components())
    if (!ComponentLife::Call(*component, "OnFieldsSet", [&] { component->OnFieldsSet(); })) return false;
  for (size_t i = 0; i < root.ChildCount();) {
    if (TellFieldsSet(root.Child(i))) {
      ++i;
    } else {
      root.Drop(i);
    }
  }
  return true;
}

// --- Instances

SceneObject* Instantiate(const SceneObject& source, SceneObject* parent, const Place& place, const Prepare& prepare) {
  // Taken from the source, whose place in the world the copy shall keep even below another parent.
  const Pose world = place._kind == Place::Kind::World ? source.GetTransform().WorldPose() : place._pose;
  SceneObject* copy = SceneObject::Add(TreeCopy(source).Take(), parent);
  if (place._kind != Place::Kind::Local) copy->GetTransform().SetPose(world);
  if (!TellFieldsSet(*copy)) {
    DestroyNow(copy);
    return nullptr;
  }
  if (prepare) prepare(*copy);
  copy->Refresh();
  SceneObject::TellChildrenChanged(parent);
  return copy;
}

Component* InstantiateComponent(const Component& source, SceneObject* parent, const Place& place,
                                const Prepare& prepare) {
  const auto isSource = [&](const auto& component) { return component.get() == &source; };
  const auto components = source.Object().Components();
  // Components are copied in order, so the same index finds the counterpart in the copy.
  const auto index = std::ranges::find_if(components, isSource) - components.begin();
  const SceneObject* copy = Instantiate(source.Object(), parent, place, prepare);
  return copy ? copy->Components()[static_cast<size_t>(index)].get() : nullptr;
}

}  // namespace engine
