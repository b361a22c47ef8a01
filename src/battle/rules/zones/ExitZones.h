#pragma once

#include <cstdint>
#include <span>

#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/System.h"
#include "engine/scene/Component.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/IItemsFilter.h"
#include "items/model/ItemTemplatesRepository.h"

namespace engine {
class CommandBuffer;
class LayoutRegistry;
}  // namespace engine

// The exits of a raid. Each player may use some of a map's exits. To leave, the player has to stay in the exit for a
// while, and the exit has to be open and accept the player's items.
namespace battle {

// --- Components of an exit

struct ExitZone {
  core::UniqueId TemplateId;  // of the exit's item, which has the time to exit
  float TimeToExit = 10;      // seconds
  bool MainExit = false;
  int32_t UniqueId = 0;     // the same on server and clients
  int32_t ExitZoneId = -1;  // set by design; -1: none
  // The items whose looks mark the exit on the ground, while it is open and while it is closed. Empty: no mark.
  core::UniqueId ActiveZoneHighlightItemTemplateId;
  core::UniqueId DisabledZoneHighlightItemTemplateId;
};

// The exit opens so many seconds after the main time has begun.
struct ExitZoneActivateByTimer {
  float ActivationDelay = 0;
};

// For each filter, one of the player's items has to pass it. Either filter may be null.
struct ExitZoneActivateConditions {
  items::ItemsFilterPtr CarriedItemsFilter;
  items::ItemsFilterPtr EquippedItemsFilter;
};

struct ExitZoneActiveTag {};    // the exit is open; on a client: for its player
struct ExitZoneAssignedTag {};  // on a client: its player may use the exit; on a server: the exit is complete
// Only on clients:
struct ExitZoneConditionsAreMetTag {};  // the exit accepts the player's items
struct ExitZoneChangedTag {};           // the mark of the exit has to be brought up to date

// A list on an exit: the characters that are leaving through it.
struct ExitCandidate {
  engine::Entity Candidate;
  uint32_t LeaveCountdownStartTick = 0;
};

// --- Components of a player's character

struct PlayerExitZoneAssigment {
  engine::Entity ExitZoneEntity;
  bool ConditionsAreMet = false;
  bool AssigmentSent = false;

  static PlayerExitZoneAssigment* Find(engine::DynamicList<PlayerExitZoneAssigment>* list, engine::Entity exitZone);
};

// --- Messages from the server to the player

struct ExitZoneAssignedMessage {
  int32_t UniqueId = 0;
  float TimeToExit = 0;
  bool MainExit = false;
  bool Active = false;
  bool ConditionsAreMet = false;
  core::UniqueId ActiveZoneHighlightItemTemplateId;
  core::UniqueId DisabledZoneHighlightItemTemplateId;
};
struct ExitZoneStatusChangedMessage {
  int32_t UniqueId = 0;
  bool Active = false;
  bool ConditionsAreMet = false;
};
void RegisterExitZoneLayouts(engine::LayoutRegistry& layouts);

namespace ExitZoneUtils {

// Of the exits, finds the one with that number, or the one nearest to the player's character, preferring main exits.
// Numbers begin at 1.
engine::Entity FindExitZoneEntity(const engine::World& world, std::span<const engine::Entity> exitZoneEntities,
                                  engine::Entity playerEntity, bool findNearest, int32_t exitZoneId);

bool IsExitZoneConditionsAreMet(const engine::World& world, engine::Entity exitZone,
                                std::span<items::Item* const> allItems, std::span<items::Item* const> equippedItems);

}  // namespace ExitZoneUtils

// Makes a trigger zone of a map an exit.
class ExitZoneAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(ExitZoneAuthoring)
  void Convert(engine::ConvertContext& context) override;

  enum class ActivationType : uint8_t { ByTimer = 0, ByEvent = 1, InstantlyActive = 2 };
  friend void Describe(engine::TypeBuilder<ActivationType>& t);

 private:
  int32_t _index = 0;
  core::UniqueId _templateId;
  bool _mainExit = false;
  bool _setExitZoneId = false;
  int32_t _exitZoneId = 0;
  ActivationType _activationType = ActivationType::ByTimer;
  float _activationDelay = 0;
  bool _forDemonstration = false;  // the exit exists only in demonstrations
  // The account levels that may use the exit. Deprecated: its item can have UnlockRequirements instead.
  bool _setMinLevel = false;
  int32_t _minLevel = 0;
  bool _setMaxLevel = false;
  int32_t _maxLevel = 0;
  items::ItemsFilterPtr _carriedItemsFilter;
  items::ItemsFilterPtr _equippedItemsFilter;
};

// For servers: completes exits with the data of their items, and removes exits whose item is unknown.
class ExitZoneInitializationServerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ExitZoneInitializationServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newZones;
  const items::IItemTemplatesRepository* _itemTemplatesRepository = nullptr;
};

}  // namespace battle
