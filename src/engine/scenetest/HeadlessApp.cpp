/*
 * Runs the engine's hosts on a manual clock with scripted input and assets, and writes object
 * trees as text. The constructor registers the types; after that Step moves the clock and then the
 * frame host that the other hosts were given. The dump only reads: DumpTree calls the recursive
 * Dump, which formats field values with ValueText.
 */
#include "engine/scenetest/HeadlessApp.h"

#include "engine/anim/Register.h"
#include "engine/audio/Register.h"
#include "engine/base/Error.h"
#include "engine/hudnav/Register.h"
#include "engine/render/Register.h"
#include "engine/scene/Register.h"
#include "engine/serial/Json.h"
#include "engine/tween/Register.h"
#include "engine/types/FieldInfo.h"
#include "engine/ui/Register.h"

namespace engine {

namespace {

// References are written as a path or an address and not followed, so objects that refer to each
// other don't recurse endlessly. A reference to a component shows only the path of its object.
std::string ValueText(const ValueKind& kind, const void* value) {
  if (kind.element == &valueKind<AnyRef>) {
    const RefTarget* target = static_cast<const AnyRef*>(value)->Target();
    if (!target) return "none";
    const auto* object = dynamic_cast<const SceneObject*>(target);
    return object ? object->Path() : static_cast<const Component*>(target)->Object().Path();
  }
  if (kind.element == &valueKind<AnyAssetRef>) {
    const Asset* asset = static_cast<const AnyAssetRef*>(value)->GetAsset();
    return asset ? asset->Address() : "none";
  }
  if (kind.form == ValueKind::Form::Record) {
    std::string text = "{";
    // Before the first field, text holds just the bracket, so size() > 1 tells when a space is
    // due: {x=1 y=2}.
    for (const FieldInfo& field : kind.type().Fields())
      text.append(text.size() > 1 ? " " : "").append(field.name) += '=' + ValueText(*field.kind, field.In(value));
    return text + '}';
  }
  if (kind.form == ValueKind::Form::List) {
    std::string text = "[";
    size_t count = 0;
    const auto* element = static_cast<const std::byte*>(kind.list->data(value, count));
    for (; count > 0; --count, element += kind.element->size)
      text.append(text.size() > 1 ? " " : "") += ValueText(*kind.element, element);
    return text + ']';
  }
  return kind.form == ValueKind::Form::Custom ? "?" : ValueToJson(kind, value, JsonOptions::Plain());
}

void Dump(const SceneObject& object, std::string indent, std::string& text) {
  text += indent + object.Name() + (object.IsActiveSelf() ? "\n" : " (inactive)\n");
  indent += "  ";
  for (const auto& component : object.Components()) {
    const TypeInfo& type = component->GetType();
    text.append(indent).append(type.Name()) += component->IsEnabled() ? "" : " (disabled)";
    // dynamic_cast to void gives the start of the complete object, which can differ from the
    // address of its Component base.
    for (const FieldInfo& field : type.Fields())
      text.append(" ").append(field.name) +=
          '=' + ValueText(*field.kind, field.In(dynamic_cast<const void*>(component.get())));
    text += '\n';
  }
  for (size_t i = 0; i < object.ChildCount(); ++i) Dump(object.Child(i), indent, text);
}

}  // namespace

// Members are made in the order of their declaration, so _frames exists before the hosts that get
// it, and outlives them.
HeadlessApp::HeadlessApp()
    : _devices(_frames),
      _tweens(_frames),
      _animation(_frames),
      _scenes(_frames),
      _sound(_frames),
      _rendering(_frames),
      _ui(_frames) {
  RegisterSceneTypes(TypeRegistry::Shared());
  RegisterAnimationTypes(TypeRegistry::Shared());
  RegisterTweenTypes(TypeRegistry::Shared());
  RegisterRenderTypes(TypeRegistry::Shared());
  RegisterAudioTypes(TypeRegistry::Shared());
  RegisterUiTypes(TypeRegistry::Shared());
  RegisterNavigationHudTypes(TypeRegistry::Shared());
  AddSceneAssets(_assets);
  AddRenderAssets(_assets);
}

void HeadlessApp::Step(double seconds) {
  // The clock moves first, so that code in the frame already sees the new time.
  _clock.Advance(Duration::FromSeconds(seconds));
  _frames.Step(seconds);
}

ScriptedTouch& HeadlessApp::Touch(int id) {
  // Makes a finger only for a new id. References into a map stay valid when others are added.
  return _touches.try_emplace(id, _devices, id).first->second;
}

void HeadlessApp::Key(std::string_view path, bool isPressed) {
  InputControl* control = _devices.Find(path);
  if (!control) throw KeyNotFound(path);
  control->Send(isPressed ? 1.0f : 0.0f);
}

const Template& HeadlessApp::LoadTemplate(std::string_view address) {
  AssetHandle<Template>& handle = _templates.emplace_back(Load<Template>(address));
  handle.Wait();
  if (!handle.IsSucceeded()) throw KeyNotFound(address);
  return *handle.Result();
}

std::string DumpTree(const SceneObject& root) {
  std::string text;
  Dump(root, "", text);
  return text;
}

}  // namespace engine
