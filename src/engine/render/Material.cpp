/*
 * Keeps shader values under numbers instead of names and loads materials from JSON. Loading has
 * two steps: Read fills in the plain values and only notes the addresses of textures, then Finish
 * asks for the textures and puts them into the entries that Read has made. Values set from code
 * take the same path through MaterialProperties, where a number has at most one entry in each of
 * the two lists.
 */
#include "engine/render/Material.h"

#include <map>
#include <mutex>

#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

// --- Properties

int32_t PropertyId(std::string_view name) {
  // Guards `ids`, which all threads share.
  static std::mutex mutex;  // workers read materials, too
  // The transparent comparison lets find() take the string_view without making a string.
  static std::map<std::string, int32_t, std::less<>> ids;
  std::lock_guard lock(mutex);
  if (auto found = ids.find(name); found != ids.end()) return found->second;
  // The size before the insertion is the new number: 0, 1, 2 and so on. Numbers depend on the
  // order of first use, so they must not be stored in files.
  return ids.emplace(name, static_cast<int32_t>(ids.size())).first->second;
}

MaterialProperties& GlobalProperties() {
  static MaterialProperties properties;
  return properties;
}

const MaterialProperties::Value* MaterialProperties::Find(int32_t id) const {
  const auto found = std::ranges::find(_values, id, &Value::id);
  return found == _values.end() ? nullptr : &*found;
}
const MaterialProperties::TextureValue* MaterialProperties::FindTexture(int32_t id) const {
  const auto found = std::ranges::find(_textures, id, &TextureValue::id);
  return found == _textures.end() ? nullptr : &*found;
}

Vec4 MaterialProperties::GetVector(int32_t id) const {
  const Value* value = Find(id);
  return value ? value->value : Vec4();
}
Color MaterialProperties::GetColor(int32_t id) const {
  const Vec4 value = GetVector(id);
  return {value.x, value.y, value.z, value.w};
}
// The reference may point into _textures, so it is valid only until another texture is added.
const TextureProperty& MaterialProperties::GetTexture(int32_t id) const {
  static const TextureProperty kNone;
  const TextureValue* value = FindTexture(id);
  return value ? value->value : kNone;
}

void MaterialProperties::SetVector(int32_t id, Vec4 value) {
  if (const Value* known = Find(id)) {
    // The cast is allowed because this method isn't const; it only spares a second Find.
    const_cast<Value*>(known)->value = value;
  } else {
    _values.push_back({id, value});
  }
}

// Finds or makes the entry. A new one has scale 1 and offset 0, so each setter can change its own
// part and leave the others.
TextureProperty& MaterialProperties::AddTexture(int32_t id) {
  if (const TextureValue* known = FindTexture(id)) return const_cast<TextureValue*>(known)->value;
  return _textures.emplace_back(TextureValue{id, {}}).value;
}
void MaterialProperties::SetTexture(int32_t id, AssetRef<Texture> texture) {
  AddTexture(id).texture = std::move(texture);
}
void MaterialProperties::SetTextureScale(int32_t id, Vec2 scale) {
  AddTexture(id).scale = scale;
}
void MaterialProperties::SetTextureOffset(int32_t id, Vec2 offset) {
  AddTexture(id).offset = offset;
}

// --- Material

void Material::Describe(TypeBuilder<Material>& t) {
  t.Base<Asset>();
}

void Material::SetKeyword(std::string_view keyword, bool on) {
  // Needs the list to be sorted. The place found is either the keyword itself or where it belongs:
  // "GLOW" goes between "FOG" and "GRID". This keeps the order and prevents duplicates.
  const auto place = std::ranges::lower_bound(_keywords, keyword);
  const bool isOn = place != _keywords.end() && *place == keyword;
  if (on && !isOn) _keywords.emplace(place, keyword);
  if (!on && isOn) _keywords.erase(place);
}

void Material::CopyFrom(const Material& other) {
  _shader = other._shader;
  _renderType = other._renderType;
  _isTwoSided = other._isTwoSided;
  _keywords = other._keywords;
  _properties = other._properties;
}

namespace {

[[noreturn]] void Refuse(std::string_view name) {
  throw JsonError("the material's " + std::string(name) + " makes no sense");
}

// Reads one to four numbers.
Vec4 ReadNumbers(const JsonNode& node, std::string_view name) {
  // Numbers left out stay 0: [0, 1] becomes (0, 1, 0, 0).
  std::array<float, 4> numbers{};
  const std::vector<JsonNode> elements = node.Elements();
  if (elements.empty() || elements.size() > 4) Refuse(name);
  for (size_t i = 0; i < elements.size(); ++i) {
    const std::optional<double> number = elements[i].AsDouble();
    if (!number) Refuse(name);
    numbers[i] = static_cast<float>(*number);
  }
  return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

Vec2 ReadPair(const JsonNode& node, std::string_view name, Vec2 byDefault) {
  const std::optional<JsonNode> value = node.Find(name);
  if (!value) return byDefault;
  const Vec4 numbers = ReadNumbers(*value, name);
  return {numbers.x, numbers.y};
}

}  // namespace

// Members missing from the file keep their present values. An unknown member is an error, so a
// misspelt name doesn't go unnoticed. After an exception, the members before it are already set.
void Material::Read(AssetFile& file) {
  const JsonTree tree(file.Text());
  for (const auto& [name, value] : tree.Root().Members()) {
    if (name == "format") {
      if (value.AsInt64() != 1) Refuse(name);
    } else if (name == "shader") {
      _shader = value.AsText().value_or("");
    } else if (name == "renderType") {
      _renderType = value.AsText().value_or("");
    } else if (name == "twoSided") {
      _isTwoSided = value.AsBool().value_or(false);
    } else if (name == "keywords") {
      for (const JsonNode& keyword : value.Elements()) SetKeyword(keyword.AsText().value_or(""), true);
    } else if (name == "values") {
      for (const JsonMember& member : value.Members()) ReadValue(member.name, member.value);
    } else {
      Refuse(name);
    }
  }
}

void Material::ReadValue(std::string_view name, const JsonNode& node) {
  const int32_t id = PropertyId(name);
  // The kind of the JSON value decides: 0.4 is stored as (0.4, 0, 0, 0), text has to be a color,
  // an object with "texture" is a texture, and the rest must be one to four numbers.
  if (const std::optional<double> number = node.AsDouble()) {
    SetFloat(id, static_cast<float>(*number));
  } else if (const std::optional<std::string_view> text = node.AsText()) {
    const std::optional<Color> color = Color::Parse(*text);
    if (!color) Refuse(name);
    SetColor(id, *color);
  } else if (const std::optional<JsonNode> texture = node.Find("texture")) {
    // The texture itself has to wait for Finish. The next two lines already make its entry, with
    // an empty texture.
    _textureAddresses.emplace_back(id, texture->AsText().value_or(""));
    SetTextureScale(id, ReadPair(node, "scale", Vec2::One()));
    SetTextureOffset(id, ReadPair(node, "offset", {}));
  } else {
    SetVector(id, ReadNumbers(node, name));
  }
}

void Material::Finish(AssetNeeds& needs) {
  // SetTexture leaves the scale and offset from ReadValue as they are.
  for (const auto& [id, address] : _textureAddresses) SetTexture(id, needs.Get<Texture>(address));
}

}  // namespace engine
