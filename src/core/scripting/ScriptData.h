#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/scripting/AbstractNode.h"
#include "core/scripting/BlackboardData.h"
#include "core/scripting/BlackboardParams.h"

namespace core {

// A behaviour script, as design data describes it.
struct BehaviorTreeScriptData {
  ENGINE_RECORD(BehaviorTreeScriptData)
  UniqueId Id;
  std::string Name;
  bool ForSubtree = false;                                   // the script is run by a node of another script
  std::vector<BlackboardPropertyData> Properties;            // the script's own variables
  std::vector<BlackboardReferenceData> ExternalBlackboards;  // other blackboards that the script can access
  std::shared_ptr<const AbstractNode> RootNode;              // the template: clone it before use

  const UniqueId& GetId() const { return Id; }
};

// The scripts of maps and quests. Scripts of bots have a repository of their own.
class IGameBehaviorScriptDataRepository : public IMultiObjectDataRepository<BehaviorTreeScriptData, UniqueId> {};

class GameBehaviorScriptDataRepository final
    : public MultiObjectDataRepository<BehaviorTreeScriptData, UniqueId, IGameBehaviorScriptDataRepository> {
 public:
  std::string_view FilePath() const override { return "game_behavior_scripts.json"; }
};

// The id of a script to start, with new values for some of its variables.
struct BehaviorScriptSettings {
  ENGINE_RECORD(BehaviorScriptSettings)
  UniqueId ScriptId;
  std::vector<std::shared_ptr<const IBlackboardPropertySettings>> BlackboardProperties;
};

}  // namespace core
