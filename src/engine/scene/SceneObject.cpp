/*
 * Maintains the tree of scene objects and the components on them. Each object is owned by its
 * parent's list of children or, for a root, by its scene's list of roots; the pointers back to
 * parent and scene don't own. Methods change these lists first and then let ComponentLife bring
 * components up or down and call them, except for prototypes, which get no callbacks. The searches
 * walk the same lists, depth first.
 */
#include "engine/scene/SceneObject.h"

#include "engine/log/Log.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneHost.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Scene");

int32_t lastInstanceId = 0;

}  // namespace

void SceneObject::Describe(TypeBuilder<SceneObject>& t) {
  t.Nothing();
}

// Ids count up from 1; SceneHost uses them as keys for the templates of instances.
SceneObject::SceneObject(std::string name) : _name(std::move(name)), _instanceId(++lastInstanceId) {}

SceneObject::~SceneObject() {
  if (_isAssetInstance) SceneHost::Current().ForgetInstance(*this);
}

// The order counts: the transform has to be the first component, and the object needs its layer,
// parent and transform fields before Refresh can run callbacks. The parent hears of its new child
// last.
SceneObject& CreateObject(std::string name, SceneObject* parent, const TypeInfo& transform) {
  std::unique_ptr<SceneObject> object(new SceneObject(std::move(name)));
  object->Attach(ComponentClass::Of(transform));
  if (parent) object->SetLayer(parent->Layer());
  SceneObject* created = SceneObject::Add(std::move(object), parent);
  created->GetTransform().OnFieldsSet();
  created->Refresh();
  SceneObject::TellChildrenChanged(parent);
  return *created;
}

void SceneObject::SetLayer(int layer) {
  // Numbers outside 0 to 31 leave the layer as it was.
  if (layer >= 0 && layer < 32) _layer = static_cast<uint8_t>(layer);
}

std::string SceneObject::Path() const {
  return _parent ? _parent->Path() + '/' + _name : _name;
}

Scene* SceneObject::GetScene() const {
  // Only the root's _scene counts; SetParent sets it to null for an object that gets a parent.
  return _parent ? _parent->GetScene() : _scene;
}

bool SceneObject::IsHeadless() const {
  return _isHeadless || (_parent && _parent->IsHeadless());
}

// --- The tree

bool SceneObject::IsBelow(const SceneObject& other) const {
  // The walk begins with the object itself, so an object is below itself. SetParent relies on this
  // to refuse a move into the object's own tree.
  for (const SceneObject* above = this; above; above = above->_parent)
    if (above == &other) return true;
  return false;
}

// A root needs its _scene here. The result changes with _parent and _scene, so callers that move
// an object have to detach it before they set these.
std::vector<std::unique_ptr<SceneObject>>& SceneObject::Siblings() const {
  return _parent ? _parent->_children : _scene->_roots;
}

// Links the transforms along with the objects, so that both trees keep the same shape. Runs no
// callbacks.
void SceneObject::Adopt(std::unique_ptr<SceneObject> child) {
  child->_parent = this;
  child->_transform->_parent = _transform;
  _children.push_back(std::move(child));
}

void SceneObject::Drop(size_t child) {
  _children.erase(_children.begin() + static_cast<ptrdiff_t>(child));
}

SceneObject* SceneObject::Add(std::unique_ptr<SceneObject> object, SceneObject* parent) {
  SceneObject* added = object.get();
  if (parent) {
    parent->Adopt(std::move(object));
  } else {
    added->_scene = &ActiveScene();
    added->_scene->_roots.push_back(std::move(object));
  }
  return added;
}

// Hands over the ownership but leaves _parent and _scene at their old values; the caller sets
// them.
std::unique_ptr<SceneObject> SceneObject::Detach() {
  auto& siblings = Siblings();
  auto place = siblings.begin() + static_cast<ptrdiff_t>(SiblingIndex());
  std::unique_ptr<SceneObject> object = std::move(*place);
  siblings.erase(place);
  return object;
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorld) {
  if (parent == _parent) return;
  // Both have to be prototypes or neither, and a destroyed object stays where it is.
  if (_isDestroyed || (parent && (parent->IsBelow(*this) || parent->IsPrototype() != IsPrototype())))
    return kLog.Error("{Object} can't be moved to {Parent}", Path(), parent ? parent->Path() : "the roots");
  SceneObject* before = _parent;
  // Read before _parent changes: an object that becomes a root stays in the scene of its old tree,
  // even if another one is active.
  Scene* scene = GetScene();
  std::unique_ptr<SceneObject> object = Detach();
  _parent = parent;
  _scene = parent ? nullptr : scene;
  // Siblings now gives the new list, and the object goes to its end.
  Siblings().push_back(std::move(object));
  _transform->MoveTo(parent ? parent->_transform : nullptr, keepWorld);
  if (IsPrototype()) return;

  // The new parent may be active where the old one wasn't, or the other way round.
  Refresh();
  // Collected before the calls, since OnParentChanged may change the tree while it would be
  // walked.
  std::vector<Component*> below;
  Visit([&](SceneObject& each) {
    for (const auto& component : each._components) below.push_back(component.get());
    return true;
  });
  SceneHost::Current().Life().CallAll(below, "OnParentChanged", [](Component& each) { each.OnParentChanged(); });
  TellChildrenChanged(before);
  TellChildrenChanged(parent);
}

