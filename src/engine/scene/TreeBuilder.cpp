/*
 * Turns the JSON of a template or scene into a tree of objects, in two stages. The constructor
 * checks the format and nesting and gathers the addresses of nested templates, without making
 * objects. Continue then waits for those templates, builds the whole tree once, and on this and
 * later calls sets the field values that were queued meanwhile. Values wait in the queue because a
 * reference can name an object further down in the file, and because their assets may still be
 * loading. Mistakes in single members are logged and skipped, while a broken structure throws.
 */
#include "engine/scene/TreeBuilder.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/Project.h"
#include "engine/scene/Template.h"
#include "engine/scene/TreeCopy.h"
#include "engine/types/FieldInfo.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

namespace {

// Objects at the top count as level 1, so 64 levels are accepted and the 65th throws.
constexpr int kMostLevels = 64;

// A missing member and one that isn't text both give an empty string, so callers can't tell them
// apart.
std::string TextOf(const JsonNode& node, std::string_view name) {
  const std::optional<JsonNode> member = node.Find(name);
  return std::string(member ? member->AsText().value_or("") : "");
}

std::vector<JsonNode> ElementsOf(const JsonNode& node, std::string_view name) {
  const std::optional<JsonNode> member = node.Find(name);
  return member ? member->Elements() : std::vector<JsonNode>();
}

// Returns the objects of a template or scene file.
std::vector<JsonNode> ObjectsOf(const JsonTree& tree) {
  const std::optional<JsonNode> format = tree.Root().Find("format");
  const std::optional<JsonNode> objects = tree.Root().Find("objects");
  // A format that is missing or not an integer is refused too, since an empty optional never
  // equals 1.
  if (!format || format->AsInt64() != 1 || !objects) throw JsonError("neither a template nor a scene of format 1");
  return objects->Elements();
}

// Returns the class of the transform that a member of this name describes.
const TypeInfo* TransformClass(std::string_view member) {
  return member == "rect" ? TypeRegistry::Shared().FindByName("RectTransform") : &Transform::StaticType();
}

}  // namespace

TreeBuilder::TreeBuilder(AssetFile& file) : _file(file.Address()), _tree(file.Text()), _members(_file) {
  for (const JsonNode& object : ObjectsOf(_tree)) Gather(object, 1);
}

// Build recurses through the same children without a limit of its own and relies on the depth
// check made here.
void TreeBuilder::Gather(const JsonNode& object, int depth) {
  if (depth > kMostLevels) throw JsonError("objects lie too deep in each other");
  if (object.GetKind() != JsonNode::Kind::Object) throw JsonError("one of the objects is none");
  if (std::string address = TextOf(object, "template"); !address.empty()) _nested.push_back(std::move(address));
  for (const JsonNode& child : ElementsOf(object, "children")) Gather(child, depth + 1);
}

bool TreeBuilder::Continue(AssetNeeds& needs) {
  if (!_isBuilt) {
    bool areLoaded = true;
    // The &= doesn't stop at the first template that isn't there, so each pass asks for all of
    // them. A failed one counts as done; MakeNested puts an empty object in its place.
    for (const std::string& address : _nested)
      areLoaded &= needs.Get<Template>(address) || needs.IsFailed(address, Template::StaticType());
    if (!areLoaded) return false;
    // From here on, further calls only retry the queued values and don't build the objects again.
    _isBuilt = true;
    for (const JsonNode& object : ObjectsOf(_tree)) Build(object, nullptr, needs);
  }
  if (!_members.Set(needs, _ids)) return false;
  // Runs only when all values are set, because OnFieldsSet may rely on them. A root that reports
  // failure is removed with everything below it.
  std::erase_if(_roots, [](const auto& root) { return !TellFieldsSet(*root); });
  return true;
}

void TreeBuilder::Build(const JsonNode& node, SceneObject* parent, AssetNeeds& needs) {
  const std::string id = TextOf(node, "id");
  const bool isNested = node.Find("template").has_value();
  std::unique_ptr<SceneObject> made = isNested ? MakeNested(node, id, needs) : MakeObject(node, id);
  SceneObject& object = *made;
  if (parent) {
    // Set before the members are read, so that a "layer" in the file wins over the inherited one.
    // A nested template keeps the layer of its own root.
    if (!isNested) object.SetLayer(parent->Layer());
    parent->Adopt(std::move(made));
  } else {
    _roots.push_back(std::move(made));
  }
  if (!id.empty()) SetId(id, object);

  for (const JsonMember& member : node.Members()) {
    const std::string_view name = member.name;
    const std::string text(member.value.AsText().value_or(""));
    if (name == "name") {
      object.SetName(text);
    } else if (name == "tag") {
      object.SetTag(text);
    } else if (name == "layer") {
      // A layer is given by name or by number; a value that is neither becomes -1.
      object.SetLayer(text.empty() ? static_cast<int>(member.value.AsInt64().value_or(-1)) : FindLayer(text));
    } else if (name == "active") {
      object.SetActive(member.value.AsBool().value_or(true));
    } else if (name == "transform" || name == "rect") {
      ReadPlace(object, member.value);
    } else if (name == "components") {
      for (const JsonNode& component : member.value.Elements()) ReadComponent(object, component);
    } else if (name != "id" && name != "template" && name != "set" && name != "children") {
      _members.LogError(&object, name, "there is no such field");
    }
  }
  for (const JsonNode& child : ElementsOf(node, "children")) Build(child, &object, needs);
  // Checked after all members are read, so the order of the components in the file doesn't matter.
  CheckMarks(object);
}

