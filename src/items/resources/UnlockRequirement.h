#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/components/ShelterComponents.h"
#include "items/data/PriceDto.h"

namespace engine {
class Logger;
}

namespace items {

struct BuiltLeveledShelterModule {
  ENGINE_RECORD(BuiltLeveledShelterModule)
  core::UniqueId ShelterModuleFoundationId;
  int32_t MinLevel = 0;
};

// The progress that a player needs for something, such as a recipe or an offer.
struct UnlockRequirement {
  ENGINE_RECORD(UnlockRequirement)
  int32_t MinAccountLevel = 0;
  std::optional<std::vector<core::UniqueId>> CompletedQuestIds;
  std::optional<std::vector<BuiltLeveledShelterModule>> BuiltLeveledShelterModules;
  std::optional<std::vector<ItemAsResource>> Items;  // the price; checked and paid elsewhere
  core::LocalizedReference UnlockRequirementMessage;
};

// --- The progress of an account

class IAccountChecker {
 public:
  virtual ~IAccountChecker() = default;
  virtual bool IsLevelReached(int32_t accountLevel) const = 0;
};

class IQuestChecker {
 public:
  virtual ~IQuestChecker() = default;
  virtual bool IsCompleted(const core::UniqueId& questId) const = 0;
  virtual bool IsReadyToGiveReward(const core::UniqueId& questId) const = 0;
  virtual bool IsStageCompleted(const core::UniqueId& questId, int32_t stageIndex) const = 0;
};

class IShelterModuleChecker {
 public:
  virtual ~IShelterModuleChecker() = default;
  virtual bool IsShelterModuleBuilt(const BuiltLeveledShelterModule& builtLeveledShelterModule) const = 0;
  // Whether the module is built and has that status.
  virtual bool IsShelterModuleBuilt(const BuiltLeveledShelterModule& builtLeveledShelterModule,
                                    ShelterModuleStatus status) const = 0;
};

// Compares requirements with the progress of an account.
class UnlockRequirementChecker {
 public:
  // `logger` may be null. Otherwise it logs what is missing.
  UnlockRequirementChecker(const IAccountChecker& accountChecker, const IQuestChecker& questChecker,
                           const IShelterModuleChecker& shelterModuleChecker, const engine::Logger* logger = nullptr)
      : _accountChecker(accountChecker),
        _questChecker(questChecker),
        _shelterModuleChecker(shelterModuleChecker),
        _logger(logger) {}

  bool CheckAll(const UnlockRequirement& unlockRequirement) const;

  // Check single requirements, for lists on screens. True when the requirement isn't set.
  bool CheckAccountLevel(const UnlockRequirement& unlockRequirement) const;
  bool CheckCompletedQuest(const UnlockRequirement& unlockRequirement, size_t questIndex) const;
  bool CheckBuiltLeveledShelterModule(const UnlockRequirement& unlockRequirement, size_t moduleIndex) const;

 private:
  bool CheckQuests(const UnlockRequirement& unlockRequirement) const;
  bool CheckShelterModules(const UnlockRequirement& unlockRequirement) const;

  const IAccountChecker& _accountChecker;
  const IQuestChecker& _questChecker;
  const IShelterModuleChecker& _shelterModuleChecker;
  const engine::Logger* const _logger;
};

}  // namespace items
