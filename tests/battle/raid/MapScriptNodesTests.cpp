/*
 * Runs single map script nodes against a real battle session and checks both the state that an
 * update returns and what the node leaves behind. The fixture connects one player, puts the
 * repositories and services that nodes ask for into a scope, and owns a blackboard that the nodes
 * of a test share. A node is made from typed data or from JSON text, is initialized with the
 * scripting context and the blackboard, and is then updated. Results come back through blackboard
 * properties, entities in the world, changed items or events. Published events reach their
 * handlers in ProcessEvents, so tests call it before they look at what has arrived.
 */
#include "battle/raid/scripting/ActivateExitZoneNode.h"
#include "battle/raid/scripting/CheckInteractiveObjectStateNode.h"
#include "battle/raid/scripting/DamageNodes.h"
#include "battle/raid/scripting/ItemNodes.h"
#include "battle/raid/scripting/ScriptingServices.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "battle/raid/scripting/SessionServerScriptingManager.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/zones/DamageZones.h"
#include "battle/rules/zones/ExitZones.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/RaidFixture.h"
#include "core/data/MultiObjectDataRepository.h"
#include "core/events/EventManager.h"
#include "core/scripting/ScriptData.h"
#include "engine/entity/Transforms.h"
#include "engine/files/Files.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/serial/TypeNames.h"
#include "items/components/ConditionComponent.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/filters/ItemValueFilters.h"
#include "items/model/IItemsContainer.h"
#include "items/spawn/ItemByTemplateId.h"
#include "meta/account/Account.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/guidance/SceneObjectId.h"
#include "meta/session/SessionEvents.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"

namespace battle {

using core::NodeState;
using core::UniqueId;

// A player with weapons, and with their magazines in the vest.
class MapScriptNodes : public RaidTest {
 protected:
  // The order matters here: the account is allowed before it connects, the repositories are loaded
  // before they go into the scope, and the context is asked for once the scope is built. The
  // script repository is loaded with an empty list, since the tests make their nodes themselves.
  MapScriptNodes() {
    const UniqueId accountId = UniqueId::New();
    Allow(accountId);
    EXPECT_TRUE(TryConnect({accountId, meta::Account().GetCharacterTemplateId(), World().Create(), kPlayer}));
    Load(_blackboards, engine::ReadText(engine::PackagedFolder(), "Repositories/blackboard_properties.json").value());
    Load(_scripts, "[]");
    engine::ScopeBuilder builder(scope.get());
    builder.Instance(_blackboards).As<core::IBlackboardDataRepository>();
    builder.Instance(_scripts).As<core::IGameBehaviorScriptDataRepository>();
    builder.Instance(channel->Processor());
    AddRaidItemServices(builder);
    AddServerScripting(builder);
    builder.Instance(_presets).As<items::IItemPresetDataRepository>();
    builder.Instance(*repositories->GetRepository<items::IItemTemplatesRepository>());
    _services = builder.Build();
    _services->Get<SessionServerScriptingManager>();  // scripts learn the ids of variables from this manager
    _services->Get<SessionServerScriptingContext>().RegisterInstance(questManager);
    // Params that select a specific player name a property and not a player. This is the property
    // they read, so it holds the id of the connected player.
    variables.Add(session->GameplayConstantsData().BlackboardSettings.RuntimePropertyIds.OwnerPlayerId,
                  std::make_shared<core::IntegerProperty>(kPlayer));
    // The default choice for nodes. The second value stays empty because this kind of selection
    // needs no property to look the player up.
    player._data = {core::PlayerSelectionType::AnyHumanPlayer, {}};
  }