void SceneObject::TellChildrenChanged(SceneObject* parent) {
  if (!parent || parent->_isDestroyed || parent->IsPrototype()) return;
  std::vector<Component*> components;
  for (const auto& component : parent->_components) components.push_back(component.get());
  SceneHost::Current().Life().CallAll(components, "OnChildrenChanged",
                                      [](Component& each) { each.OnChildrenChanged(); });
}

size_t SceneObject::SiblingIndex() const {
  const auto& siblings = Siblings();
  auto isThis = [this](const auto& sibling) { return sibling.get() == this; };
  return static_cast<size_t>(std::ranges::find_if(siblings, isThis) - siblings.begin());
}

// Places past the end mean the last one: 99 among four siblings becomes 3. The others keep their
// order: for A B C D, moving A to 2 gives B C A D, and moving D to 1 gives A D B C.
void SceneObject::SetSiblingIndex(size_t place) {
  auto& siblings = Siblings();
  const auto from = siblings.begin() + static_cast<ptrdiff_t>(SiblingIndex());
  const auto to = siblings.begin() + static_cast<ptrdiff_t>(std::min(place, siblings.size() - 1));
  if (from == to) return;
  if (from < to) {
    std::rotate(from, from + 1, to + 1);
  } else {
    std::rotate(to, from, from + 1);
  }
  TellChildrenChanged(_parent);
}

void SceneObject::SetActive(bool active) {
  if (active == _isActiveSelf) return;
  // This is the object's own setting; the searches read _isActive instead.
  _isActiveSelf = active;
  Refresh();
}

void SceneObject::Refresh() {
  if (!IsPrototype()) SceneHost::Current().Life().Refresh(*this);
}

// --- Components

Component& SceneObject::Attach(const ComponentClass& type) {
  std::unique_ptr<Component>& component = _components.emplace_back(type.Create());
  component->_object = this;
  component->_class = &type;
  // The first component is taken as the transform without a check, so its class has to be
  // Transform or derived from it.
  if (!_transform) _transform = static_cast<Transform*>(component.get());
  return *component;
}

Component& SceneObject::AddComponent(const TypeInfo& type) {
  Component& component = Attach(ComponentClass::Of(type));
  // On an inactive object the component is only attached, without a call to ComponentLife.
  if (_isActive) SceneHost::Current().Life().Added(component);
  return component;
}

// The component has to be on this object, as the result of the search is used unchecked. The
// caller gets the ownership.
std::unique_ptr<Component> SceneObject::Detach(Component& component) {
  auto place = std::ranges::find_if(_components, [&](const auto& each) { return each.get() == &component; });
  std::unique_ptr<Component> owned = std::move(*place);
  _components.erase(place);
  return owned;
}

// The callback must not add or remove components of this object, because that would invalidate the
// loop.
void SceneObject::ForParts(const TypeInfo& type, const std::function<void(void*)>& f) const {
  for (const auto& component : _components)
    if (void* part = detail::PartOf(component.get(), type)) f(part);
}

void SceneObject::ForPartsBelow(const TypeInfo& type, Search search, const std::function<void(void*)>& f) const {
  Visit([&](SceneObject& object) {
    // Returning false leaves out the object and everything below it.
    if (search == Search::Active && !object._isActive) return false;
    object.ForParts(type, f);
    return true;
  });
}

void* SceneObject::FindPart(const TypeInfo& type) const {
  for (const auto& component : _components)
    if (void* part = detail::PartOf(component.get(), type)) return part;
  return nullptr;
}

// Begins with the object itself. An inactive object is passed over, but the search goes on above
// it, unlike in FindPartBelow, where it ends the branch.
void* SceneObject::FindPartAbove(const TypeInfo& type, Search search) const {
  for (const SceneObject* object = this; object; object = object->_parent)
    if (search == Search::All || object->_isActive)
      if (void* part = object->FindPart(type)) return part;
  return nullptr;
}

void* SceneObject::FindPartBelow(const TypeInfo& type, Search search) const {
  if (search == Search::Active && !_isActive) return nullptr;
  if (void* part = FindPart(type)) return part;
  for (const auto& child : _children)
    if (void* part = child->FindPartBelow(type, search)) return part;
  return nullptr;
}

// The object itself can match. A whole branch comes before the next child: with children A and B,
// a match deep below A wins over B.
SceneObject* SceneObject::FindChild(std::string_view name) const {
  if (_name == name) return const_cast<SceneObject*>(this);
  for (const auto& child : _children)
    if (SceneObject* found = child->FindChild(name)) return found;
  return nullptr;
}

// Parents come before their children. When f returns false, the object's children are skipped but
// its siblings aren't. The callback must not change the lists of children being walked.
void SceneObject::Visit(const std::function<bool(SceneObject&)>& f) const {
  if (!f(const_cast<SceneObject&>(*this))) return;
  for (const auto& child : _children) child->Visit(f);
}

void SetLayerRecursively(SceneObject& object, int layer, int excludedLayer) {
  object.Visit([&](SceneObject& each) {
    // An object on the excluded layer keeps it, but its children are still visited.
    if (each.Layer() != excludedLayer) each.SetLayer(layer);
    return true;
  });
}

// Leaves the object to ComponentLife's later destruction, while DestroyNow asks for it at once;
// both accept null.
void Destroy(RefTarget* target) {
  if (target) SceneHost::Current().Life().DestroyLater(*target);
}

void DestroyNow(RefTarget* target) {
  if (target) SceneHost::Current().Life().Destroy(*target);
}

}  // namespace engine
