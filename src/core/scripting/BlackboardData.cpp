/*
 * Registers the design data of blackboards with the type system and builds live blackboards from
 * it. The factory walks the property records and puts a clone of each value into a new blackboard,
 * so that running scripts change their own variables and not the data. One Create finds the
 * records in a repository by blackboard id; the other gets them directly and leaves the work to
 * AddProperties, which can also extend an existing blackboard.
 */
#include "core/scripting/BlackboardData.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace core {

void Describe(engine::TypeBuilder<BlackboardMode>& t) {
  t.Value("System", BlackboardMode::System).Value("Shared", BlackboardMode::Shared);
  t.Value("Internal", BlackboardMode::Internal);
}

// The registered names are string literals: renaming a C++ member doesn't change them, and a new
// field needs its own line here.
void BlackboardPropertyData::Describe(engine::TypeBuilder<BlackboardPropertyData>& t) {
  t.TypeId("BlackboardPropertyData");
  t.Field("Id", &BlackboardPropertyData::Id);
  t.Field("Name", &BlackboardPropertyData::Name);
  t.Field("Value", &BlackboardPropertyData::Value);
}

void BlackboardData::Describe(engine::TypeBuilder<BlackboardData>& t) {
  t.TypeId("BlackboardData");
  t.Field("Id", &BlackboardData::Id);
  t.Field("Name", &BlackboardData::Name);
  t.Field("Mode", &BlackboardData::Mode);
  t.Field("Properties", &BlackboardData::Properties);
}

void BlackboardReferenceData::Describe(engine::TypeBuilder<BlackboardReferenceData>& t) {
  t.TypeId("BlackboardReferenceData");
  t.Field("BlackboardId", &BlackboardReferenceData::BlackboardId);
}

void BlackboardPredefinedIds::Describe(engine::TypeBuilder<BlackboardPredefinedIds>& t) {
  t.Field("SessionBlackboardId", &BlackboardPredefinedIds::SessionBlackboardId);
  t.Field("PlayerBlackboardId", &BlackboardPredefinedIds::PlayerBlackboardId);
  t.Field("QuestBlackboardId", &BlackboardPredefinedIds::QuestBlackboardId);
  t.Field("ScriptBlackboardId", &BlackboardPredefinedIds::ScriptBlackboardId);
  t.Field("AiSharedBlackboardId", &BlackboardPredefinedIds::AiSharedBlackboardId);
  t.Field("AiPrivateBlackboardId", &BlackboardPredefinedIds::AiPrivateBlackboardId);
}

void BlackboardRuntimePropertyIds::Describe(engine::TypeBuilder<BlackboardRuntimePropertyIds>& t) {
  using Ids = BlackboardRuntimePropertyIds;
  t.Field("TimeSinceStartup", &Ids::TimeSinceStartup);
  t.Field("DemonstrationModeEnabled", &Ids::DemonstrationModeEnabled);
  t.Field("PerformanceTestModeEnabled", &Ids::PerformanceTestModeEnabled);
  t.Field("OwnerPlayerId", &Ids::OwnerPlayerId);
  t.Field("PersonalPlayerScript", &Ids::PersonalPlayerScript);
  t.Field("AiPlayerId", &Ids::AiPlayerId);
  t.Field("CanChangeWeaponInIdleState", &Ids::CanChangeWeaponInIdleState);
  t.Field("QuestId", &Ids::QuestId);
  t.Field("QuestActiveStageIndexId", &Ids::QuestActiveStageIndexId);
  t.Field("QuestIsCompletedId", &Ids::QuestIsCompletedId);
}

namespace BlackboardFactory {

static const engine::Logger kLog = engine::Logger::Get("BlackboardFactory");

std::unique_ptr<Blackboard> Create(const IBlackboardDataRepository& repository, const UniqueId& blackboardId,
                                   const IBlackboard* parent) {
  // Made before the lookup, so that even for an unknown id the caller gets a blackboard that still
  // finds the variables of its parent.
  auto blackboard = std::make_unique<Blackboard>(parent);
  const BlackboardData* data = repository.TryGetData(blackboardId);
  if (!data) {
    kLog.Error("Can't find blackboard data! (blackboardId={BlackboardId})", blackboardId);
    return blackboard;
  }
  for (const BlackboardPropertyData& property : data->Properties) {
    // A null entry would end the search of Blackboard::Get at this blackboard. Without the entry,
    // a variable of the parent with the same id stays reachable.
    if (property.Value) {
      // The data can serve for further blackboards, so its value must stay as it is. The clone is
      // what scripts set and add to.
      blackboard->Add(property.Id, property.Value->Clone());
    } else {
      kLog.Error("Blackboard property value is null! (blackboardId={BlackboardId};propertyId={PropertyId})",
                 blackboardId, property.Id);
    }
  }
  return blackboard;
}

std::unique_ptr<Blackboard> Create(std::span<const BlackboardPropertyData> propertyList, const IBlackboard* parent) {
  auto blackboard = std::make_unique<Blackboard>(parent);
  AddProperties(*blackboard, propertyList);
  return blackboard;
}

// The order matters when ids repeat, because Blackboard::Add keeps the first variable. Records
// with the values 1 and 2 for the same id leave 1 and log an error, and a variable that was in the
// blackboard before the call also wins over a record.
void AddProperties(Blackboard& blackboard, std::span<const BlackboardPropertyData> propertyList) {
  for (const BlackboardPropertyData& property : propertyList) {
    if (property.Value) {
      blackboard.Add(property.Id, property.Value->Clone());
    } else {
      kLog.Error("Blackboard property value is null! (propertyId={PropertyId})", property.Id);
    }
  }
}

}  // namespace BlackboardFactory

}  // namespace core