  // Gives the caller a node that is ready to be updated as often as needed. Use it where a node
  // must live through several updates or has to hear events between them; otherwise Run is enough.
  template <class Node>
  std::unique_ptr<Node> Make(typename Node::ReadonlyData data) {
    auto node = Node::Make(std::move(data));
    node->InitializeFrom(_services->Get<SessionServerScriptingContext>(), variables);
    return node;
  }
  // The node lives for one update and is gone when the call returns, so nothing it remembers can
  // reach the next call. Properties in the blackboard are read afresh by the next node.
  template <class Node>
  NodeState Run(typename Node::ReadonlyData data) {
    return Make<Node>(std::move(data))->Update();
  }
  // Takes the path of designers' data: the node's JSON becomes the root of a single script, and
  // type names after an @ are turned into type ids before loading. The root is cloned because the
  // repository that owns it ends with this function. The text must be one complete JSON object, as
  // it is pasted in unchanged.
  std::unique_ptr<core::AbstractNode> MakeFromText(const std::string& node) {
    core::GameBehaviorScriptDataRepository scripts;
    Load(scripts, engine::WithTypeIds(R"([{"$type": "@BehaviorTreeScriptData", "RootNode": )" + node + "}]"));
    auto made = scripts.GetAllData().at(0)->RootNode->Clone();
    made->InitializeFrom(_services->Get<SessionServerScriptingContext>(), variables);
    return made;
  }
  // Both pointers are followed unchecked, so the player must be connected and must wear something
  // in this slot.
  items::Item& Worn(items::EquipmentSlotType slot) {
    return *session->GetPlayerEquipment(kPlayer)->GetItemFromSlot(slot);
  }

  // One id for the connection, the owner property and the expected results. Ids such as 99 in the
  // tests stand for somebody else.
  static constexpr int32_t kPlayer = 2;
  // Nodes find properties here by id. Tests keep a shared pointer to a property they have added,
  // so they can change an input or read an output without another lookup.
  core::Blackboard variables;
  core::PlayerPropertyParam player;

