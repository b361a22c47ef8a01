#pragma once

#include <cstdint>
#include <typeinfo>

#include "core/scripting/Blackboard.h"
#include "items/data/GameplayConstantsData.h"

namespace core {
struct BehaviorScriptSettings;
}

namespace battle {

// Runs the behaviour scripts of a session.
class IScriptingManager {
 public:
  virtual ~IScriptingManager() = default;

  virtual const core::BlackboardRuntimePropertyIds& RuntimePropertyIds() const = 0;
  // `scriptIndex` is the script's place in the quest's list of scripts, for the log.
  virtual void RunScriptForQuest(const core::BehaviorScriptSettings& scriptSettings, const core::UniqueId& questId,
                                 const core::UniqueId& questDataId, int32_t playerId, int32_t scriptIndex) = 0;
  // The blackboard that all scripts of the quest share; null before the first script runs.
  virtual core::Blackboard* GetQuestBlackboard(const core::UniqueId& questId) const = 0;
  // Adds a service that script nodes can get from their context, by exactly the type T. Throws for a second T.
  template <class T>
  void AddInstanceIntoContext(T* instance) {
    AddInstance(typeid(T), instance);
  }

 protected:
  virtual void AddInstance(const std::type_info& type, void* instance) = 0;
};

// For clients: does nothing, since scripts run on the server.
class NullScriptingManger final : public IScriptingManager {
 public:
  explicit NullScriptingManger(const items::IGameplayConstantsDataRepository& gameplayConstants)
      : _runtimePropertyIds(gameplayConstants.GetData().BlackboardSettings.RuntimePropertyIds) {}

  const core::BlackboardRuntimePropertyIds& RuntimePropertyIds() const override { return _runtimePropertyIds; }
  void RunScriptForQuest(const core::BehaviorScriptSettings&, const core::UniqueId&, const core::UniqueId&, int32_t,
                         int32_t) override {}
  core::Blackboard* GetQuestBlackboard(const core::UniqueId&) const override { return nullptr; }

 protected:
  void AddInstance(const std::type_info&, void*) override {}

 private:
  const core::BlackboardRuntimePropertyIds& _runtimePropertyIds;
};

}  // namespace battle
