#pragma once

#include <cstdint>
#include <vector>

#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"
#include "items/damage/DamageComponents.h"

// Nodes of map scripts that hurt.
namespace battle {

class BattleSession;

struct ApplyDamageNodeData {
  ENGINE_RECORD(ApplyDamageNodeData)
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
  std::vector<int32_t> TargetBodyParts;  // each gets a hit of its own
  // Optional: the damage falls off with the distance to it.
  core::BlackboardPropertyParam<core::Vector3Property> DamageSourcePositionParam;
  core::PlayerPropertyParam PlayerParam;
};

// Hits all selected players at once.
class ApplyDamageNode final : public core::ScriptNode<ApplyDamageNode, ApplyDamageNodeData> {
 public:
  ENGINE_TYPE(ApplyDamageNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  void ApplyDamage(int32_t playerId, uint32_t tick) const;

  BattleSession* _battleSession = nullptr;
  const core::Vector3Property* _sourcePosition = nullptr;
};

// Makes a zone that lasts as long as the raid.
class CreateDamageZoneNode final : public core::AbstractNode {
 public:
  ENGINE_TYPE(CreateDamageZoneNode)
  std::unique_ptr<AbstractNode> Clone() const override;

 protected:
  bool OnInitialize() override { return Resolve(_battleSession); }
  core::NodeState OnUpdate() override;

 private:
  items::DamageZoneSettingsData _settings;
  bool _worldSize = false;  // around everything that there is
  core::Vector3Data _position;
  core::Vector3Data _size;
  BattleSession* _battleSession = nullptr;
};

}  // namespace battle