 private:
  // The repository gets its serializer before it reads the text. A text that can't be loaded is
  // reported as a failure, but the test goes on with whatever the repository then holds.
  template <class Repository>
  void Load(Repository& repository, const std::string& text) {
    repository.InitializeFrom(
        core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
    EXPECT_TRUE(repository.Load(text));
  }

  // Registered but never filled: the services get a preset repository without any presets of its
  // own.
  items::ItemPresetDataRepository _presets;
  core::BlackboardDataRepository _blackboards;
  core::GameBehaviorScriptDataRepository _scripts;
  // Declared after the repositories, so it is destroyed before them and its services never outlive
  // the data they were given.
  std::unique_ptr<engine::Scope> _services;
};

TEST_F(MapScriptNodes, CheckWhetherAnItemIsWornOrCarried) {
  using enum CheckPlayerHasItemNodeData::EquipmentCheckType;
  // The node gets the id of this property, not the id of an item. Each check changes the value and
  // runs a new node with the same data.
  const auto wanted = std::make_shared<core::UniqueIdProperty>();
  const UniqueId wantedId = UniqueId::New();
  variables.Add(wantedId, wanted);
  const auto has = [&](CheckPlayerHasItemNodeData::EquipmentCheckType type) {
    return Run<CheckPlayerHasItemNode>({.ItemIdPropertyId = wantedId, .PlayerParam = player, .CheckType = type}) ==
           NodeState::Success;
  };
  items::Item& vest = Worn(items::EquipmentSlotType::AssaultVest);
  // The loop just takes the first item in the vest. If the vest were empty, the property would
  // keep its default id.
  for (items::Item& carried : vest.Container()->GetItems(false)) {
    wanted->Value = carried.Id();
    break;
  }
  // The two items tell the kinds of check apart: a magazine in the vest is contained but not
  // equipped, while the vest is equipped but not held in the hands.
  EXPECT_TRUE(has(Contains)) << log.Text();
  EXPECT_FALSE(has(Equipped));
  wanted->Value = vest.Id();
  EXPECT_TRUE(has(Equipped));
  EXPECT_FALSE(has(HoldInHands));
  // A fresh id belongs to no item, so even the widest of the checks must fail.
  wanted->Value = UniqueId::New();
  EXPECT_FALSE(has(Contains));
}

// Goes through the places where an item can be searched for: the equipment, the whole map, one
// location, and an id that a scene object holds. All searches write to the same property, so the
// order of the steps matters.
TEST_F(MapScriptNodes, FindItems) {
  const auto found = std::make_shared<core::UniqueIdProperty>();
  const UniqueId foundId = UniqueId::New();
  variables.Add(foundId, found);
  const items::Item& rifle = Worn(items::EquipmentSlotType::PrimaryWeapon);
  // Filters by template and not by item, so the worn rifle and the one created later both match.
  // Only the place that a node searches decides which of them it finds.
  const core::BlackboardPropertyParam<> rifles{
      {.PropertyValue = std::make_shared<items::ItemsFilterProperty>(std::make_shared<items::ItemTemplateIdFilter>(
           items::FilterPolicy::WithAny, std::vector{rifle.TemplateId()}))}};
  EXPECT_EQ(Run<GetItemIdFromEquipmentNode>(
                {.FilterParam = rifles, .PlayerParam = player, .OutputItemIdPropertyId = foundId}),
            NodeState::Success);
  EXPECT_EQ(found->Value, rifle.Id());

  const auto findOnMap = [&] {
    return Run<GetItemIdFromMapItemsNode>({.FilterParam = rifles, .OutputItemIdPropertyId = foundId});
  };
  const auto findIn = [&](int32_t location) {
    return Run<GetItemIdFromLocationItemsNode>(
        {.FilterParam = rifles,
         .LocationIdParam = {{.PropertyValue = std::make_shared<core::LocationIdProperty>(location)}},
         .OutputItemIdPropertyId = foundId});
  };
  // The worn rifle matches the filter but doesn't lie on the map, so this search must not find it.
  EXPECT_EQ(findOnMap(), NodeState::Failure);
  const items::ItemPtr lying = session->ItemsManager().Create(rifle.TemplateId());
  // At x = 9 the item is in one location only. Locations 3 and 4 have their centers at x = 9 and x
  // = 12, and their boxes reach 1 to each side: 8 to 10 and 11 to 13.
  World().Create(DroppedItem{.Id = lying->Id()}, engine::Position{{9, 0, 0}});
  for (const int32_t location : {3, 4})
    World().Create(Location{location}, engine::Position{{location * 3.0f, 0, 0}},
                   TriggerZone{.OverlapBox = {{-1, -1, -1}, {1, 1, 1}}});
  EXPECT_EQ(findOnMap(), NodeState::Success);
  EXPECT_EQ(found->Value, lying->Id());
  // Cleared because the search of the map has just written the same id. Otherwise the last check
  // on the locations would pass even if the node wrote nothing.
  found->Value = {};
  EXPECT_EQ(findIn(4), NodeState::Failure) << "the item lies in another location";
  EXPECT_EQ(findIn(5), NodeState::Failure) << "location 5 doesn't exist";
  EXPECT_EQ(findIn(3), NodeState::Success);
  EXPECT_EQ(found->Value, lying->Id());

  // The property shares this object, so an item id that is set later is seen by the next run
  // without a new property.
  const auto thing = std::make_shared<meta::SceneObjectId>();
  const auto take = [&] {
    return Run<GetItemIdFromSceneObjectId>(
        {.SceneObjectIdParam = {{.PropertyValue = std::make_shared<meta::SceneObjectIdProperty>(thing)}},
         .OutputItemIdPropertyId = foundId});
  };
  EXPECT_EQ(take(), NodeState::Failure) << "the item hasn't been found yet";
  thing->ItemId = rifle.Id();
  EXPECT_EQ(take(), NodeState::Success);
  EXPECT_EQ(found->Value, rifle.Id());
}

// The requirement is always met, so the time alone decides between Running and Success.
TEST_F(MapScriptNodes, CheckRequirementsOnceInAWhile) {
  const auto time = std::make_shared<core::FloatProperty>(3.0f);
  variables.Add(session->GameplayConstantsData().BlackboardSettings.RuntimePropertyIds.TimeSinceStartup, time);
  // Made once and updated twice, since the wait spans both updates.
  const auto node = MakeFromText(
      R"({"$type": "@CheckUnlockRequirementsNode", "_updateTimeout": 5, "_unlockRequirements": {"$type": "@TrueFilter"}})");
  EXPECT_EQ(node->Update(), NodeState::Running);
  // Only 2 seconds pass between the updates, less than the timeout of 5. The node still succeeds,
  // so the wait isn't counted from the first update but ends when the startup time reaches 5.
  time->Value = 5;
  EXPECT_EQ(node->Update(), NodeState::Success);
}

// The position is the center of the zone and coordinates left out count as 0. Half the size is
// added to it: 5 + 2/2 = 6, 0 + 4/2 = 2 and 0 + 6/2 = 3 give the upper corner of the box.
TEST_F(MapScriptNodes, MakeZonesThatHurt) {
  const auto node = MakeFromText(R"({"$type": "@CreateDamageZoneNode", "_settings": {"TriggerTimeout": 2},
                                     "_position": {"X": 5}, "_size": {"X": 2, "Y": 4, "Z": 6}})");
  EXPECT_EQ(node->Update(), NodeState::Success);
  const engine::Entity zone = engine::EntityQuery(World().NewQuery().All<DamageZone, TriggerZone>()).Only();
  // Stops the test here, because the lines below follow pointers to the zone's components.
  ASSERT_TRUE(zone);
  EXPECT_EQ(World().Get<DamageZone>(zone)->Settings.TriggerTimeout, 2);
  EXPECT_EQ(World().Get<TriggerZone>(zone)->OverlapBox.max, engine::Vec3(6, 2, 3));
}

TEST_F(MapScriptNodes, OpenExits) {
  // Answers only if the node passes on the right argument: the player's id for the nearest exit,
  // or the id 4 for a certain one. Any other question gets an empty entity, which the node must
  // report as a failure.
  struct OneExit final : ISceneObjectManager {
    engine::Entity exit;
    engine::Entity FindExitZoneEntity(bool nearest, int32_t exitZoneId, int32_t playerId) const override {
      return (nearest ? playerId == kPlayer : exitZoneId == 4) ? exit : engine::Entity();
    }
  } places;
  // The unique id 9 differs from the exit zone id 4 on purpose: the event must carry the id from
  // the entity that was found, not the id that was asked for.
  places.exit = World().Create(ExitZone{.UniqueId = 9});
  session->InitializeFrom(*repositories, session->GameplayConstantsData(), places, nullptr);
  std::vector<int32_t> opened;
  events.Subscribe<meta::ActivateExitZoneEventArgs>(
      [&](const auto& event) {
        if (event.IsActive) opened.push_back(event.UniqueId);
      },
      this);
  const auto open = [&](meta::ExitZoneIdentifier exit) {
    const auto id = std::make_shared<meta::SceneObjectId>();
    id->ExitZone = exit;
    const NodeState result =
        Run<ActivateExitZoneNode>({{{.PropertyValue = std::make_shared<meta::SceneObjectIdProperty>(id)}},
                                   {{.PropertyValue = std::make_shared<core::BooleanProperty>(true)}},
                                   player});
    // Delivers the event that the node may have published, so that the list is up to date when the
    // caller looks at it.
    events.ProcessEvents(0);
    return result;
  };
  EXPECT_EQ(open({.ExitZoneId = 3}), NodeState::Failure);
  EXPECT_TRUE(opened.empty());
  EXPECT_EQ(open({.ExitZoneId = 4}), NodeState::Success);
  EXPECT_EQ(open({.Nearest = true}), NodeState::Success);
  // The same exit opened twice gives two events: the node doesn't hold back the second because the
  // exit is already active.
  EXPECT_EQ(opened, (std::vector{9, 9}));
  // The handler refers to the local list, so it has to go before the list does.
  events.UnsubscribeByKey(this);
}

// Two nodes wait for the same object, one by its id on the scene with plain values, the other by
// an item filter with params. Both need a fitting use by the right player and an object in state
// 2.
TEST_F(MapScriptNodes, WaitUntilAPlayerHasUsedAnObject) {
  struct OneObject final : ISceneObjectManager {
    engine::Entity object;
    using ISceneObjectManager::FindItemEntity;
    // Every item leads to the same object, so whether a used item counts is up to the filter. The
    // using declaration keeps the base's other overloads visible, which this override would hide.
    engine::Entity FindItemEntity(const UniqueId&) const override { return object; }
    engine::Entity FindActiveObjectOnSceneEntity(int32_t id) const override {
      return id == 5 ? object : engine::Entity();
    }
  } places;
  places.object = World().Create(InteractiveObject{.CurrentStateId = 1});
  session->InitializeFrom(*repositories, session->GameplayConstantsData(), places, nullptr);
  items::Item& vest = Worn(items::EquipmentSlotType::AssaultVest);
  const auto vests = std::make_shared<meta::SceneObjectId>();
  vests->ItemFilter =
      std::make_shared<items::ItemTemplateIdFilter>(items::FilterPolicy::WithAny, std::vector{vest.TemplateId()});
  const core::PlayerPropertyParam owner{
      {core::PlayerSelectionType::SpecificPlayer,
       session->GameplayConstantsData().BlackboardSettings.RuntimePropertyIds.OwnerPlayerId}};
  // Both nodes are made before anything is used and are kept for the whole test, because they have
  // to notice uses that happen between their updates.
  const auto lever = Make<CheckInteractiveObjectStateNode>(
      {.IsLegacy = true,
       .ActiveObjectOnSceneParam = {{.PropertyValue = std::make_shared<core::ActiveObjectOnSceneIdProperty>(5)}},
       .ObjectStateId = 2,
       .PlayerParam = owner});
  const auto item = Make<CheckInteractiveObjectStateNode>(
      {.SceneObjectIdParam = {{.PropertyValue = std::make_shared<meta::SceneObjectIdProperty>(vests)}},
       .ObjectStateIdParam = {{.PropertyValue = std::make_shared<core::IntegerProperty>(2)}},
       .PlayerParam = owner});
  // Changes the state first and then reports the use, so the nodes find the new state when they
  // are updated. Both kinds of event are sent each time, one for the lever and one for the item.
  const auto use = [&](int32_t objectId, const items::Item& used, int32_t playerId, int32_t newState) {
    const int32_t oldState = std::exchange(World().Get<InteractiveObject>(places.object)->CurrentStateId, newState);
    events.Publish(meta::ActiveObjectOnSceneInteractionEventArgs(playerId, objectId, oldState));
    events.Publish(meta::InteractWithItemEventArgs(playerId, used.Id()));
    events.ProcessEvents(0);
    return std::pair(lever->Update(), item->Update());
  };
  const std::pair no(NodeState::Failure, NodeState::Failure), yes(NodeState::Success, NodeState::Success);
  EXPECT_EQ(use(5, vest, kPlayer, 1), no) << "the objects have another state";
  EXPECT_EQ(use(4, Worn(items::EquipmentSlotType::PrimaryWeapon), kPlayer, 2), no)
      << "the player has used other objects";
  EXPECT_EQ(use(5, vest, 99, 2), no) << "another player has used the objects";
  // The object has been in state 2 since the calls before. What makes the nodes succeed is the
  // fitting use, not a change of state.
  EXPECT_EQ(use(5, vest, kPlayer, 2), yes) << log.Text();
  EXPECT_EQ(std::pair(lever->Update(), item->Update()), no) << "each use counts once";
  for (core::AbstractNode* node :
       {static_cast<core::AbstractNode*>(lever.get()), static_cast<core::AbstractNode*>(item.get())})
    node->Shutdown();
}

TEST_F(MapScriptNodes, HitEachBodyPartOfPlayers) {
  World().SetSingle(net::GlobalGameTime());
  const auto source = std::make_shared<core::Vector3Property>(core::Vector3Data{0, 0, -30});
  // Gives the connected player a body at the origin. The source at z = -30 is therefore 30 away,
  // the distance expected in each hit.
  session->SetPlayerEntity(kPlayer, World().Create(engine::Position(), engine::Rotation()));
  EXPECT_EQ(Run<ApplyDamageNode>({.DamageData = {.Damage = 7},
                                  .TargetBodyParts = {1, 4},
                                  .DamageSourcePositionParam = {{.PropertyValue = source}},
                                  .PlayerParam = player}),
            NodeState::Success);
  // The node makes one damage event entity for each listed body part, each with the full damage of
  // 7 and not a share of it. The comparison also expects them in the order of the list.
  std::vector<int32_t> parts;
  Each(World().NewQuery().All<DamageEvent>(), [&](engine::Entity entity) {
    const DamageEvent& hit = *World().Get<DamageEvent>(entity);
    parts.push_back(hit.BodyPartId);
    EXPECT_EQ(hit.Distance, 30);
    EXPECT_EQ(hit.DamageData.Damage, 7);
  });
  EXPECT_EQ(parts, (std::vector{1, 4}));
}

TEST_F(MapScriptNodes, LetLootAppear) {
  std::vector<items::SpawnItemEventArgs> loot;
  events.Subscribe<items::SpawnItemEventArgs>([&](const auto& event) { loot.push_back(event); }, this);
  const auto item = std::make_shared<items::ItemByTemplateId>();
  item->ItemTemplateId = Worn(items::EquipmentSlotType::PrimaryWeapon).TemplateId();
  const auto place = std::make_shared<meta::SceneObjectId>();
  place->ItemSpawnPointId = UniqueId::New();
  // No player is passed. With the last param true, the loot is still expected to be personal for
  // the connected player.
  EXPECT_EQ(Run<SpawnItemNode>({{{.PropertyValue = std::make_shared<meta::SceneObjectIdProperty>(place)}},
                                {{.PropertyValue = std::make_shared<items::ItemAtSpawnPointProperty>(item)}},
                                {{.PropertyValue = std::make_shared<core::BooleanProperty>(true)}}}),
            NodeState::Success)
      << log.Text();
  events.ProcessEvents(0);
  ASSERT_EQ(loot.size(), 1u);
  EXPECT_EQ(loot[0].SpawnSourceId, place->ItemSpawnPointId);
  EXPECT_EQ(loot[0].PersonalForPlayerId, kPlayer);
  // The event carries just an id. The item must already exist in the session's manager by the time
  // the event arrives.
  EXPECT_EQ(session->ItemsManager().Find(loot[0].ItemId)->TemplateId(), item->ItemTemplateId);
  events.UnsubscribeByKey(this);
}

TEST_F(MapScriptNodes, ChangeTheConditionOfWornItems) {
  // The pointer stays in use through the whole test, so the node must change this component in
  // place and not replace it.
  const auto* condition = Worn(items::EquipmentSlotType::PrimaryWeapon).GetComponent<items::ConditionComponent>();
  ASSERT_TRUE(condition);
  const auto change = [&](SetOwnedItemConditionNodeData::ConditionOperationType type, float value) {
    EXPECT_EQ(Run<SetOwnedItemConditionNode>(
                  {.OperationType = type,
                   .ConditionParam = {{.PropertyValue = std::make_shared<core::FloatProperty>(value)}},
                   .PlayerParam = player}),
              NodeState::Success);
    return condition->Value();
  };
  using enum SetOwnedItemConditionNodeData::ConditionOperationType;
  // Wear is counted in whole segments. The last segment may be partly used.
  EXPECT_EQ(condition->Value(), 5);
  // The tolerance of 1 leaves room for the rounding to segments.
  EXPECT_NEAR(change(Set, 2), 2, 1);
  // Remembered because rounding leaves the exact value open. The next check can then ask for less
  // than before, and not for a certain number.
  const float worn = condition->Value();
  EXPECT_LT(change(Change, -1.5f), worn);
  // Set must also be able to raise the value: it was below 3 after the wear and has to be at least
  // 3 now.
  EXPECT_NEAR(change(Set, 4), 4, 1);
}

}  // namespace battle
