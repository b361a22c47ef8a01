/*
 * Checks the answers that CharacterHudDataProvider gives to the screens of a player's client, from
 * the client's world, the session's items and the player's quests. The fixture joins a running
 * raid, enters the client's world and equips the client before a test begins. Some tests then use
 * bare entities and put single components on them, so that an answer can have only one source;
 * others change the client's copy of the real character. The provider reads the current state at
 * each question, so a test changes components or items and simply asks again. Contents of a
 * container such as the vest are marked as inspected before a test counts on them.
 */
#include <source_location>

#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/raid/hud/CharacterHudDataProvider.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/character/CharacterReload.h"
#include "battle/rules/damage/HealthLocalState.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/session/ClientSessionQuestManager.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/ConeOfFire.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/Doors.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/serial/TypeNames.h"
#include "items/components/AccessComponents.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/model/IItemsContainer.h"
#include "net/account/AccountManager.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "tests/battle/client/QuietAnalytics.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using engine::Vec3;
using items::EquipmentSlotType;

namespace {

// Drops each call, so that the account manager can be built without a service behind it.
struct NoMetaServices final : meta::IMetaServiceSender {
  void Enqueue(meta::HttpCall) override {}
};

// The data that a player's client gives to its screens.
class HudDataTest : public RunningRaidTest {
 protected:
  HudDataTest() : RunningRaidTest({.overUdp = true}), player(Join()), client(player, *repositories, clientEvents) {
    world.SetSingle(net::GlobalGameTime());
    client.EnterWorld(*scope);
    client.Equip(*raid->BattleSession().GetPlayerEquipment(playerId));
    // Gives the raid and the client time to exchange state, so that the tests can ask for the
    // client's copy of the character.
    Run(60);
  }
  // The body of the destructor runs while the members below still exist, so this last step can
  // still use the client and the quests.
  ~HudDataTest() override { Run(1); }

  // The slot must be filled, because the result is followed without a check for null.
  const items::Item& ItemIn(EquipmentSlotType slotType) const { return *client.equipment->GetItemFromSlot(slotType); }

  // Compares the answer while the entity has the component, and the answer without it.
  template <class Component, class Ask, class Answer = std::invoke_result_t<Ask>>
  void Expect(Entity entity, Component component, Ask ask, const std::type_identity_t<Answer>& with,
              const std::type_identity_t<Answer>& without = {},
              std::source_location where = std::source_location::current()) {
    // The type of the answer comes from ask alone, so the expected values may be braces or plain
    // numbers that convert to it. An expected value that is left out means an empty answer: 0,
    // false, null or an empty optional. The source location is a default argument and so names the
    // line of the calling test.
    world.Add(entity, std::move(component));
    EXPECT_TRUE(ask() == with) << "with the component of line " << where.line();
    // The entity ends without the component, even if it had one before. The next Expect thus
    // starts from a clean entity, but a component that later steps need must be added by hand.
    world.Remove<Component>(entity);
    EXPECT_TRUE(ask() == without) << "without the component of line " << where.line();
  }

  engine::HeadlessApp app;
  // Members are built in the order of their declaration: the id, the world and the client are
  // taken from the player, and the quests need the client and the analytics. Moving one of them up
  // would make it read a member that isn't built yet.
  Player& player;
  const int32_t playerId = player.playerIds[0];
  engine::World& world = player.client.GetWorld();
  ClientItems client;
  NoMetaServices noMetaServices;
  net::AccountManager accountManager{*repositories->GetRepository<items::IEquipmentSettingsRepository>(),
                                     noMetaServices, metaServices, clientEvents, [] {}};
  QuietAnalytics analytics{accountManager};
  ClientSessionQuestManager quests{client.session, player.channel.Processor(), clientEvents, analytics.Manager,
                                   *repositories->GetRepository<items::IItemTemplatesRepository>()};
};

}  // namespace

