#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/scripting/Blackboard.h"

namespace core {

// How scripts may use a blackboard.
enum class BlackboardMode : int32_t {
  System = 0,   // scripts can't refer to it: the code makes it
  Shared = 1,   // all scripts use the same variables
  Internal = 2  // each script has its own variables
};
void Describe(engine::TypeBuilder<BlackboardMode>& t);

struct BlackboardPropertyData {
  ENGINE_RECORD(BlackboardPropertyData)
  UniqueId Id = UniqueId::New();
  std::string Name;  // for designers
  std::shared_ptr<const IBlackboardProperty> Value;
};

// The initial content of a blackboard.
struct BlackboardData {
  ENGINE_RECORD(BlackboardData)
  UniqueId Id = UniqueId::New();
  std::string Name;  // for designers
  BlackboardMode Mode = BlackboardMode::System;
  std::vector<BlackboardPropertyData> Properties;

  const UniqueId& GetId() const { return Id; }
};

struct BlackboardReferenceData {
  ENGINE_RECORD(BlackboardReferenceData)
  UniqueId BlackboardId;
};

using IBlackboardDataRepository = IMultiObjectDataRepository<BlackboardData, UniqueId>;

class BlackboardDataRepository final : public MultiObjectDataRepository<BlackboardData, UniqueId> {
 public:
  std::string_view FilePath() const override { return "blackboard_properties.json"; }
};

// Make blackboards with clones of the variables in design data. Missing variables are logged and left out.
namespace BlackboardFactory {

// Returns an empty blackboard for an unknown id.
std::unique_ptr<Blackboard> Create(const IBlackboardDataRepository& repository, const UniqueId& blackboardId,
                                   const IBlackboard* parent = nullptr);
std::unique_ptr<Blackboard> Create(std::span<const BlackboardPropertyData> propertyList,
                                   const IBlackboard* parent = nullptr);
void AddProperties(Blackboard& blackboard, std::span<const BlackboardPropertyData> propertyList);

}  // namespace BlackboardFactory

// The ids of the blackboards that the code makes. They are in the gameplay constants.
struct BlackboardPredefinedIds {
  ENGINE_RECORD(BlackboardPredefinedIds)
  UniqueId SessionBlackboardId;  // the parent of all others
  UniqueId PlayerBlackboardId;   // for the scripts of one player
  UniqueId QuestBlackboardId;    // for the scripts of one quest
  UniqueId ScriptBlackboardId;   // for each running script
  UniqueId AiSharedBlackboardId;
  UniqueId AiPrivateBlackboardId;  // for one bot
};

// The ids of variables that the code reads or writes.
struct BlackboardRuntimePropertyIds {
  ENGINE_RECORD(BlackboardRuntimePropertyIds)
  // Variables of the session:
  UniqueId TimeSinceStartup;            // FloatProperty, changes in every frame
  UniqueId DemonstrationModeEnabled;    // BooleanProperty
  UniqueId PerformanceTestModeEnabled;  // BooleanProperty
  // Variables of a player:
  UniqueId OwnerPlayerId;  // IntegerProperty
  // Variables of a script:
  UniqueId PersonalPlayerScript;  // BooleanProperty: the script runs once for each player
  // Variables of a bot:
  UniqueId AiPlayerId;                  // IntegerProperty
  UniqueId CanChangeWeaponInIdleState;  // BooleanProperty
  // Variables of a quest:
  UniqueId QuestId;                  // UniqueIdProperty
  UniqueId QuestActiveStageIndexId;  // IntegerProperty
  UniqueId QuestIsCompletedId;       // BooleanProperty
};

}  // namespace core
