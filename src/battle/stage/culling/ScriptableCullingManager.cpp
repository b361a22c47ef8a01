/*
 * Builds a culling group from each data row at the start, hands spheres to the group that their
 * GroupId names, and passes the camera and the tick on to all groups. RegisterConfigVars has to
 * run before Start, which reads the switch through the pointer registered there. A sphere added
 * before Start finds no group and only leaves an error in the log.
 */
#include "battle/stage/culling/ScriptableCullingManager.h"

#include "battle/stage/culling/ScriptableLodGroup.h"
#include "core/config/ConfigVarManager.h"
#include "engine/log/Log.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scenes.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("ScriptableCullingManager");

core::ConfigVar* _enableScriptableCulling;

}  // namespace

void ScriptableCullingManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_enableScriptableCulling,
                         {"graphics.scriptable_culling.enable", "true", "Enable scriptable culling system"});
}

void ScriptableCullingManager::Start() {
  for (const auto& row : _scriptableCullingGroupDataRepository.GetAllData()) {
    auto group =
        std::make_unique<ScriptableCullingGroup>(row->Id, row->MaxObjectsCount, row->Distances, row->IsDynamic);
    // Start alone reads the switch, so changing it later has no effect on groups that exist.
    group->SetEnabled(_enableScriptableCulling->BoolValue());
    _scriptableCullingGroups.Set(row->Id, std::move(group));
  }
  // Comes after the loop that fills the map, because AddLodGroup looks up the group by id.
  for (auto* behaviour : engine::FindAllInScenes<ScriptableLodGroupBehaviour>(engine::Search::All))
    AddLodGroupBehaviour(*behaviour);
  SetTargetCamera(nullptr);
}

void ScriptableCullingManager::AddLodGroupBehaviour(ScriptableLodGroupBehaviour& lodGroupBehaviour) {
  AddLodGroup(lodGroupBehaviour.GetOrInitializeScriptableLodGroup());
}

void ScriptableCullingManager::AddLodGroup(ScriptableLodGroup& lodGroup) {
  const auto* group = _scriptableCullingGroups.Find(lodGroup.GroupId);
  if (!group) return kLog.Error("Can't find ScriptableCullingGroup with Id: {Id}", lodGroup.GroupId);
  (*group)->AddLodGroup(lodGroup);
}

void ScriptableCullingManager::SetTargetCamera(engine::Camera* camera) {
  // Resolved once per call: if another camera becomes the main one, the groups keep the old one
  // until the next call.
  if (!camera) camera = engine::Camera::Main();
  for (const auto& [id, group] : _scriptableCullingGroups) group->SetTargetCamera(camera);
}

void ScriptableCullingManager::Tick() {
  for (const auto& [id, group] : _scriptableCullingGroups) group->Tick();
}

}  // namespace battle