TEST_F(HudDataTest, CharacterDataFollowsItsComponents) {
  const Entity self = world.Create(), assaulter = world.Create(engine::Position{{4, 5, 6}});
  CharacterHudDataProvider hud(world, playerId, self, client.session, quests);
  const UniqueId id = UniqueId::New();
  const Vec3 place{1, 2, 3};
  Expect(
      self, CharacterBase{.TemplateId = id}, [&] { return hud.CharacterVisualTemplateId(); }, id);
  // The answer comes from the component of the entity and not from the id given to the
  // constructor, and a missing owner is -1, since 0 could be a real id.
  Expect(
      self, net::PlayerId{7}, [&] { return hud.GetOwnerId(); }, 7, -1);
  Expect(
      self, engine::Position{place}, [&] { return hud.GetOwnerPosition(); }, place);
  // Only the yaw turns the owner: the pitch of 30 doesn't show up in the result. Without the
  // component the rotation is all zeros, which is not the identity rotation.
  Expect(self, AimingState{.ViewYaw = 90, .ViewPitch = 30}, [&] { return hud.GetOwnerRotation(); },
         engine::Quat::Euler(0, 90, 0), {0, 0, 0, 0});
  Expect(
      self, LocomotionState{.Pose = LocomotionPose::Crouch}, [&] { return hud.IsCrouching(); }, true);
  Expect(
      self, IsDeadTag(), [&] { return hud.IsDead(); }, true);
  Expect(
      self, IsEscapedTag(), [&] { return hud.IsEscaped(); }, true);
  Expect(
      self, ArmsStaminaState{.Stamina = 5}, [&] { return hud.GetArmsStaminaState().Stamina; }, 5);
  Expect(
      self, LegsStaminaState{.Stamina = 6}, [&] { return hud.GetLegsStaminaState().Stamina; }, 6);
  Expect(
      self, AimingState{.AimPoint = place}, [&] { return hud.GetAimPoint(); }, place);
  Expect(
      self, AimingState{.ObstacleWarning = true}, [&] { return hud.HasObstacleWarning(); }, true);
  Expect(
      self, AimingState{.ObstacleCollisionPosition = place}, [&] { return hud.GetObstacleWarningPosition(); }, place);
  Expect(
      self, AutoShootActiveSetting{true}, [&] { return hud.IsAutoShootActive(); }, true);
  Expect(
      self, CharacterState{.ActiveThrowableId = id}, [&] { return hud.GetActiveThrowableId(); }, id);
  Expect(
      self, CharacterState{.FireBlocked = true}, [&] { return hud.IsFireBlocked(); }, true);
  Expect(
      self, CharacterState{.Action = CharacterBase::Action::ThrowTake}, [&] { return hud.TryGetCharacterAction(); },
      CharacterBase::Action::ThrowTake);
  Expect(
      self, HealthLocalState{.DamageTick = 9}, [&] { return hud.GetLastDamageTick(); }, 9);
  Expect(
      self, HealthLocalState{.DamageDirection = place}, [&] { return hud.GetLastDamageDirection(); }, place);
  // The state stores the entity of the assaulter, and the answer is that entity's position, here
  // 4, 5, 6.
  Expect(self, HealthLocalState{.Assaulter = assaulter}, [&] { return hud.GetLastDamageSourcePosition(); }, {4, 5, 6});

  using enum ControlModeType;
  // Aiming is true in both modes that aim down the sight, but IsInAimDownSightMode leaves out the
  // third person one. A screen that mixes up the two questions would treat a third person view as
  // a view through the sight.
  struct ControlMode {
    ControlModeType Mode;
    bool IsAiming, IsSprinting, IsInAimDownSightMode;
  };
  for (const ControlMode& c : {ControlMode{ThirdPerson, false, false, false},
                               {AimDownSight, true, false, true},
                               {Sprint, false, true, false},
                               {ThirdPersonAimDownSight, true, false, false}}) {
    // Names the mode in a failure, since the line alone is the same for each pass of the loop.
    SCOPED_TRACE(static_cast<int>(c.Mode));
    const CharacterState state{.ControlModeType = c.Mode};
    Expect(
        self, state, [&] { return hud.IsAiming(); }, c.IsAiming);
    Expect(
        self, state, [&] { return hud.IsSprinting(); }, c.IsSprinting);
    Expect(
        self, state, [&] { return hud.IsInAimDownSightMode(); }, c.IsInAimDownSightMode);
  }

  engine::SceneObject& figure = engine::CreateObject("Figure");
  // An entity without a companion has no transform to offer, so callers must expect null.
  EXPECT_EQ(hud.GetOwnerTransform(), nullptr);
  LinkCompanion(self, figure, TransformationCopyType::EntityToSceneObject, world);
  EXPECT_EQ(hud.GetOwnerTransform(), &figure.GetTransform());
}

