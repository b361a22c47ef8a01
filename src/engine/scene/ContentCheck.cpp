/*
 * Loads the catalog's content files one after another and counts the errors that are logged
 * meanwhile. For each address, Checker reads the file as text, lets ClassOf choose the asset class
 * from its JSON, loads it as that class and hands its root objects to the registered checks.
 * Faults are not returned but logged, and ErrorCounter turns them into the number in the report.
 */
#include "engine/scene/ContentCheck.h"

#include "engine/assets/AssetService.h"
#include "engine/log/LogTarget.h"
#include "engine/scene/SceneFile.h"
#include "engine/scene/Template.h"
#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Content");

// Created on first use, so that AddContentCheck also works while globals of other files are being
// initialised.
std::vector<ContentCheck>& Checks() {
  static std::vector<ContentCheck> checks;
  return checks;
}

class ErrorCounter final : public LogTarget {
 public:
  ErrorCounter() : LogTarget({.lowest = LogLevel::Error}) {}
  std::atomic<int> count = 0;

 protected:
  void Write(const LogEvent&) override { ++count; }
};

// Returns the class that a file is to be loaded as, or null when the file is no asset, such as the project's own
// settings.
const TypeInfo* ClassOf(const std::string& address, const std::string& text) {
  const JsonTree tree(text);
  const JsonNode root = tree.Root();
  if (!root.Find("format")) return nullptr;
  // The address comes without ".json" here, so "a.scene.json" arrives as "a.scene" and counts as a
  // scene. Other files with objects are templates.
  if (root.Find("objects")) return address.ends_with(".scene") ? &SceneFile::StaticType() : &Template::StaticType();
  const std::optional<JsonNode> name = root.Find("type");
  if (!name) return nullptr;
  const TypeInfo* type = TypeRegistry::Shared().FindByName(name->AsText().value_or(""));
  if (type && type->IsA<Asset>()) return type;
  // Check catches this and logs it, so an unknown class is an error, while a file without a type
  // is merely skipped.
  throw JsonError("there is no class of assets " + std::string(name->AsText().value_or("")));
}

// Loads assets and keeps them, so that no fault is found twice.
class Checker {
 public:
  explicit Checker(AssetService& assets) : _assets(assets) {}

  // Returns false when the file is no asset.
  bool Check(std::string address) {
    AssetHandle<TextAsset> text = _assets.Load<TextAsset>(address);
    text.Wait();
    if (!text.IsSucceeded()) return true;
    // Other assets ask for the file without its ending.
    if (address.ends_with(".json")) address.resize(address.size() - 5);
    try {
      const TypeInfo* type = ClassOf(address, text.Result()->Text());
      if (type) Load(address, *type);
      // Null, for a file that is no asset, becomes false, and the file isn't counted.
      return type;
    } catch (const JsonError& error) {
      kLog.Error(error, "{File} can't be read", address);
      return true;
    }
  }

 private:
  void Load(const std::string& address, const TypeInfo& type) {
    AnyAssetHandle& handle = _handles.emplace_back(_assets.Load(address, type));
    handle.Wait();
    std::vector<SceneObject*> roots;
    // For an asset that is neither template nor scene, the list stays empty, and the checks still
    // run with its address.
    if (const AssetRef<Template> asset(handle.AnyResult()); asset) roots.push_back(&asset->Root());
    if (const AssetRef<SceneFile> scene(handle.AnyResult()); scene)
      for (auto& root : scene->TakeRoots()) roots.push_back(_roots.emplace_back(std::move(root)).get());
    for (const ContentCheck& check : Checks()) check(address, roots);
  }

  AssetService& _assets;
  std::vector<AnyAssetHandle> _handles;
  // Owns the roots taken from scenes. Members are destroyed in reverse order, so the roots go
  // while the handles still exist.
  std::vector<std::unique_ptr<SceneObject>> _roots;
};

}  // namespace

void AddContentCheck(ContentCheck check) {
  Checks().push_back(std::move(check));
}

ContentReport CheckContent(AssetService& assets) {
  const auto errors = std::make_shared<ErrorCounter>();
  const Subscription counting = AddLogTarget(errors);
  ContentReport report;
  Checker checker(assets);
  for (const std::string& address : assets.GetCatalog().Addresses())
    if (address.ends_with(".json") || address.ends_with(".scene") || address.ends_with(".asset"))
      report.files += checker.Check(address);
  // Read while checker still exists: errors logged when it releases its objects are not included.
  report.errors = errors->count;
  return report;
}

}  // namespace engine