std::unique_ptr<SceneObject> TreeBuilder::MakeObject(const JsonNode& node, std::string_view id) {
  std::unique_ptr<SceneObject> object(new SceneObject(std::string(id)));
  // The class has to be chosen before any member is read, since the transform is the first
  // component and stays for good. Without a registered RectTransform, the object gets a plain
  // Transform.
  const TypeInfo* transform = TransformClass(node.Find("rect") ? "rect" : "transform");
  if (!transform) _members.LogError(object.get(), "rect", "there are no rectangles in this program");
  object->Attach(ComponentClass::Of(transform ? *transform : Transform::StaticType()));
  return object;
}

std::unique_ptr<SceneObject> TreeBuilder::MakeNested(const JsonNode& node, std::string_view id, AssetNeeds& needs) {
  const std::string address = TextOf(node, "template");
  const AssetRef<Template> nested = needs.Get<Template>(address);
  if (!nested) {
    std::unique_ptr<SceneObject> empty = MakeObject(node, id);
    _members.LogError(empty.get(), "template", "there is no template " + address);
    return empty;
  }
  // The copy has to live until the ids are translated: its destructor clears the links from
  // originals to copies that CopyOf needs.
  TreeCopy copy(nested->Root());
  TemplateIds ids;
  for (const auto& [name, target] : nested->Ids()) ids[name] = TreeCopy::CopyOf(target);
  // Inner ids become visible in this file behind the id of the nested object: "handle" inside
  // "door" is "door/handle". Without an outer id they serve only the overrides below.
  if (!id.empty())
    for (const auto& [name, target] : ids) _ids[std::string(id) + '/' + name] = target;
  std::unique_ptr<SceneObject> object = copy.Take();
  if (const std::optional<JsonNode> set = node.Find("set"))
    for (const JsonMember& member : set->Members()) ReadOverride(ids, *object, member);
  return object;
}

// Reads a changed field, such as "label.text": an id, then the way to the field.
void TreeBuilder::ReadOverride(const TemplateIds& ids, const SceneObject& root, const JsonMember& member) {
  // Only the first dot separates: "label.size.x" gives the id "label" and the path "size.x".
  // Without a dot the whole name is looked up, and the test below rejects it even if such an id
  // exists.
  const size_t dot = member.name.find('.');
  const auto found = ids.find(std::string(member.name.substr(0, dot)));
  RefTarget* target = found == ids.end() ? nullptr : found->second.Target();
  if (!target || dot == std::string_view::npos)
    return _members.LogError(&root, member.name, "there is no such id and field");
  const std::string_view path = member.name.substr(dot + 1);
  auto* object = dynamic_cast<SceneObject*>(target);
  if (!object) {
    auto& component = static_cast<Component&>(*target);
    // The cast to void* gives the start of the complete object, which Add requires; a pointer to a
    // base class may lie at an offset from it.
    return _members.Add(component.GetType(), dynamic_cast<void*>(target), &component.Object(), path, member.value);
  }
  if (path == "active") return object->SetActive(member.value.AsBool().value_or(true));
  if (path == "name") return object->SetName(std::string(member.value.AsText().value_or("")));
  // The id of an object stands for its first component that has such a field.
  for (const auto& component : object->Components())
    if (FindTemplateField(component->GetType(), path.substr(0, path.find('.'))))
      return _members.Add(component->GetType(), dynamic_cast<void*>(component.get()), object, path, member.value);
  _members.LogError(object, path, "there is no such field");
}

void TreeBuilder::ReadPlace(SceneObject& object, const JsonNode& node) {
  Transform& transform = object.GetTransform();
  for (const JsonMember& member : node.Members())
    _members.Add(transform.GetType(), dynamic_cast<void*>(&transform), &object, member.name, member.value);
}

void TreeBuilder::ReadComponent(SceneObject& object, const JsonNode& node) {
  const std::string name = TextOf(node, "type");
  const TypeInfo* type = TypeRegistry::Shared().FindByName(name);
  // Transforms are refused because MakeObject has already attached the only one.
  if (!type || !type->IsA<Component>() || type->IsA<Transform>() || !type->CanCreate())
    return _members.LogError(&object, "components", "there is no component class " + name);
  Component& component = object.Attach(ComponentClass::Of(*type));
  for (const JsonMember& member : node.Members()) {
    if (member.name == "id") {
      SetId(std::string(member.value.AsText().value_or("")), component);
    } else if (member.name == "enabled") {
      component.SetEnabled(member.value.AsBool().value_or(true));
    } else if (member.name != "type") {
      _members.Add(*type, dynamic_cast<void*>(&component), &object, member.name, member.value);
    }
  }
}

void TreeBuilder::SetId(std::string id, const RefTarget& target) {
  // The first object or component with an id keeps it; a later one is logged but stays in the
  // tree.
  if (!_ids.try_emplace(id, &target).second) _members.LogError(nullptr, id, "the id is there twice");
}

void TreeBuilder::CheckMarks(const SceneObject& object) const {
  for (const auto& component : object.Components()) {
    const TypeInfo& type = component->GetType();
    for (const TypeInfo* sibling : type.MarkTypes(Requires::kSiblings))
      if (!object.FindPart(*sibling))
        _members.LogError(&object, type.Name(), "needs a " + std::string(sibling->Name()) + " on the same object");
    if (!type.HasMark(Requires::kOnePerObject)) continue;
    const auto isSame = [&](const auto& other) { return &other->GetType() == &type; };
    // Finds the first component of exactly this class, so that one passes and each later one is
    // logged: three of a kind give two messages.
    if (std::ranges::find_if(object.Components(), isSame)->get() != component.get())
      _members.LogError(&object, type.Name(), "can be there only once");
  }
}

}  // namespace engine