TEST_F(HudDataTest, OnlyHitsAndKillsOfOthersCount) {
  const Entity self = world.Create(), enemy = world.Create();
  CharacterHudDataProvider hud(world, playerId, self, client.session, quests);
  for (const Entity target : {self, enemy}) {  // the character has fallen down or stood beside its own grenade
    world.Create(RemoteDamageEvent{.Target = target, .Assaulter = self});
    world.Create(IsDeadEvent{.Dead = target, .KilledBy = self});
  }
  std::vector<HudRegisteredHitEvent> hits;
  std::vector<IsDeadEvent> kills;
  hud.GetRegisteredHits(hits);
  hud.GetRegisteredKills(kills);
  // Two hits and two kills were written, all caused by the character, and the ones that struck
  // itself are left out. The assertion also guards the access to the first elements below.
  ASSERT_TRUE(hits.size() == 1 && kills.size() == 1);
  EXPECT_EQ(hits[0].Event.Target, enemy);
  EXPECT_EQ(kills[0].Dead, enemy);
}

TEST_F(HudDataTest, TheWeaponOnItsWayIntoTheHandsCountsAlready) {
  const UniqueId oldId = UniqueId::New(), newId = UniqueId::New();
  const Entity oldWeapon = world.Create(), weapon = world.Create();
  // A switch in progress: the old weapon is still the active one, the new one is named as next,
  // and the link already points to the new entity. The components below go on the new weapon only,
  // so an answer read from the old one would be empty and fail.
  const Entity self = world.Create(CharacterState{.ActiveEquipmentId = oldId, .NextActiveEquipmentId = newId},
                                   WeaponLink{weapon}, WeaponsList{{oldWeapon, oldId}, {weapon, newId}});
  const CharacterHudDataProvider hud(world, playerId, self, client.session, quests);
  EXPECT_EQ(hud.GetActiveEquipmentId(), newId);
  using enum items::WeaponFireMode;
  Expect(
      weapon, WeaponPredictedState{.SelectedFireMode = Burst}, [&] { return hud.GetFireMode(); }, Burst);
  Expect(
      weapon, ConeOfFire{.Value = 3}, [&] { return hud.GetConeOfFire(); }, 3);
  Expect(
      weapon, WeaponGlow{.Glow = 0.5f}, [&] { return hud.GetWeaponGlowData().CurrentGlow; }, 0.5f);
  Expect(
      weapon, WeaponGlow{.HasTargetInSight = true}, [&] { return hud.GetWeaponGlowData().HasTargetInSight; }, true);
  Expect(
      weapon, WeaponInterpolatedState{.Action = Weapon::Action::Reload}, [&] { return hud.IsReloading(); }, true);
  // The closing phase of a reload no longer counts as reloading, although the action is not yet
  // over.
  Expect(
      weapon, WeaponInterpolatedState{.Action = Weapon::Action::ReloadEnd}, [&] { return hud.IsReloading(); }, false);
  // Stays on the weapon for both questions of the next Expect: this component alone isn't enough,
  // since the answer is false again once the aiming settings are gone.
  world.Add(weapon, SupportAdsMode());
  Expect(
      weapon, WeaponAimingSettings{.AimDownSightMode = items::AimDownSightMode::FirstPerson},
      [&] { return hud.IsFirstPersonAimDownSightSupported(); }, true);
}

