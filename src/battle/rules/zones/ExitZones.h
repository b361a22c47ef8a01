#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/System.h"
#include "engine/scene/Component.h"
#include "engine/scope/EntryPoints.h"
#include "items/filters/IItemsFilter.h"
#include "items/model/ItemTemplatesRepository.h"

namespace engine {
class CommandBuffer;
class LayoutRegistry;
}  // namespace engine

// The ways out of a raid. Each player may use some of a map's exits: he has to stay in one for a while as long as it is
// open and his items fit.
namespace battle {

// --- On an exit

struct ExitZone {
  core::UniqueId TemplateId;  // of its item, which says how long it takes
  float TimeToExit = 10;      // seconds
  bool MainExit = false;
  int32_t UniqueId = 0;     // the same on both sides
  int32_t ExitZoneId = -1;  // by design; -1 without one
};

// Opens so many seconds after the main time has begun.
struct ExitZoneActivateByTimer {
  float ActivationDelay = 0;
};

// Asked of a player's items, one of which has to fit. Either may be null.
struct ExitZoneActivateConditions {
  items::ItemsFilterPtr CarriedItemsFilter;
  items::ItemsFilterPtr EquippedItemsFilter;
};

struct ExitZoneActiveTag {};    // it is open; on a client for its player
struct ExitZoneAssignedTag {};  // on a client: its player may use it; on a server: it is complete

// The characters that are on their way out.
struct ExitCandidate {
  engine::Entity Candidate;
  uint32_t LeaveCountdownStartTick = 0;
};

// --- On a player's character

struct PlayerExitZoneAssigment {
  engine::Entity ExitZoneEntity;
  bool ConditionsAreMet = false;
  bool AssigmentSent = false;

  static PlayerExitZoneAssigment* Find(engine::DynamicList<PlayerExitZoneAssigment>* list, engine::Entity exitZone);
};

// --- From the server to the player

struct ExitZoneAssignedMessage {
  int32_t UniqueId = 0;
  float TimeToExit = 0;
  bool MainExit = false;
  bool Active = false;
  bool ConditionsAreMet = false;
};
struct ExitZoneStatusChangedMessage {
  int32_t UniqueId = 0;
  bool Active = false;
  bool ConditionsAreMet = false;
};
void RegisterExitZoneLayouts(engine::LayoutRegistry& layouts);

namespace ExitZoneUtils {

// Of those exits the one with that number, or the one nearest to the player's character: a main exit if there is any.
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

  enum class ActivationType : int32_t { InstantlyActive = 0, ByEvent = 1, ByTimer = 2 };
  friend void Describe(engine::TypeBuilder<ActivationType>& t);

 private:
  int32_t _index = 0;
  std::string _templateId;
  bool _mainExit = false;
  bool _setExitZoneId = false;
  int32_t _exitZoneId = 0;
  ActivationType _activationType = ActivationType::InstantlyActive;
  float _activationDelay = 0;
  bool _forDemonstration = false;  // it is there in that mode alone
  items::ItemsFilterPtr _carriedItemsFilter;
  items::ItemsFilterPtr _equippedItemsFilter;
};

// Servers: completes exits by their items. One whose item there isn't goes.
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
