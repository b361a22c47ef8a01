/*
 * Turns the JSON values of scenes, templates and settings into field values. TemplateMembers::Set
 * goes through the open members, follows each path to its field and has TemplateValues::ReadField
 * fill it. ReadAny starts the general JSON reader with this object as its helper, so that Read can
 * handle references, assets and short notations at any depth. An asset that isn't there yet raises
 * _isPending, which keeps the member for a later call of Set. A JsonError ends only the member in
 * which it occurs, and the others are still set.
 */
#include "engine/scene/TemplateValues.h"

#include "engine/log/Log.h"
#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/scene/EventList.h"
#include "engine/scene/Template.h"
#include "engine/scene/TemplateReader.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/FieldInfo.h"

namespace engine {

namespace {

using Form = ValueKind::Form;
using Kind = JsonNode::Kind;

const Logger kLog = Logger::Get("Templates");

std::unordered_map<const ValueKind*, std::function<void(const JsonNode&, void*)>>& ValueReaders() {
  // Created at the first call, so readers can be added regardless of the order in which static
  // objects are initialised. The key is the address of the kind, so lookups must use the same
  // ValueKind object.
  static std::unordered_map<const ValueKind*, std::function<void(const JsonNode&, void*)>> readers;
  return readers;
}

// Runs f, and adds the value's name to the path in its error message.
template <class F>
void At(std::string_view name, F f) {
  try {
    f();
  } catch (const JsonError& error) {
    // The path grows from the inside out: "[1]" becomes "size[1]" without a dot, and then
    // "rect.size[1]" one level further out.
    const char* dot = error.Path().empty() || error.Path()[0] == '[' ? "" : ".";
    throw JsonError(error.Message(), std::string(name) + dot + error.Path());
  }
}

std::string Text(const JsonNode& node) {
  const std::optional<std::string_view> text = node.AsText();
  if (!text) throw JsonError("a text was expected");
  return std::string(*text);
}

bool IsDesignData(const JsonNode& node) {
  if (node.GetKind() != Kind::Object) return false;
  const std::vector<JsonMember> members = node.Members();
  // Only the first member counts; a "$type" further down doesn't make the object design data.
  return !members.empty() && members[0].name == "$type";
}

int64_t Flags(const EnumInfo& names, const JsonNode& list) {
  // Combines the named values bit by bit: names with the values 1 and 4 give 5, and an empty list
  // gives 0.
  int64_t flags = 0;
  for (const JsonNode& element : list.Elements()) {
    const std::optional<int64_t> flag = names.Parse(Text(element));
    if (!flag) throw JsonError("there is no flag " + Text(element));
    flags |= *flag;
  }
  return flags;
}

// Returns the object or component itself when it is of that type, else the object's first component that is.
RefTarget* Fitting(RefTarget* target, const TypeInfo& wanted) {
  if (detail::PartOf(target, wanted)) return target;
  auto* object = dynamic_cast<SceneObject*>(target);
  // Whatever isn't a SceneObject is treated as a Component without a check, so targets must be one
  // of the two.
  if (!object) object = &static_cast<Component*>(target)->Object();
  // Objects aren't in their own component list, so a wanted SceneObject must be answered before
  // the search below.
  if (&wanted == &SceneObject::StaticType()) return object;
  for (const auto& component : object->Components())
    if (detail::PartOf(component.get(), wanted)) return component.get();
  throw JsonError("there is no " + std::string(wanted.Name()) + " on " + object->Path());
}

}  // namespace

void AddTemplateValue(const ValueKind& kind, std::function<void(const JsonNode&, void*)> read) {
  // Adding a reader for the same kind again replaces the earlier one.
  ValueReaders()[&kind] = std::move(read);
}

const FieldInfo* FindTemplateField(const TypeInfo& type, std::string_view name) {
  const std::span<const FieldInfo> fields = type.Fields();
  // Searches from the back, so the last of several fields with the same name wins.
  const auto field = std::find_if(fields.rbegin(), fields.rend(), [&](const FieldInfo& f) { return f.name == name; });
  return field == fields.rend() ? nullptr : &*field;
}

// --- Single values

void TemplateValues::ReadAny(const ValueKind& kind, void* value, const JsonNode& node) {
  JsonOptions options = JsonOptions::Plain();
  options.values = this;
  ValueFromJson(node, kind, value, options);
}

bool TemplateValues::ReadField(const FieldInfo& field, void* object, const JsonNode& node) {
  // Cleared for each field and raised by GetAsset at any depth, so that afterwards it tells
  // whether this one value is complete.
  _isPending = false;
  if (field.HasSetter()) {
    auto read = [&](void* value) {
      ReadAny(*field.kind, value, node);
      // Tells Assign that the value is incomplete while an asset is missing.
      return !_isPending;
    };
    field.Assign(object, ValueReader(read));
  } else {
    ReadAny(*field.kind, field.In(object), node);
  }
  return !_isPending;
}

bool TemplateValues::Read(const ValueKind& kind, void* value, const JsonNode& node) {
  // Registered readers come first, so they also replace the built-in notation of a record, enum or
  // map.
  if (const auto reader = ValueReaders().find(&kind); reader != ValueReaders().end()) {
    reader->second(node, value);
    return true;
  }
  if (kind.form == Form::Custom) {
    // The element of a custom kind tells through which untyped class the value is written, while
    // kind.type() is the class that the target must have.
    if (kind.element == &valueKind<AnyRef>) {
      ReadReference(*static_cast<AnyRef*>(value), kind.type(), node);
    } else if (kind.element == &valueKind<AnyAssetRef>) {
      ReadAsset(*static_cast<AnyAssetRef*>(value), kind.type(), node);
    } else {
      return false;
    }
    return true;
  }
  if (IsDesignData(node)) {
    ValueFromJson(node, kind, value, JsonOptions::Design());
    return true;
  }
  if (kind.form == Form::Record) return ReadRecord(kind.type(), value, node);
  // From here on only lists have a special notation. False leaves other values, such as an enum
  // written as a single name, to the general reader.
  if (node.GetKind() != Kind::List) return false;
  if (kind.form == Form::Enum) {
    const int64_t flags = Flags(*kind.type().Enum(), node);
    // Copies just the first kind.size bytes of the 64-bit number. That gives the right value on
    // little-endian machines for enums of up to 8 bytes: 5 in a one-byte enum is stored as the
    // byte 05.
    std::memcpy(value, &flags, kind.size);
    return true;
  }
  if (kind.form == Form::Map) {
    // The file's pairs replace the constructor's entries instead of being added to them.
    kind.map->clear(value);
    for (const JsonNode& element : node.Elements()) {
      const std::vector<JsonNode> pair = element.Elements();
      if (pair.size() != 2) throw JsonError("a map is a list of pairs");
      auto readKey = [&](void* key) {
        ReadAny(*kind.key, key, pair[0]);
        return true;
      };
      bool isNew = false;
      // The map fetches the key through readKey and returns the place for its element, into which
      // the second half of the pair is read.
      ReadAny(*kind.element, kind.map->add(value, ValueReader(readKey), isNew), pair[1]);
    }
    return true;
  }
  return false;
}

bool TemplateValues::ReadRecord(const TypeInfo& type, void* value, const JsonNode& node) {
  const Kind kind = node.GetKind();
  // Must come before the general object notation, which would look up "ref" as a field of the
  // call.
  if (&type == &EventCall::StaticType()) {
    ReadCall(node, value);
    return true;
  }
  if (&type == &Color::StaticType() && kind == Kind::Text) {
    const std::optional<Color> color = Color::Parse(*node.AsText());
    if (!color) throw JsonError("a colour is written as #RRGGBB or #RRGGBBAA");
    *static_cast<Color*>(value) = *color;
    return true;
  }
  if (kind == Kind::List) {
    const std::span<const FieldInfo> fields = type.Fields();
    // The list holds the calls themselves, not the fields of the EventList in order, so all of it
    // goes into the first field.
    if (&type == &EventList::StaticType()) {
      ReadAny(*fields[0].kind, fields[0].In(value), node);
      return true;
    }
    const std::vector<JsonNode> elements = node.Elements();
    // Three numbers are angles; a list of another length is read as the fields of the Quat.
    if (&type == &Quat::StaticType() && elements.size() == 3) {
      Vec3 degrees;
      ReadRecord(Vec3::StaticType(), &degrees, node);
      *static_cast<Quat*>(value) = Quat::Euler(degrees);
      return true;
    }
    // Shorter lists are allowed: [0, 1] for a record of three fields sets the first two and leaves
    // the third as it was.
    if (elements.size() > fields.size())
      throw JsonError("a " + std::string(type.Name()) + " has " + std::to_string(fields.size()) + " numbers");
    for (size_t i = 0; i < elements.size(); ++i) ReadAny(*fields[i].kind, fields[i].In(value), elements[i]);
    return true;
  }
  if (kind != Kind::Object) return false;
  for (const JsonMember& member : node.Members()) {
    At(member.name, [&] {
      const FieldInfo* field = FindTemplateField(type, member.name);
      if (!field) throw JsonError("there is no such field");
      auto read = [&](void* part) {
        ReadAny(*field->kind, part, member.value);
        // Returns true even when an asset is missing. _isPending stays raised, so ReadField still
        // returns false and the whole outer value is read again later.
        return true;
      };
      if (field->HasSetter()) {
        field->Assign(value, ValueReader(read));
      } else {
        read(field->In(value));
      }
    });
  }
  return true;
}

// Reads a call such as {"ref": "view", "call": "Select", "argument": 3}.
void TemplateValues::ReadCall(const JsonNode& node, void* value) {
  auto& call = *static_cast<EventCall*>(value);
  // The "ref" stands beside the "call" in the same node. If it names an object, Fitting returns
  // its first component, the transform, as any component fits here.
  ReadReference(call.target, Component::StaticType(), node);
  const std::optional<JsonNode> name = node.Find("call");
  if (!name) throw JsonError("an event needs a \"call\"");
  call.method = Text(*name);
  if (const std::optional<JsonNode> argument = node.Find("argument"))
    ReadAny(valueKind<AnyValue>, &call.argument, *argument);
  Component* target = call.target.Get();
  // The target can be null while its template is being loaded; the operation is then checked when
  // the member is read again.
  if (!target || target->GetType().FindMethod(call.method)) return;
  // The id may name an object: then the first component that has the operation is called.
  for (const auto& component : target->Object().Components()) {
    if (!component->GetType().FindMethod(call.method)) continue;
    call.target = component.get();
    return;
  }
  throw JsonError("there is no operation " + call.method);
}

AnyAssetRef TemplateValues::GetAsset(const JsonNode& address, const TypeInfo& type) {
  const std::string text = Text(address);
  AnyAssetRef asset = _needs ? _needs->Get(text, type) : AnyAssetRef();
  if (!asset) {
    // Three outcomes: a loaded asset is returned, a failed one throws, and one still being loaded
    // gives an empty reference and raises _isPending. Without _needs, every asset counts as
    // pending.
    if (_needs && _needs->IsFailed(text, type)) throw JsonError("there is no " + std::string(type.Name()) + " " + text);
    _isPending = true;
  }
  return asset;
}

void TemplateValues::ReadReference(AnyRef& ref, const TypeInfo& wanted, const JsonNode& node) {
  if (node.IsNull()) {
    ref = {};
    return;
  }
  const std::optional<JsonNode> id = node.Find("ref");
  RefTarget* target = nullptr;
  if (const std::optional<JsonNode> address = node.Find("asset")) {
    const AssetRef<Template> asset(GetAsset(*address, Template::StaticType()));
    // Leaves ref untouched, as GetAsset has marked the value as pending.
    if (!asset) return;
    target = id ? asset->FindId(Text(*id)) : &asset->Root();
  } else if (id) {
    const auto found = _ids.find(Text(*id));
    target = found == _ids.end() ? nullptr : found->second.Target();
  } else {
    throw JsonError("a reference is written as {\"ref\": id}");
  }
  // The id is set whenever this is reached: without one, the target is the template's root, whose
  // address isn't null.
  if (!target) throw JsonError("there is no id " + Text(*id));
  ref = AnyRef(Fitting(target, wanted));
}

void TemplateValues::ReadAsset(AnyAssetRef& ref, const TypeInfo& wanted, const JsonNode& node) {
  const std::optional<JsonNode> address = node.Find("asset");
  if (!address && !node.IsNull()) throw JsonError("an asset is written as {\"asset\": address}");
  // An explicit null clears the field, and so does an asset that is still being loaded, until the
  // next read.
  ref = address ? GetAsset(*address, wanted) : AnyAssetRef();
}

// --- Members

void TemplateMembers::LogError(const SceneObject* owner, std::string_view field, std::string_view reason) const {
  // The owner is null for settings, so their messages have an empty object name.
  kLog.Error("{File}: {Object}.{Field}: {Reason}", _file, owner ? owner->Path() : "", field, reason);
}

bool TemplateMembers::Set(TemplateValues values) {
  // Settled members are dropped and the rest are tried again at the next call, so calling this
  // repeatedly doesn't set a finished field twice.
  std::erase_if(_members, [&](const Member& member) { return Set(member, values); });
  return _members.empty();
}

// Sets a field. Returns true when the member is settled, be it by an error.
bool TemplateMembers::Set(const Member& member, TemplateValues& values) const {
  const TypeInfo* type = member.type;
  void* object = member.object;
  std::string_view path = member.path;
  const FieldInfo* field = nullptr;
  // Descends through nested records: for "_range.min" the first round finds _range and moves
  // `object` into it, the second finds min. The loop stops early at a field that isn't a record.
  while (true) {
    const size_t dot = path.find('.');
    field = FindTemplateField(*type, path.substr(0, dot));
    if (!field || dot == std::string_view::npos || field->kind->form != Form::Record) break;
    path.remove_prefix(dot + 1);
    type = &field->kind->type();
    object = field->In(object);
  }
  // The names also differ when dots are left over because a field on the way wasn't a record.
  if (!field || field->name != path) {
    LogError(member.owner, member.path, "there is no such field");
    return true;
  }
  // When an error shows, a value with parts may be half read: the field gets its old value back then.
  const bool hasParts = field->kind->form > Form::Any && field->kind->form != Form::Custom;
  // The old value is kept in a whole new object of the type, as In needs an object around the
  // field. Only this one field of it is used.
  const AnyValue before = hasParts ? AnyValue::New(*type) : AnyValue();
  if (hasParts) CopyValue(*field->kind, field->In(before.AsObject()->object.get()), field->In(object));
  bool isSettled = true;
  try {
    // False without an error means that an asset is pending. What was read so far stays in the
    // field, and the next attempt reads the value from its start.
    return values.ReadField(*field, object, member.node);
  } catch (const JsonError& error) {
    // The file can't be finished while an asset of the value is being loaded. The error shows again after that.
    isSettled = !values.IsPending();
    if (isSettled) LogError(member.owner, member.path, error.what());
  }
  // Reached after logged and postponed errors alike. If [1, "x"] is read into the vector (3, 4),
  // the 1 may already be stored when "x" fails, and this brings back the 3.
  if (hasParts) CopyValue(*field->kind, field->In(object), field->In(before.AsObject()->object.get()));
  return isSettled;
}

}  // namespace engine