TEST_F(HudDataTest, FireModesAndSightsDecideOnTheButtons) {
  using enum items::WeaponFireMode;
  const Entity self = world.Create(CharacterState());
  const CharacterHudDataProvider hud(world, playerId, self, client.session, quests);
  const auto buttonsFor = [&](items::WeaponFireMode modes, bool hasSight) {
    // The provider gets only an id from the character's state, so the weapon has to be created by
    // the session's items manager to be found. The knife's template serves as a plain base, to
    // which the test adds the firearm and the sight.
    const items::ItemPtr weapon =
        client.session.ItemsManager().Create(ItemIn(EquipmentSlotType::MeleeWeapon).TemplateId());
    weapon->AddComponent(std::make_unique<items::FirearmComponent>(items::FirearmComponentData{.FireModes = modes}));
    if (hasSight) weapon->AddComponent(std::make_unique<items::SightComponent>());
    world.Get<CharacterState>(self)->ActiveEquipmentId = weapon->Id();
    return static_cast<int>(hud.GetSupportedHudActions());
  };
  EXPECT_EQ(buttonsFor(Single, true), 14);
  // The actions are bits. Single and Auto together with a sight give 15, which is 8 + 4 + 2 + 1.
  // The 1 needs both Single and Auto, so Single alone and Burst with Auto give 14. The 2 needs the
  // sight, so the same weapon without one gives 13.
  EXPECT_EQ(buttonsFor(Single | Auto, true), 15);
  EXPECT_EQ(buttonsFor(Burst | Auto, true), 14);
  EXPECT_EQ(buttonsFor(Single | Auto, false), 13);
  // Until now the character had no such component, which counts as able to aim. With the ability
  // switched off the 2 is lost although the weapon has a sight: 15 becomes 13.
  world.Add(self, CharacterAttributesState{.EnterAdsDurationMultiplier = 1, .AimDownSightAbility = false});
  EXPECT_EQ(buttonsFor(Single | Auto, true), 13) << "players with broken arms can't aim";
  world.Get<CharacterAttributesState>(self)->AimDownSightAbility = true;
  EXPECT_EQ(buttonsFor(Single | Auto, true), 15);
}

TEST_F(HudDataTest, HudFollowsThePlayersWeaponAndAction) {
  // The raid's character and the client's one are different entities in different worlds. The
  // provider works on the client's world and needs the entity from there.
  const Entity character = player.client.CopyOf(CharacterOf(player));
  CharacterHudDataProvider provider(world, playerId, character, client.session, quests);
  const UniqueId rifle = ItemIn(EquipmentSlotType::PrimaryWeapon).Id();
  const UniqueId knife = ItemIn(EquipmentSlotType::MeleeWeapon).Id();
  auto& state = *world.Get<CharacterState>(character);
  struct Case {
    UniqueId active, next;
    int actions;
  };
  // The next weapon, if there is one, decides on both the id and the buttons: on the way from the
  // knife to the rifle the answer is already 15, and on the way back it is already 4. With no
  // weapon at all there are no buttons.
  for (const Case& c : {Case{{}, {}, 0}, {rifle, {}, 15}, {knife, {}, 4}, {knife, rifle, 15}, {rifle, knife, 4}}) {
    state.ActiveEquipmentId = c.active;
    state.NextActiveEquipmentId = c.next;
    EXPECT_EQ(provider.GetActiveEquipmentId(), c.next.IsEmpty() ? c.active : c.next);
    EXPECT_EQ(static_cast<int>(provider.GetSupportedHudActions()), c.actions);
  }
  // The loop ended with the knife as the next weapon, but the questions about reloading below are
  // about the rifle.
  state.NextActiveEquipmentId = rifle;

  // A magazine that is filled with single cartridges, as far as they go.
  client.session.GetItemStatusProvider(playerId)->SetIsInspected(ItemIn(EquipmentSlotType::AssaultVest).Id(), true);
  // Two stacks, so the provider has to add them up: there are 15 cartridges for the magazine.
  for (const int32_t quantity : {5, 10}) {
    const items::ItemPtr cartridges =
        client.session.ItemsManager().Create(*UniqueId::Parse("17e00000-0000-4000-8000-000000000003"));
    cartridges->GetComponent<items::StackableComponent>()->SetQuantity(quantity);
    ASSERT_TRUE(ItemIn(EquipmentSlotType::AssaultVest).Container()->AddItem(*cartridges));
  }
  const Entity weapon = FindWeapon(*world.Get<WeaponsList>(character), rifle).Entity;
  EXPECT_FALSE(provider.IsReloading());
  // The action of the weapon entity decides here; the character's own action is left as it is.
  world.Get<WeaponInterpolatedState>(weapon)->Action = Weapon::Action::ReloadMagazineWithSingleCartridge;
  EXPECT_TRUE(provider.IsReloading() && provider.IsInteracting());
  const auto durationWith = [&](int32_t rounds) {
    world.Get<WeaponPredictedState>(weapon)->AmmoInClip = rounds;
    const ReloadingInfo info = provider.GetReloadInfo();
    EXPECT_TRUE(info.CanBeCanceled && info.IsLoadMagazineWithCartridges && info.StartDuration == 0);
    return info.ExpectedDuration;
  };
  EXPECT_GT(durationWith(20), 0);
  // The magazine holds 30. With 20 rounds left there is room for 10, and with 10 left there is
  // room for 20, but only 15 cartridges are at hand. The time grows with the cartridges that are
  // really loaded, so the ratio is 15 / 10 = 1.5 and not 2.
  EXPECT_NEAR(durationWith(10), 1.5f * durationWith(20), 0.001f);

  auto& work = *world.Get<ContinuousOperationState>(character);
  work.LastInteractionError = items::ErrorCodes::NotEnoughSpace;
  EXPECT_EQ(provider.PopLastInteractionError(), items::ErrorCodes::NotEnoughSpace);
  // Reading the error also clears it, so a message is shown once and a second reader gets None.
  EXPECT_EQ(provider.PopLastInteractionError(), items::ErrorCodes::None);
  // The weapon is still being reloaded, but a reload gives no interaction info. That depends on
  // the character's action, which is set next.
  EXPECT_EQ(provider.TryGetInteractionInfo(), std::nullopt);
  state.Action = CharacterBase::Action::PerformingContinuousOperation;
  // The full duration comes from the character's state, while the kind of work and the right to
  // stop it come from the operation's own component.
  state.ActionDuration = 4;
  work.InteractionId = items::InteractionId::Repair;
  work.CanBeStopped = true;
  const auto info = provider.TryGetInteractionInfo();
  ASSERT_TRUE(info);
  EXPECT_EQ(info->InteractionDataId, 3);
  EXPECT_TRUE(info->FullDuration == 4 && info->CanBeStopped);
}

