#pragma once

#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "engine/render/CullingGroup.h"
#include "engine/types/TypeInfo.h"

namespace battle {

class ScriptableLodGroup;

struct ScriptableCullingGroupData {
  ENGINE_RECORD(ScriptableCullingGroupData)
  int32_t Id = 0;
  std::string Alias;
  int32_t MaxObjectsCount = 0;
  bool IsDynamic = false;        // the spheres follow their objects; else they never move
  std::vector<float> Distances;  // metres at which the bands of distance end, nearest first

  int32_t GetId() const { return Id; }
};

using IScriptableCullingGroupDataRepository = core::IMultiObjectDataRepository<ScriptableCullingGroupData, int32_t>;
class ScriptableCullingGroupDataRepository final
    : public core::MultiObjectDataRepository<ScriptableCullingGroupData, int32_t> {
 public:
  std::string_view FilePath() const override { return "scriptable_culling_group.json"; }
};

// Checks up to a fixed number of spheres, and reports to each whether it is visible and in which band of distance.
class ScriptableCullingGroup {
 public:
  ScriptableCullingGroup(int32_t groupId, int32_t baseCapacity, std::vector<float> distances, bool isDynamic);
  ScriptableCullingGroup(const ScriptableCullingGroup&) = delete;
  ScriptableCullingGroup& operator=(const ScriptableCullingGroup&) = delete;
  ~ScriptableCullingGroup();

  // Does nothing for a sphere that is in a group already.
  void AddLodGroup(ScriptableLodGroup& lodGroup);
  void RemoveLodGroup(ScriptableLodGroup& lodGroup);
  // The camera for visibility and distance. Null: none.
  void SetTargetCamera(engine::Camera* camera);
  void SetEnabled(bool enabled) { _cullingGroup.SetEnabled(enabled); }
  void Tick();

 private:
  const int32_t _groupId;
  const bool _isDynamic;
  std::vector<engine::BoundingSphere> _boundingSpheres;  // one for each possible sphere; _cullingGroup reads them
  engine::CullingGroup _cullingGroup;
  std::vector<ScriptableLodGroup*> _scriptableLodGroups;  // in the order of _boundingSpheres
};

}  // namespace battle
