/*
 * Registers the scene's types and assets, and reads localized texts from templates.
 * ReadLocalizedString and ReadVariable call each other, since a variable can be a localized text
 * with variables of its own.
 */
#include "engine/scene/Register.h"

#include "engine/assets/AssetService.h"
#include "engine/locale/LocalizedString.h"
#include "engine/scene/TemplateReader.h"
#include "engine/scene/Transform.h"
#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

namespace {

std::shared_ptr<LocalizedVariable> ReadVariable(const JsonNode& node);

void ReadLocalizedString(const JsonNode& node, LocalizedString& text) {
  if (node.IsNull()) {
    text = LocalizedString();
    return;
  }
  const std::optional<JsonNode> table = node.Find("table"), key = node.Find("key");
  // The table has to be a text, while the key may be a text or an integer; anything else ends the
  // reading with a JsonError.
  if (!table || !table->AsText() || !key || !(key->AsText() || key->AsInt64()))
    throw JsonError("a localized text needs a \"table\" and a \"key\"");
  const EntryReference entry = key->AsText() ? EntryReference(std::string(*key->AsText())) : *key->AsInt64();
  text.SetReference(std::string(*table->AsText()), entry);
  if (const std::optional<JsonNode> variables = node.Find("vars"))
    for (const JsonMember& variable : variables->Members())
      text.Variables().Set(std::string(variable.name), ReadVariable(variable.value));
}

std::shared_ptr<LocalizedVariable> ReadVariable(const JsonNode& node) {
  if (const auto text = node.AsText()) return std::make_shared<StringVariable>(std::string(*text));
  if (const auto flag = node.AsBool()) return std::make_shared<BoolVariable>(*flag);
  if (const auto number = node.AsInt64()) {
    // Numbers that don't survive the cast to 32 bits stay 64 bits wide: 3000000000 would become
    // -1294967296, so it makes a LongVariable, while 3 makes an IntVariable.
    if (static_cast<int32_t>(*number) != *number) return std::make_shared<LongVariable>(*number);
    return std::make_shared<IntVariable>(static_cast<int32_t>(*number));
  }
  if (const auto number = node.AsDouble()) return std::make_shared<FloatVariable>(static_cast<float>(*number));
  // What is no text, flag or number is read as a nested localized text; null gives an empty one.
  auto inner = std::make_shared<LocalizedString>();
  ReadLocalizedString(node, *inner);
  return inner;
}

}  // namespace

void RegisterSceneTypes(TypeRegistry& r) {
  r.Module("scene");
  r.Add<Transform>();
  AddTemplateValue<LocalizedString>(&ReadLocalizedString);
}

void AddSceneAssets(AssetService& service) {
  service.AddMaker(SettingsAsset::StaticType(), &SettingsAsset::Make);
}

}  // namespace engine