TEST_F(HudDataTest, PlayersLearnWhyAReloadIsRefused) {
  const Entity character = player.client.CopyOf(CharacterOf(player));
  const CharacterHudDataProvider provider(world, playerId, character, client.session, quests);
  auto& state = *world.Get<CharacterState>(character);
  const Entity weapon = world.Get<WeaponLink>(character)->Value;
  client.session.GetItemStatusProvider(playerId)->SetIsInspected(ItemIn(EquipmentSlotType::AssaultVest).Id(), true);
  items::IItemsContainer& rig = *ItemIn(EquipmentSlotType::AssaultVest).Container();
  const auto tryWith = [&](int32_t rounds) {
    world.Get<WeaponPredictedState>(weapon)->AmmoInClip = rounds;
    return provider.GetReloadRefusal(*client.equipment);
  };
  using enum ReloadRefusal;
  EXPECT_EQ(tryWith(30), MagazineIsFull);
  // The same weapon with 20 of 30 rounds may be reloaded, because a spare magazine in the vest
  // holds more.
  EXPECT_EQ(tryWith(20), None);
  state.FireBlocked = true;
  // A blocked weapon refuses even though a fitting magazine is there. The block is lifted again
  // below, so that the later answers depend on the ammunition alone.
  EXPECT_EQ(tryWith(20), NoRoom);
  state.FireBlocked = false;
  // The spares now hold 10, fewer than the 20 in the weapon, so a change would lose rounds. This
  // differs from the last case, where the vest is empty and there is nothing to load.
  for (items::Item& item : rig.GetItems(false))
    if (auto* spare = item.GetComponent<items::MagazineComponent>()) spare->SetCartridgesCountLeft(10);
  EXPECT_EQ(tryWith(20), NoFullerMagazine);
  rig.RemoveAllItems();
  EXPECT_EQ(tryWith(5), NoSpareAmmo);
}

