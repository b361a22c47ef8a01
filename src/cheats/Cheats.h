/*
 * Declares the kinds of cheat that a catalogue entry can hold, each as a small set of parameters
 * plus a factory method for one operation. An entry reaches them through ICheat, so its code needs
 * no knowledge of the concrete class. The public fields are the settings described in Cheats.cpp,
 * and CreateCheatOperation copies them into a new operation. The classes hold no running state,
 * which lets an entry share its cheat as a const object.
 */
#pragma once

#include <vector>

#include "cheats/CheatOperationData.h"
#include "engine/base/Time.h"
#include "items/account/AccountCounters.h"
#include "items/resources/ItemWithOptionalContainer.h"
#include "meta/state/PartialWipeParameter.h"

// The cheats for the catalogue. AccountCheatOperations.h and QuestCheatOperations.h describe their effects.
namespace cheats {

// Creating the operation does not shorten anything yet; the effect comes when the operation is
// executed.
class BoostBuildingCheat final : public ICheat {
 public:
  // The class body shows no other declaration of Describe, so the macro has to supply the one that
  // Cheats.cpp defines.
  ENGINE_TYPE(BoostBuildingCheat)
  float DurationLeft = 0;
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

// Has the same setting as the building boost but makes a different request, so the two are
// separate types.
class BoostCraftingCheat final : public ICheat {
 public:
  ENGINE_TYPE(BoostCraftingCheat)
  float DurationLeft = 0;
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

class BoostStartedMissionsCheat final : public ICheat {
 public:
  ENGINE_TYPE(BoostStartedMissionsCheat)
  float DurationLeft = 0;
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

// The flag is off by default, so an entry has to ask for it explicitly.
class CompleteDynamicQuestsCheat final : public ICheat {
 public:
  ENGINE_TYPE(CompleteDynamicQuestsCheat)
  bool GetNewDynamicQuestInstantly = false;
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

class CompleteActiveQuestsCheat final : public ICheat {
 public:
  ENGINE_TYPE(CompleteActiveQuestsCheat)
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

// Kept apart from CompleteActiveQuestsCheat because its request is a different type.
class CompleteActiveQuestsAndGetRewardsCheat final : public ICheat {
 public:
  ENGINE_TYPE(CompleteActiveQuestsAndGetRewardsCheat)
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

class CompleteActiveEventCheat final : public ICheat {
 public:
  ENGINE_TYPE(CompleteActiveEventCheat)
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

class ForceUpdateShopCheat final : public ICheat {
 public:
  ENGINE_TYPE(ForceUpdateShopCheat)
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

// The only cheat here whose operation CheatingManager may hold back before it is executed.
class InvokePartialWipeCheat final : public ICheat {
 public:
  ENGINE_TYPE(InvokePartialWipeCheat)
  std::optional<meta::PartialWipeParameter> PartialWipeRequested;
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

// With the default of 0 the request asks for no added levels.
class LevelUpAccountCheat final : public ICheat {
 public:
  ENGINE_TYPE(LevelUpAccountCheat)
  int32_t AddLevelsCount = 0;
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

class MaxEverythingCheat final : public ICheat {
 public:
  ENGINE_TYPE(MaxEverythingCheat)
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

// The items are fixed in the catalogue, in contrast to SendItemToMailboxCheat, where they are
// chosen later. An empty list is passed on as an empty list.
class SendItemsToMailboxCheat final : public ICheat {
 public:
  ENGINE_TYPE(SendItemsToMailboxCheat)
  std::vector<items::ItemWithOptionalContainer> ItemsToSendList;
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

// The code that executes the operation has to set the item.
class SendItemToMailboxCheat final : public ICheat {
 public:
  ENGINE_TYPE(SendItemToMailboxCheat)
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

// Offers the finished count only; the operation has a survived count as well, which this class
// does not set.
class SetBattleSessionsFinishedCountCheat final : public ICheat {
 public:
  ENGINE_TYPE(SetBattleSessionsFinishedCountCheat)
  int32_t SessionsFinishedCount = 0;
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

// If neither field is set, the operation carries the counter SessionNumber with the value 0, so an
// entry should name its counter explicitly.
class SetCounterValueCheat final : public ICheat {
 public:
  ENGINE_TYPE(SetCounterValueCheat)
  items::CounterType Counter = items::CounterType::SessionNumber;
  int32_t CounterValue = 0;
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

// The delta is relative, so using the same entry twice sends the same step twice.
class StepForwardActiveCalendarCheat final : public ICheat {
 public:
  ENGINE_TYPE(StepForwardActiveCalendarCheat)
  engine::Duration StepForwardDelta;
  CheatOperationPtr CreateCheatOperation(const core::LocalizedReference& localizedName) const override;
};

}  // namespace cheats
