#pragma once

#include <memory>
#include <span>

#include "core/scripting/BlackboardData.h"
#include "core/scripting/Properties.h"
#include "engine/base/OrderedMap.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"

namespace battle {

// Makes the blackboards of a session. Owns the root blackboard and those that scripts share, so it has to outlive all
// blackboards that it makes.
class SessionBlackboardManager final : public engine::ITickable {
 public:
  SessionBlackboardManager(const core::IBlackboardDataRepository& blackboardDataRepository,
                           const items::IGameplayConstantsDataRepository& gameplayConstants);

  void Tick() override { UpdateRuntimePropertiesValues(); }
  void UpdateRuntimePropertiesValues();

  // Without a parent, the session's root blackboard is the parent.
  std::unique_ptr<core::Blackboard> CreateBlackboard(const core::UniqueId& blackboardId,
                                                     const core::IBlackboard* parent = nullptr) const;
  void AddBlackboardProperties(core::Blackboard& blackboard,
                               std::span<const core::BlackboardPropertyData> propertyList) const {
    core::BlackboardFactory::AddProperties(blackboard, propertyList);
  }
  // Adds the variables of other blackboards: those of a shared blackboard itself, copies of those of an internal one.
  void LinkReferencedBlackboards(core::Blackboard& blackboard,
                                 std::span<const core::BlackboardReferenceData> blackboardReferences);

 private:
  void LinkReferencedBlackboard(core::Blackboard& blackboard, const core::UniqueId& blackboardId);

  const core::IBlackboardDataRepository& _blackboardDataRepository;
  std::unique_ptr<core::Blackboard> _blackboard;
  engine::OrderedMap<core::UniqueId, std::unique_ptr<core::Blackboard>> _sharedBlackboardReferences;
  core::FloatProperty* _timeSinceStartup = nullptr;  // null when the root blackboard lacks it
};

}  // namespace battle