TEST_F(HudDataTest, ObjectInViewDataFollowsItsComponents) {
  const Entity object = world.Create(InteractiveObject{.EasyInteraction = true});
  // The provider finds the object through this component on the character, so the object itself
  // needs no link back to the player.
  const Entity self = world.Create(CharacterLookingAt{object});
  CharacterHudDataProvider hud(world, playerId, self, client.session, quests);
  const UniqueId id = UniqueId::New();
  EXPECT_EQ(hud.GetInteractiveEntity(), object);
  EXPECT_TRUE(hud.IsSupportEasyInteraction(object));
  Expect(
      object, ItemId{id}, [&] { return hud.GetInteractiveObjectItemId(); }, id);
  Expect(
      object, ActiveObjectOnScene{.TemplateId = id}, [&] { return hud.GetInteractiveObjectItemTemplateId(); }, id);
  // Added by hand so that it stays: the character info is the item id of the object, but it is
  // offered only while the object also has EquipmentAccess.
  world.Add(object, ItemId{id});
  Expect(
      object, EquipmentAccess(), [&] { return hud.TryGetCharacterInfo(); }, id);
  // Ties the object's item id to a player of the session, which is how the actions learn whose
  // character is in view.
  client.session.FindPlayer(playerId)->CharacterItemId = id;
  EXPECT_EQ(hud.GetActionsForInteractiveObjectInView().TargetPlayerId, playerId);

  // Objects that need an item.
  const auto hasItem = [&] {
    // Three answers are possible: no value if the object asks for nothing at all, and otherwise
    // whether the player has the item.
    const auto info = hud.TryGetInteractItemInfo();
    return info ? std::optional(info->HasItem()) : std::nullopt;
  };
  // An active object that names no item counts as satisfied. An unknown template gives false, and
  // the template of the handgun that the player wears gives true.
  Expect(object, ActiveObjectOnScene(), hasItem, true);
  Expect(object, ActiveObjectOnScene{.ActivateItemTemplateId = id}, hasItem, false);
  Expect(object, ActiveObjectOnScene{.ActivateItemTemplateId = ItemIn(EquipmentSlotType::Handgun).TemplateId()},
         hasItem, true);

  const Entity networkDoor = world.Create(NetworkDoor{.Locked = true});
  const auto canUnlock = [&] {
    // A missing door and an unlocked door both give no value, so false here means a locked door
    // without the right key.
    const auto info = hud.TryGetDoorInfo();
    return info && info->IsLocked ? std::optional(info->CanUnlock) : std::nullopt;
  };
  // The lock is state of the separate network entity, while the key's template is on the object in
  // view. Both are needed, and the link leads from one to the other.
  world.Add(object, NetworkDoorLink{networkDoor});
  Expect(object, Door{.KeyTemplateId = id}, canUnlock, false);
  // The handgun plays the key: it gets a key component, and the door below asks for its template.
  items::Item& key = *client.equipment->GetItemFromSlot(EquipmentSlotType::Handgun);
  key.AddComponent(std::make_unique<items::KeyComponent>());
  Expect(object, Door{.KeyTemplateId = key.TemplateId()}, canUnlock, true);

  const Entity upperEnd = world.Create(engine::DynamicList<InsideTriggerZone>());
  const auto canClimb = [&] {
    const auto info = hud.TryGetLadderInfo();
    return info ? std::optional(info->InteractionVisible) : std::nullopt;
  };
  // The upper end lies at a height of 50, and its permission zone is an entity that lists who is
  // inside. Being near the ladder isn't enough: the character must be in that list.
  const Ladder ladder{.Upper = {.AttachPoint = {{0, 50, 0}, {}}, .AttachPermissionZone = upperEnd}};
  world.Add(self, LocomotionSettings{.LadderClimbingPointsHeightDelta = 0.3f});
  world.Add(self, LocomotionPoseSettings());
  Expect(object, ladder, canClimb, false);
  world.Get<engine::DynamicList<InsideTriggerZone>>(upperEnd)->Add({.Entity = self});
  Expect(object, ladder, canClimb, true);
  // A box of the characters' category, from 49.5 to 50.5 in height, covers the attach point and so
  // blocks the ladder for others.
  const Entity climber =
      world.Create(engine::Position{{0, 50, 0}}, engine::Rotation(), engine::InPhysics(),
                   engine::Collider::Box({.size = {1, 1, 1}}, {.belongsTo = CollisionCategory::kCharacters}));
  // The world isn't stepped in this test, so the collision world must be rebuilt by hand before a
  // query can find the new box.
  world.Physics().Build();
  Expect(object, ladder, canClimb, false);
  world.Destroy(climber);

  // A disabled object has no actions.
  world.Add(object, ActiveObjectOnScene());
  EXPECT_FALSE(hud.GetActionsForInteractiveObjectInView().Indexes.empty());
  world.Get<InteractiveObject>(object)->IsDisabled = true;
  // The object still has its active component and the character still looks at it; the flag alone
  // makes it vanish from the answers.
  EXPECT_EQ(hud.GetInteractiveEntity(), Entity());
  EXPECT_TRUE(hud.GetActionsForInteractiveObjectInView().Indexes.empty());
  EXPECT_FALSE(hud.TryGetInteractItemInfo() || hud.TryGetDoorInfo() || hud.TryGetLadderInfo());
}

