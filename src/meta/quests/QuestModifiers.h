#pragma once

#include <cstdint>
#include <vector>

#include "items/model/IItemsFilter.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/objectives/QuestObjective.h"
#include "meta/session/SessionEvents.h"
#include "meta/state/PartialWipeParameter.h"

// The kinds of modifiers. Some of them have a state, for one active quest. The meta server makes quests anew for each
// event, so that state only lasts in raids.
namespace meta {

template <class Kind>
class QuestModifierKind : public IQuestModifier {
 public:
  std::shared_ptr<IQuestModifier> CloneStaticData() const override {
    return std::make_shared<Kind>(static_cast<const Kind&>(*this));
  }
};

// --- Modifiers that only mark a quest, stage or objective for other rules. They match every event

template <class Kind>
class QuestMarkModifier : public QuestModifierKind<Kind> {
 public:
  ModifierHandleResult Handle(const ChangeQuestProgressContext&) override { return ModifierHandleResult::Matches; }
};

// On an objective: completing the objective completes its stage.
class ForceCompleteStageOnObjectiveCompleted final : public QuestMarkModifier<ForceCompleteStageOnObjectiveCompleted> {
 public:
  ENGINE_TYPE(ForceCompleteStageOnObjectiveCompleted)
};

class ObjectiveIsOptionalModifier final : public QuestMarkModifier<ObjectiveIsOptionalModifier> {
 public:
  ENGINE_TYPE(ObjectiveIsOptionalModifier)
};

// The quest is shown on that map.
class ShowOnMapModifier final : public QuestMarkModifier<ShowOnMapModifier> {
 public:
  ENGINE_TYPE(ShowOnMapModifier)
  int32_t MapId = 0;
};

// On a quest: completing the quest wipes the account partially.
class RequestPartialWipeOnQuestCompleted final : public QuestMarkModifier<RequestPartialWipeOnQuestCompleted> {
 public:
  ENGINE_TYPE(RequestPartialWipeOnQuestCompleted)
  engine::OrderedMap<QuestCompletionType, PartialWipeParameter> CompletionTypeToParameter;
};

// --- Modifiers that select the kills and hits that count

template <class Kind>
class AssaultModifier : public QuestModifierKind<Kind> {
 public:
  ModifierHandleResult Handle(const ChangeQuestProgressContext& context) final {
    const auto* assault = engine::As<AssaultingEventArgsBase>(&context.GameEvent);
    const bool matches = !assault || !assault->IsPlayerAssaulter(context.PlayerId) || IsMatched(*assault, context);
    return matches ? ModifierHandleResult::Matches : ModifierHandleResult::NotMatches;
  }

 protected:
  virtual bool IsMatched(const AssaultingEventArgsBase& assault, const ChangeQuestProgressContext& context) const = 0;
};

class ByWeaponModifier final : public AssaultModifier<ByWeaponModifier> {
 public:
  ENGINE_TYPE(ByWeaponModifier)
  items::ItemsFilterPtr ItemsFilter;

 private:
  bool IsMatched(const AssaultingEventArgsBase& assault, const ChangeQuestProgressContext& context) const override;
};

class EnemyTypeModifier final : public AssaultModifier<EnemyTypeModifier> {
 public:
  ENGINE_TYPE(EnemyTypeModifier)
  CharacterType EnemyType = CharacterType::Talven;

 private:
  bool IsMatched(const AssaultingEventArgsBase& assault, const ChangeQuestProgressContext&) const override {
    return assault.VictimCharacterType == EnemyType;
  }
};

class FromDistanceModifier final : public AssaultModifier<FromDistanceModifier> {
 public:
  ENGINE_TYPE(FromDistanceModifier)
  float Distance = 0;  // the minimum, in metres

 private:
  bool IsMatched(const AssaultingEventArgsBase& assault, const ChangeQuestProgressContext&) const override {
    return assault.FromDistance >= Distance;
  }
};

class OnBodyPartModifier final : public AssaultModifier<OnBodyPartModifier> {
 public:
  ENGINE_TYPE(OnBodyPartModifier)
  std::vector<int32_t> BodyParts;

