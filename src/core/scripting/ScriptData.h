#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/scripting/AbstractNode.h"
#include "core/scripting/BlackboardData.h"
#include "core/scripting/BlackboardParams.h"

namespace core {

// A behaviour script.
struct BehaviorTreeScriptData {
  ENGINE_RECORD(BehaviorTreeScriptData)
  UniqueId Id;
  std::string Name;
  bool ForSubtree = false;                                   // is run below another script's node
  std::vector<BlackboardPropertyData> Properties;            // its own variables
  std::vector<BlackboardReferenceData> ExternalBlackboards;  // those that it sees besides
  std::shared_ptr<const AbstractNode> RootNode;              // the template: clone it

  const UniqueId& GetId() const { return Id; }
};

// The scripts of maps and quests. Those of bots have an interface and a file of their own.
class IGameBehaviorScriptDataRepository : public IMultiObjectDataRepository<BehaviorTreeScriptData, UniqueId> {};

class GameBehaviorScriptDataRepository final
    : public MultiObjectDataRepository<BehaviorTreeScriptData, UniqueId, IGameBehaviorScriptDataRepository> {
 public:
  std::string_view FilePath() const override { return "game_behavior_scripts.json"; }
};

// How design data starts a script: with other values for some of its variables.
struct BehaviorScriptSettings {
  ENGINE_RECORD(BehaviorScriptSettings)
  UniqueId ScriptId;
  std::vector<std::shared_ptr<const IBlackboardPropertySettings>> BlackboardProperties;
};

}  // namespace core
