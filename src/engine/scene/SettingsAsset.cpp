/*
 * Loads a file that describes a single object. Make parses it once to choose the class, then Read
 * parses it again on the new asset and collects its members. Finish sets what it can and leaves
 * _build in place until no member is open, so that a further call continues there.
 */
#include "engine/scene/TemplateReader.h"
#include "engine/scene/TemplateValues.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

struct SettingsAsset::Build {
  explicit Build(AssetFile& file) : tree(file.Text()), members(file.Address()) {}

  // Declared before the members, which hold nodes of this tree, so that it is destroyed after
  // them.
  JsonTree tree;
  TemplateMembers members;
};

void SettingsAsset::Describe(TypeBuilder<SettingsAsset>& t) {
  t.Base<Asset>();
}

SettingsAsset::SettingsAsset() = default;
// Defined here because the unique_ptr needs the complete Build to delete it.
SettingsAsset::~SettingsAsset() = default;

std::shared_ptr<Asset> SettingsAsset::Make(const TypeInfo&, AssetFile& file) {
  const JsonTree tree(file.Text());
  const std::optional<JsonNode> format = tree.Root().Find("format"), name = tree.Root().Find("type");
  if (!format || format->AsInt64() != 1 || !name) throw JsonError("no settings of format 1");
  const TypeInfo* type = TypeRegistry::Shared().FindByName(name->AsText().value_or(""));
  std::shared_ptr<Asset> asset = type ? type->Create<SettingsAsset>() : nullptr;
  if (!asset) throw JsonError("there is no class of settings " + std::string(name->AsText().value_or("")));
  return asset;
}

void SettingsAsset::Read(AssetFile& file) {
  _build = std::make_unique<Build>(file);
  for (const JsonMember& member : _build->tree.Root().Members())
    if (member.name != "format" && member.name != "type")
      _build->members.Add(GetType(), dynamic_cast<void*>(this), nullptr, member.name, member.value);
}

void SettingsAsset::SetPlainFields() {
  _build->members.SetPlain();
}

void SettingsAsset::Finish(AssetNeeds& needs) {
  if (!_build->members.Set(needs, {})) return;
  // The parsed file is already released when OnFieldsSet runs. A member that ended in an error
  // counts as settled, so its field may still have the default there.
  _build.reset();
  OnFieldsSet();
}

}  // namespace engine
