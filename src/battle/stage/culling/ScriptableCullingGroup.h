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
  bool IsDynamic = false;        // its spheres follow what they are around, else they stay where they were added
  std::vector<float> Distances;  // metres at which the bands of distance end, nearest first

  int32_t GetId() const { return Id; }
};

using IScriptableCullingGroupDataRepository = core::IMultiObjectDataRepository<ScriptableCullingGroupData, int32_t>;
class ScriptableCullingGroupDataRepository final
    : public core::MultiObjectDataRepository<ScriptableCullingGroupData, int32_t> {
 public:
  std::string_view FilePath() const override { return "scriptable_culling_group.json"; }
};

// Watches up to a fixed number of spheres, and tells each whether it is seen and how far it is.
class ScriptableCullingGroup {
 public:
  ScriptableCullingGroup(int32_t groupId, int32_t baseCapacity, std::vector<float> distances, bool isDynamic);
  ScriptableCullingGroup(const ScriptableCullingGroup&) = delete;
  ScriptableCullingGroup& operator=(const ScriptableCullingGroup&) = delete;
  ~ScriptableCullingGroup();

  // One that is in a group already stays there.
  void AddLodGroup(ScriptableLodGroup& lodGroup);
  void RemoveLodGroup(ScriptableLodGroup& lodGroup);
  // Distances are measured from it, too. Null: none.
  void SetTargetCamera(engine::Camera* camera);
  void SetEnabled(bool enabled) { _cullingGroup.SetEnabled(enabled); }
  void Tick();

 private:
  const int32_t _groupId;
  const bool _isDynamic;
  std::vector<engine::BoundingSphere> _boundingSpheres;  // as many as there can be; shared with the next one
  engine::CullingGroup _cullingGroup;
  std::vector<ScriptableLodGroup*> _scriptableLodGroups;  // those of the first spheres
};

}  // namespace battle