// A quest asks for fuel in place 8, which the player lacks, and for a magazine in place 9.
TEST_F(HudDataTest, HudOffersQuestPlacesForCarriedItems) {
  const UniqueId questData = *UniqueId::Parse("00000000-0000-0000-0000-000000000001");
  meta::QuestDataRepository data;
  // The serializer must be set before Load, because the objectives and filters in the text are
  // told apart by their type names.
  data.InitializeFrom(core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
  ASSERT_TRUE(data.Load(engine::WithTypeIds(R"([{"Id": "00000000-0000-0000-0000-000000000001", "Stages": [
    {"ParentStageIndex": -1, "Objectives": [
      {"$type": "@PlaceItemObjective", "DestinationObjectId": 8,
        "ItemsFilter": {"$type": "@ItemComponentFilter", "_componentTypeNames": ["FuelComponent"]}},
      {"$type": "@PlaceItemObjective", "DestinationObjectId": 9,
        "ItemsFilter": {"$type": "@ItemComponentFilter", "_componentTypeNames": ["MagazineComponent"]}}]}]}])")));
  // The quest is first made in its compressed initial state and then unpacked with the same data,
  // so no objective has any progress yet.
  const meta::QuestPtr quest = meta::QuestFactory::CreateQuestFrom(
      meta::QuestFactory::CreateQuestCompressedInInitialState(*data.FindData(questData)), data);
  quests.SetPlayerQuests({.ActiveQuests = {quest}});
  items::IItemsContainer& vest = *ItemIn(EquipmentSlotType::AssaultVest).Container();
  std::vector<UniqueId> magazines;
  for (const items::Item& item : vest.GetItems(false))
    if (item.HasComponent<items::MagazineComponent>()) magazines.push_back(item.Id());
  // At least two are needed to tell the list of all fitting magazines from the single one that is
  // preselected.
  ASSERT_GE(magazines.size(), 2u);

  using Places = engine::DynamicList<PlaceItemDestination>;
  // The index points into the objectives of the stage above: 0 leads to place 8 and 1 to place 9.
  const auto place = [&](int32_t objective) {
    return PlaceItemDestination{playerId, {.QuestId = quest->Id, .ObjectiveIndex = objective}};
  };
  const Entity object = world.Create(InteractiveObject());
  const Entity self = world.Create(CharacterLookingAt{object});
  CharacterHudDataProvider hud(world, playerId, self, client.session, quests);
  EXPECT_FALSE(hud.TryGetPlaceItemInfo());
  world.Add(object, Places{place(0), place(1)});
  auto info = hud.TryGetPlaceItemInfo();
  ASSERT_TRUE(info);
  // Nothing the player is known to carry fits either place, so the first one in the list is shown,
  // without items.
  EXPECT_EQ(info->DestinationId, 8);
  EXPECT_FALSE(info->HasItems()) << "magazines count only after the player has searched the vest";

  client.session.GetItemStatusProvider(playerId)->SetIsInspected(ItemIn(EquipmentSlotType::AssaultVest).Id(), true);
  info = hud.TryGetPlaceItemInfo();
  ASSERT_TRUE(info);
  // The same object now shows its second place, since a place for which the player has an item
  // goes before one that can't be served.
  EXPECT_EQ(info->DestinationId, 9);
  EXPECT_EQ(info->RequiredItemCount, 1);
  EXPECT_EQ(info->ItemsForSelector.size(), magazines.size());
  // The objective needs one item, so only the first of the fitting magazines is chosen in advance,
  // in the order of the vest.
  EXPECT_EQ(info->PreselectedItems, std::vector{magazines[0]});
}

}  // namespace battle
