#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/scripting/Blackboard.h"

namespace core {

// How scripts may refer to a blackboard.
enum class BlackboardMode : int32_t {
  System = 0,   // not at all: the program makes it
  Shared = 1,   // all of them see the same variables
  Internal = 2  // each gets variables of its own
};
void Describe(engine::TypeBuilder<BlackboardMode>& t);

struct BlackboardPropertyData {
  ENGINE_RECORD(BlackboardPropertyData)
  UniqueId Id = UniqueId::New();
  std::string Name;  // for designers
  std::shared_ptr<const IBlackboardProperty> Value;
};

// What a blackboard holds when it is made.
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

// Variables are always clones of those in the data. What is missing there is logged and left out.
namespace BlackboardFactory {

// Empty when there is no such blackboard.
std::unique_ptr<Blackboard> Create(const IBlackboardDataRepository& repository, const UniqueId& blackboardId,
                                   const IBlackboard* parent = nullptr);
std::unique_ptr<Blackboard> Create(std::span<const BlackboardPropertyData> propertyList,
                                   const IBlackboard* parent = nullptr);
void AddProperties(Blackboard& blackboard, std::span<const BlackboardPropertyData> propertyList);

}  // namespace BlackboardFactory

// The blackboards that the program itself makes; ids are in the gameplay constants.
struct BlackboardPredefinedIds {
  ENGINE_RECORD(BlackboardPredefinedIds)
  UniqueId SessionBlackboardId;  // the parent of all
  UniqueId PlayerBlackboardId;   // of one player's scripts
  UniqueId QuestBlackboardId;    // of one quest's
  UniqueId ScriptBlackboardId;   // of each running script
  UniqueId AiSharedBlackboardId;
  UniqueId AiPrivateBlackboardId;  // of one bot
};

// The variables that the program writes or reads itself.
struct BlackboardRuntimePropertyIds {
  ENGINE_RECORD(BlackboardRuntimePropertyIds)
  // Of the session.
  UniqueId TimeSinceStartup;            // FloatProperty, moves on every frame
  UniqueId DemonstrationModeEnabled;    // BooleanProperty
  UniqueId PerformanceTestModeEnabled;  // BooleanProperty
  // Of a player.
  UniqueId OwnerPlayerId;  // IntegerProperty
  // Of a script.
  UniqueId PersonalPlayerScript;  // BooleanProperty: the script runs once for each player
  // Of a bot.
  UniqueId AiPlayerId;                  // IntegerProperty
  UniqueId CanChangeWeaponInIdleState;  // BooleanProperty
  // Of a quest.
  UniqueId QuestId;                  // UniqueIdProperty
  UniqueId QuestActiveStageIndexId;  // IntegerProperty
  UniqueId QuestIsCompletedId;       // BooleanProperty
};

}  // namespace core
