// check_templates [FOLDER]: loads all templates, scenes, settings and design data of the content (or of another folder)
// and tells what is wrong with them. Ends with 1 when something is.

#include <cstdio>
#include <string>

#include "Design.h"
#include "app/Types.h"
#include "battle/raid/loot/SpawnPointChecks.h"
#include "battle/rules/ragdoll/RagdollAuthoring.h"
#include "battle/rules/world/ActiveObjectAuthoring.h"
#include "battle/stage/scene/CollisionSceneAuthoring.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/assets/AssetService.h"
#include "engine/files/Files.h"
#include "engine/process/FrameHost.h"
#include "engine/scene/ContentCheck.h"
#include "engine/scene/SceneHost.h"
#include "engine/types/TypeRegistry.h"

int main(int argc, char** argv) {
  using namespace engine;
  // Has to come first: loading templates and design data looks types up in this registry.
  app::RegisterTypes(TypeRegistry::Shared());
  FrameHost frames;
  AssetService assets(Catalog::OfFolder(argc > 1 ? argv[1] : PackagedFolder()));
  app::AddAssetKinds(assets);
  const SceneHost scenes(frames);
  // Content checks have to be added before CheckContent below, which runs them.
  AddContentCheck(&battle::CollisionSceneAuthoring::Validate);
  AddContentCheck(&battle::RagdollAuthoring::Validate);
  const std::string folder = argc > 1 ? argv[1] : PackagedFolder();
  battle::ItemSpawnPointGroupDataRepository groups;
  groups.InitializeFrom(
      core::JsonAbstractionSerializer(core::TypeResolver(), core::JsonAbstractionSerializer::Form::DesignData));
  // If the groups can't be loaded, the check of names further down is left out, as it would have
  // nothing to compare with.
  const bool hasGroups = groups.Load(ReadText(folder + "/Repositories", groups.FilePath()).value_or("{}"));
  AddContentCheck(&battle::SpawnPointChecks::CheckIds);
  AddContentCheck([&](const std::string& file, std::span<SceneObject* const> roots) {
    if (hasGroups) battle::SpawnPointChecks::CheckNames(groups.GetData(), file, roots);
  });
  // Filled by the check below while CheckContent runs, so CheckMapScripts may only be called after
  // it. The checks refer to this map and to groups, which have to live until then.
  ObjectNumbers objects;
  AddContentCheck([&](const std::string& file, std::span<SceneObject* const> roots) {
    for (const SceneObject* root : roots)
      for (const auto* object : root->FindAllBelow<battle::ActiveObjectOnSceneAuthoring>())
        objects[file].insert(object->ObjectId());
  });
  const ContentReport report = CheckContent(assets);
  const MembersReport design = CheckMembers(folder);
  const int errors = report.errors + design.errors + CheckIds(folder) + CheckMapScripts(folder, objects);
  std::printf("%d files, %d errors\n", report.files + design.files, errors);
  // The number of errors isn't returned itself, because many systems keep only the low 8 bits of
  // an exit code: 256 errors would look like success.
  return errors ? 1 : 0;
}
