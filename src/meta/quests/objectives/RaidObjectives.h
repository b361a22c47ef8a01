#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/events/ItemEvents.h"
#include "items/model/IItemsFilter.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/objectives/EventObjective.h"
#include "meta/session/SessionEvents.h"

// The kinds of objectives for actions in raids. Objectives for items that the player takes out of a raid are in
// CarriedItemsObjectives.h. Missing filters accept everything.
namespace meta {

// Counts events of one class, if they are about the player of the quest.
template <class Kind, class Event>
class PlayerEventObjective : public EventObjective<Kind, Event> {
 protected:
  virtual int64_t CountOwn(const Event& /*event*/, const ChangeQuestProgressContext& /*context*/) const { return 1; }

 private:
  int64_t Count(const Event& event, const ChangeQuestProgressContext& context) const final {
    return event.PlayerId == context.PlayerId ? CountOwn(event, context) : 0;
  }
};

// --- Start, end and places of a raid

class EnterSessionObjective final : public PlayerEventObjective<EnterSessionObjective, StartedSessionEventArgs> {
 public:
  ENGINE_TYPE(EnterSessionObjective)
};

class LeaveSessionAliveObjective final : public PlayerEventObjective<LeaveSessionAliveObjective, EscapedEventArgs> {
 public:
  ENGINE_TYPE(LeaveSessionAliveObjective)
};

class BattleFinishedObjective final : public PlayerEventObjective<BattleFinishedObjective, BattleFinishedEventArgs> {
 public:
  ENGINE_TYPE(BattleFinishedObjective)
  std::optional<std::vector<FinishedBattleResult>> BattleResults;  // without a list, any result counts

 private:
  int64_t CountOwn(const BattleFinishedEventArgs& finished, const ChangeQuestProgressContext& context) const override;
};

class EnterLocationObjective final : public PlayerEventObjective<EnterLocationObjective, LocationInteractionEventArgs> {
 public:
  ENGINE_TYPE(EnterLocationObjective)
  int32_t LocationId = 0;

 private:
  int64_t CountOwn(const LocationInteractionEventArgs& interaction, const ChangeQuestProgressContext&) const override {
    return interaction.LocationId == LocationId && interaction.InteractionType == LocationInteractionType::Enter;
  }
};

// Only the client can judge this objective, and reports it.
class ClientConfirmedObjective final
    : public PlayerEventObjective<ClientConfirmedObjective, ClientObjectiveProgressConfirmationEventArgs> {
 public:
  ENGINE_TYPE(ClientConfirmedObjective)
};

// --- Characters

class KillObjective final : public EventObjective<KillObjective, KillEventArgs> {
 public:
  ENGINE_TYPE(KillObjective)
  items::ItemsFilterPtr VictimFilter;  // for the victim's authenticator chip, which describes the victim

 private:
  int64_t Count(const KillEventArgs& kill, const ChangeQuestProgressContext& context) const override;
};

class DissectObjective final : public QuestObjectiveKind<DissectObjective> {
 public:
  ENGINE_TYPE(DissectObjective)
  enum class DissectionType : int32_t { Everything = 0, Body = 1, Item = 2 };
  DissectionType DissectType = DissectionType::Everything;
  items::ItemsFilterPtr ItemsFilter;  // not used for bodies

 private:
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) override;
};
void Describe(engine::TypeBuilder<DissectObjective::DissectionType>& t);

// --- Objects and items

class InteractWithActiveObjectOnSceneObjective final
    : public PlayerEventObjective<InteractWithActiveObjectOnSceneObjective, ActiveObjectOnSceneInteractionEventArgs> {
 public:
  ENGINE_TYPE(InteractWithActiveObjectOnSceneObjective)
  int32_t ObjectId = 0;

 private:
  int64_t CountOwn(const ActiveObjectOnSceneInteractionEventArgs& interaction,
                   const ChangeQuestProgressContext&) const override {
    return interaction.ObjectId == ObjectId;
  }
};

class InteractWithItemObjective final
    : public PlayerEventObjective<InteractWithItemObjective, InteractWithItemEventArgs> {
 public:
  ENGINE_TYPE(InteractWithItemObjective)
  items::ItemsFilterPtr Filter;

 private:
  int64_t CountOwn(const InteractWithItemEventArgs& interaction,
                   const ChangeQuestProgressContext& context) const override;
};

class InspectItemsContainerObjective final
    : public PlayerEventObjective<InspectItemsContainerObjective, items::ItemInspectedEventArgs> {
 public:
  ENGINE_TYPE(InspectItemsContainerObjective)
  items::ItemsFilterPtr Filter;

 private:
  int64_t CountOwn(const items::ItemInspectedEventArgs& inspected,
                   const ChangeQuestProgressContext& context) const override;
};

// Place items in an object of the map.
class PlaceItemObjective final : public PlayerEventObjective<PlaceItemObjective, items::ItemsPlacedEventArgs> {
 public:
  ENGINE_TYPE(PlaceItemObjective)
  items::ItemsFilterPtr ItemsFilter;  // the items that can be placed
  int32_t DestinationObjectId = 0;

 private:
  int64_t CountOwn(const items::ItemsPlacedEventArgs& placed, const ChangeQuestProgressContext& context) const override;
};

// Never complete if one of the filters is missing.
class SwapItemsObjective final : public PlayerEventObjective<SwapItemsObjective, items::ItemsSwapEvent> {
 public:
  ENGINE_TYPE(SwapItemsObjective)
  items::ItemsFilterPtr OriginItemFilter;
  items::ItemsFilterPtr TargetItemFilter;

 private:
  int64_t CountOwn(const items::ItemsSwapEvent& swap, const ChangeQuestProgressContext& context) const override;
};

// Items that exist only for a quest: they are handed over when the player leaves the raid with them.
class GivePhantomItemObjective final : public PlayerEventObjective<GivePhantomItemObjective, BattleFinishedEventArgs> {
 public:
  ENGINE_TYPE(GivePhantomItemObjective)
  items::ItemsFilterPtr ItemsFilter;

 private:
  int64_t CountOwn(const BattleFinishedEventArgs& finished, const ChangeQuestProgressContext& context) const override;
};

}  // namespace meta
