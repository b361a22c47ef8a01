/*
 * Builds the blackboards of a session from repository data. The constructor creates the root one,
 * sets its two mode flags and binds its startup time, which ticks then renew. Linking puts
 * variables of other blackboards into an existing one; shared blackboards are created at their
 * first link and kept in a map, so that later links reach the same variables.
 */
#include "battle/raid/scripting/SessionBlackboardManager.h"

#include "battle/client/modes/GameModesConfiguration.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"

namespace battle {

using core::BlackboardFactory::Create;

static const engine::Logger kLog = engine::Logger::Get("SessionBlackboardManager");

SessionBlackboardManager::SessionBlackboardManager(const core::IBlackboardDataRepository& blackboardDataRepository,
                                                   const items::IGameplayConstantsDataRepository& gameplayConstants)
    : _blackboardDataRepository(blackboardDataRepository) {
  const items::BlackboardSettingsData& settings = gameplayConstants.GetData().BlackboardSettings;
  _blackboard = Create(blackboardDataRepository, settings.PredefinedBlackboardIds.SessionBlackboardId);
  const core::BlackboardRuntimePropertyIds& ids = settings.RuntimePropertyIds;
  auto* demonstration = _blackboard->Get<core::BooleanProperty>(ids.DemonstrationModeEnabled);
  auto* performanceTest = _blackboard->Get<core::BooleanProperty>(ids.PerformanceTestModeEnabled);
  // Both flags are required. If one is missing, neither is set and the time stays unbound, which
  // turns the later ticks into no-ops.
  if (!demonstration || !performanceTest) {
    kLog.Error("Can't initialize session blackboard propeties!");
    return;
  }
  demonstration->Value = GameModesConfiguration::IsDemonstration();
  performanceTest->Value = GameModesConfiguration::IsPerformanceTest();

  _timeSinceStartup = _blackboard->Get<core::FloatProperty>(ids.TimeSinceStartup);
  // Unlike the flags, the time may be absent from the data and is then added here. The raw pointer
  // has to be taken before the move empties `time`.
  if (!_timeSinceStartup) {
    auto time = std::make_shared<core::FloatProperty>();
    _timeSinceStartup = time.get();
    _blackboard->Add(ids.TimeSinceStartup, std::move(time));
  }
  // Gives the time a value at once, before the first tick.
  UpdateRuntimePropertiesValues();
}

void SessionBlackboardManager::UpdateRuntimePropertiesValues() {
  if (_timeSinceStartup) _timeSinceStartup->Value = static_cast<float>(engine::FrameClock::Get().SinceStart());
}

std::unique_ptr<core::Blackboard> SessionBlackboardManager::CreateBlackboard(const core::UniqueId& blackboardId,
                                                                             const core::IBlackboard* parent) const {
  return Create(_blackboardDataRepository, blackboardId, parent ? parent : _blackboard.get());
}

void SessionBlackboardManager::LinkReferencedBlackboards(
    core::Blackboard& blackboard, std::span<const core::BlackboardReferenceData> blackboardReferences) {
  for (const core::BlackboardReferenceData& reference : blackboardReferences)
    LinkReferencedBlackboard(blackboard, reference.BlackboardId);
}

void SessionBlackboardManager::LinkReferencedBlackboard(core::Blackboard& blackboard,
                                                        const core::UniqueId& blackboardId) {
  // Hands over the shared pointers, not new properties, so both blackboards hold the same objects.
  const auto link = [&](const core::Blackboard& referenced) {
    referenced.Traverse([&](const core::UniqueId& id, const std::shared_ptr<core::IBlackboardProperty>& property) {
      blackboard.Add(id, property);
    });
  };
  const core::BlackboardData* data = _blackboardDataRepository.TryGetData(blackboardId);
  if (!data) {
    kLog.Error("Can't find blackboard data! (blackboardId={BlackboardId})", blackboardId);
  } else if (data->Mode == core::BlackboardMode::Internal) {
    // This blackboard is a temporary that is gone after the statement. Its properties live on
    // through the shared pointers, and each link gets a fresh set.
    link(*Create(_blackboardDataRepository, blackboardId));
  } else if (data->Mode == core::BlackboardMode::Shared) {
    // A new id yields an empty entry, which the next line fills. When two scripts link the same
    // id, the first creates the blackboard and the second finds it, so a value written by one is
    // seen by the other.
    std::unique_ptr<core::Blackboard>& shared = _sharedBlackboardReferences[blackboardId];
    if (!shared) shared = Create(_blackboardDataRepository, blackboardId);
    link(*shared);
  } else {
    kLog.Error("Blackboard is not able to be referenced (blackboardId={BlackboardId};mode={Mode})", blackboardId,
               static_cast<int32_t>(data->Mode));
  }
}

}  // namespace battle