 private:
  bool IsMatched(const AssaultingEventArgsBase& assault, const ChangeQuestProgressContext&) const override;
};

// --- Modifiers that select the trades that count

class WithShoppingNpcModifier final : public QuestModifierKind<WithShoppingNpcModifier> {
 public:
  ENGINE_TYPE(WithShoppingNpcModifier)
  std::vector<core::UniqueId> NpcIds;

  ModifierHandleResult Handle(const ChangeQuestProgressContext& context) override;
};

// --- Modifiers that reset progress, or complete a stage

class ChangeStageProgressModifier final : public QuestModifierKind<ChangeStageProgressModifier> {
 public:
  ENGINE_TYPE(ChangeStageProgressModifier)
  enum class ProgressChangeType : int32_t { Restart = 0, Complete = 1 };

  bool OnLogin = false;
  bool OnEnterSession = false;
  bool OnSessionFinished = false;
  ProgressChangeType ProgressChange = ProgressChangeType::Restart;

  // At a login, or at the start of a raid.
  bool ShouldBeCompleted(bool onLogin, bool onEnterSession) const {
    return ProgressChange == ProgressChangeType::Complete && IsTime(onLogin, onEnterSession);
  }
  bool ShouldBeRestarted(bool onLogin, bool onEnterSession) const {
    return ProgressChange == ProgressChangeType::Restart && IsTime(onLogin, onEnterSession);
  }
  ModifierHandleResult Handle(const ChangeQuestProgressContext& context) override;

 private:
  bool IsTime(bool onLogin, bool onEnterSession) const {
    return (onLogin && OnLogin) || (onEnterSession && OnEnterSession);
  }
};
void Describe(engine::TypeBuilder<ChangeStageProgressModifier::ProgressChangeType>& t);

class InOneSessionModifier final : public QuestModifierKind<InOneSessionModifier> {
 public:
  ENGINE_TYPE(InOneSessionModifier)
  ModifierHandleResult Handle(const ChangeQuestProgressContext& context) override;
};

class WithoutDeathModifier final : public QuestModifierKind<WithoutDeathModifier> {
 public:
  ENGINE_TYPE(WithoutDeathModifier)
  ModifierHandleResult Handle(const ChangeQuestProgressContext& context) override;
};

// --- Modifiers for the player's location

class OnMapModifier final : public QuestModifierKind<OnMapModifier> {
 public:
  ENGINE_TYPE(OnMapModifier)
  int32_t MapId = 0;

  ModifierHandleResult Handle(const ChangeQuestProgressContext& context) override;

 private:
  bool _mapMatches = false;
};

class OnLocationModifier final : public QuestModifierKind<OnLocationModifier> {
 public:
  ENGINE_TYPE(OnLocationModifier)
  int32_t LocationId = 0;

  ModifierHandleResult Handle(const ChangeQuestProgressContext& context) override;

 private:
  bool _locationMatches = false;
};

class OnExitZoneModifier final : public QuestModifierKind<OnExitZoneModifier> {
 public:
  ENGINE_TYPE(OnExitZoneModifier)
  int32_t ExitZoneId = 0;

  ModifierHandleResult Handle(const ChangeQuestProgressContext& context) override;

 private:
  bool _exitZoneMatches = false;
};

// --- Modifiers for the player's items

// The filter checks the items that the player has brought into the raid.
class CompatibleWithFilterInSessionModifier final : public QuestModifierKind<CompatibleWithFilterInSessionModifier> {
 public:
  ENGINE_TYPE(CompatibleWithFilterInSessionModifier)
  items::ItemsFilterPtr ItemsFilter;

  ModifierHandleResult Handle(const ChangeQuestProgressContext& context) override;
};

class WhileCarryingItemModifier final : public QuestModifierKind<WhileCarryingItemModifier> {
 public:
  ENGINE_TYPE(WhileCarryingItemModifier)
  items::ItemsFilterPtr ItemsFilter;
  bool ShouldBeEquipped = false;  // in a slot, not in a container or in the inventory

  ModifierHandleResult Handle(const ChangeQuestProgressContext& context) override;
};

}  // namespace meta
