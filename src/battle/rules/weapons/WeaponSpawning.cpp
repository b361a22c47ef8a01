/*
 * Keeps an entity for each weapon or usable item in a character's weapon slots, from its template
 * to its removal. On the server CharacterEquipmentUpdateSystem compares the equipment with
 * WeaponsList, instantiates a template for each new item and destroys entities whose item is no
 * longer equipped. WeaponSpawnHandlerSystem then completes each entity out of its item: components
 * first, then the model, once both it and the owner's figure are there. WeaponSpawnState marks
 * what has been handled and outlives the other components, so that links, list entries and
 * attached models can be taken back.
 */
#include "battle/rules/weapons/WeaponSpawning.h"

#include <bit>

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/weapons/ActiveEquipment.h"
#include "battle/rules/weapons/ConeOfFire.h"
#include "battle/rules/weapons/Magazines.h"
#include "battle/rules/weapons/MeleeWeapons.h"
#include "battle/rules/weapons/Recoil.h"
#include "battle/rules/weapons/SelfInflictedDamage.h"
#include "battle/rules/weapons/WeaponGlow.h"
#include "battle/rules/weapons/WeaponModules.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "battle/stage/visuals/WeaponVisual.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/random/RandomUtils.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/MagazineComponent.h"
#include "items/components/UsageComponents.h"
#include "items/damage/DamageComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/BaseComponent.h"
#include "items/operations/processing/ItemUpdatedOperation.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

namespace {

// The order counts: UpdateWeapons walks it, and the first slot with a new item gives the weapon
// that may be taken in hand.
constexpr items::EquipmentSlotType kWeaponSlots[] = {
    items::EquipmentSlotType::PrimaryWeapon, items::EquipmentSlotType::SecondaryWeapon,
    items::EquipmentSlotType::Handgun, items::EquipmentSlotType::MeleeWeapon, items::EquipmentSlotType::AngleGrinder};

struct WeaponTemplates {
  Entity Firearm;
  Entity Melee;
  Entity NonWeapon;
};

// On each completed weapon. Stays when the entity is destroyed, and tells where the weapon has to be removed.
struct WeaponSpawnState {
  static constexpr bool kIsCleanup = true;
  Entity Owner;              // null for an item that isn't a weapon
  Entity FirstPersonVisual;  // the owner's, see CharacterBase
  // On the WeaponAttachController of the owner's figure, and on that of the first-person figure. -1: not attached.
  int32_t AttachedTransformHandle = -1;
  int32_t FpvAttachedTransformHandle = -1;
};
// On weapons whose model is attached to the owner's figure.
struct IsVisualAttachedTag {};

// The low 32 bits of the elapsed time's bit pattern make the seed. They are all zero when the time
// is 0, for one, and an xorshift generator with state 0 yields nothing but zeros, hence the
// constant in their place.
uint32_t CalculateCoFRandomSeed(const engine::World& world) {
  const auto seed = static_cast<uint32_t>(std::bit_cast<uint64_t>(world.Time().elapsed));
  return seed != 0 ? seed : 0x0D15EA5E;
}

Entity AddTemplate(engine::World& world, const char* name) {
  return world.Create(engine::IsTemplate(), UsableItem(), UsableItemState(),
                      engine::ReplicaSettings{.name = name, .mode = engine::ReplicaMode::OwnerPredicted});
}

// Adds what firearms and melee weapons share. The template for other items goes without it, which
// is why SpawnWeapon checks for WeaponPredictedState before writing to it.
Entity AddWeaponTemplate(engine::World& world, const char* name) {
  const Entity weapon = AddTemplate(world, name);
  world.Add(weapon, Weapon());
  world.Add(weapon, WeaponInterpolatedState{.SourceReloadDurationMultiplier = 1});
  world.Add(weapon, WeaponPredictedState());
  world.Add(weapon, WeaponAttributesState());
  world.Add(weapon, WeaponCharacteristicsOverride());
  world.Add(weapon, WeaponControl());
  return weapon;
}

// Returns the muzzle for weapons without a model: the end of the weapon's length, measured in inventory cells.
engine::Vec3 GetBarrelShootPoint(const items::Item& item) {
  // A weapon 4 cells wide gets its muzzle 0.6 ahead and 0.06 up. This stands until
  // TakePointsFromVisual finds a bullet spawn point on the model.
  constexpr float kCellLength = 0.15f, kHeight = 0.06f;
  return {0, kHeight, kCellLength * static_cast<float>(item.GetComponent<items::BaseComponent>()->Size().Width)};
}

// Picks the durations by the weapon's attach point and reload animation type. Reloads keep their
// three phases apart, while charging gets one total: phases of 0.2, 0.5 and 0.3 make 1.0.
WeaponAnimationDurations GetDurations(const items::WeaponAnimationSettingsData& settings,
                                      const items::WeaponHandlingData& weapon) {
  const auto& change = settings.GetChangeAnimationDuration(weapon.InactiveAttachPoint);
  const auto& reload = settings.GetReloadAnimationDurations(weapon.ReloadAnimationType);
  const auto take = [](const items::WeaponReloadDuration& duration) {
    return WeaponReloadDuration{duration.Start, duration.Reload, duration.End};
  };
  return {.ChangeDuration = {change.TakeDuration, change.RemoveDuration},
          .ReloadDurations = {
              .ReloadAnimationType = reload.ReloadAnimationType,
              .ChargeDuration = reload.ChargeDuration.Start + reload.ChargeDuration.Reload + reload.ChargeDuration.End,
              .NormalReloadDuration = take(reload.NormalReloadDuration),
              .ReloadWithAmmoChargedDuration = take(reload.ReloadWithAmmoChargedDuration)}};
}

}  // namespace

// Lists the fields that are replicated. What is absent, such as MagazineCapacity or
// ShowWhenInactive, doesn't arrive on clients, so AddFirearm and Complete set it on each side from
// the item.
void RegisterWeaponLayouts(engine::LayoutRegistry& layouts) {
  layouts.Component<UsableItem>("UsableItem")
      .Field("Owner", &UsableItem::Owner)
      .Field("OwnerPlayerId", &UsableItem::OwnerPlayerId)
      .Field("ItemId", &UsableItem::ItemId)
      .Field("IsActive", &UsableItem::IsActive);
  layouts.Component<UsableItemState>("UsableItemState").Field("InactiveSide", &UsableItemState::InactiveSide);
  using Predicted = WeaponPredictedState;
  // Among clients, only predicting copies keep and receive this component, so another player's
  // weapon has none and AddFirearm stops early there. The remainder travels as a whole number of
  // ten-thousandths: 0.0123 goes as 123.
  layouts.Component<Predicted>("WeaponPredictedState")
      .Field("FireStartTick", &Predicted::FireStartTick)
      .Field("LastTickRemainder", &Predicted::LastTickRemainder, engine::Factor(10'000))
      .Field("MagazineId", &Predicted::MagazineId)
      .Field("AmmoInClip", &Predicted::AmmoInClip)
      .Field("SelectedFireMode", &Predicted::SelectedFireMode)
      .Field("CancelReloadWithCartridges", &Predicted::CancelReloadWithCartridges)
      .Field("Random", &Predicted::Random)
      .KeepOn(engine::Copies::Predicted)
      .SendTo(engine::Copies::Predicted);
  using State = WeaponInterpolatedState;
  // Isn't limited to predicted copies, so other players' weapons can be shown from it. The
  // multiplier travels in thousandths, 1.25 as 1250, and is the one field here marked for
  // interpolation.
  layouts.Component<State>("WeaponInterpolatedState")
      .Field("Action", &State::Action)
      .Field("ActionStartTick", &State::ActionStartTick)
      .Field("ActionRandom", &State::ActionRandom)
      .Field("FireTick", &State::FireTick)
      .Field("GripMode", &State::GripMode)
      .Field("SourceReloadDurationMultiplier", &State::SourceReloadDurationMultiplier,
             engine::Factor(1000, engine::Smoothing::Interpolate));
  RegisterConeOfFireLayout(layouts);
  RegisterRecoilLayout(layouts);
}

// Gives the templates all their components before they are registered as replicas and published in
// the singleton, which CharacterEquipmentUpdateSystem requires. Only the firearm gets glow, cone
// of fire and recoil, so code that reads those has to check for them or know that it deals with a
// firearm.
void AddWeaponTemplates(engine::World& world) {
  const Entity firearm = AddWeaponTemplate(world, "Firearm");
  world.Add(firearm, FirearmWeaponTag());
  world.Add(firearm, WeaponGlow());
  world.Add(firearm, ConeOfFire());
  world.Add(firearm, Recoil());
  const Entity melee = AddWeaponTemplate(world, "MeleeWeapon");
  world.Add(melee, MeleeWeaponTag());
  const Entity nonWeapon = AddTemplate(world, "UsableItem");
  world.Add(nonWeapon, NonWeaponTag());
  for (const Entity entity : {firearm, melee, nonWeapon}) world.Net().GetReplicas().AddTemplate(entity);
  world.SetSingle(WeaponTemplates{firearm, melee, nonWeapon});
}

// --- CharacterEquipmentUpdateSystem

// Tells the player's client how many cartridges are in a weapon that was put away or dropped: the client was some shots
// or loaded cartridges ahead.
static void SendMagazine(const BattleSession& session, const core::UniqueId& weaponId, int32_t playerId) {
  const items::Item* weapon = session.ItemsManager().Find(weaponId);
  const items::Item* magazine = weapon ? WeaponUtils::FindMagazine(*weapon) : nullptr;
  const Entity connection = session.GetPlayerConnection(playerId);
  if (magazine && connection && !session.IsPlayerIsDead(playerId))
    session.ItemsOperationProcessor().Execute(std::make_shared<items::ItemUpdatedOperation>(magazine->Id()), {},
                                              net::RpcConnectionId::Of(connection));
}

void CharacterEquipmentUpdateSystem::Describe(engine::TypeBuilder<CharacterEquipmentUpdateSystem>& t) {
  t.Base<engine::System>();
}
void CharacterEquipmentUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("InteractionSystemGroup").Before("EquipmentSynchronizationSystem");
  p.On(engine::WorldKind::Server).Requires<WeaponTemplates>();
}

void CharacterEquipmentUpdateSystem::OnCreate() {
  _random = engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks());
  _characters = NewQuery().All<net::PlayerId, EquipmentAccess, WeaponsList, CharacterState>();
}

void CharacterEquipmentUpdateSystem::OnUpdate() {
  const BattleSession* session = BattleSessionAccessPoint::Find(GetWorld());
  if (!session) return;
  Each(_characters, [&](Entity character) {
    const EquipmentAccess& access = *GetWorld().Get<EquipmentAccess>(character);
    const items::Equipment* equipment = session->FindEquipment(access.EquipmentId);
    // The versions are compared but not updated here. A repeated UpdateWeapons spawns nothing
    // twice, since it skips items already in the list.
    if (equipment && access.Version != equipment->Version()) UpdateWeapons(character, *equipment, *session);
  });
}

void CharacterEquipmentUpdateSystem::UpdateWeapons(Entity character, const items::Equipment& equipment,
                                                   const BattleSession& session) {
  engine::World& world = GetWorld();
  CharacterState& state = *world.Get<CharacterState>(character);
  WeaponsList& weapons = *world.Get<WeaponsList>(character);
  for (core::UniqueId* id : {&state.ActiveEquipmentId, &state.NextActiveEquipmentId})
    if (!id->IsEmpty() && !equipment.IsEquipped(*id)) *id = {};

  // An entry in the list isn't enough: it must belong to an item that is still equipped. So a
  // player who swaps their sole weapon counts as having none, and takes the new one in hand.
  const bool hasWeapons = std::ranges::any_of(kWeaponSlots, [&](items::EquipmentSlotType slot) {
    const items::Item* item = equipment.GetItemFromSlot(slot);
    return item && HasWeapon(weapons, item->Id());
  });
  bool takesFirst = !hasWeapons && !world.Has<CharacterBotOwner>(character);
  for (const items::EquipmentSlotType slot : kWeaponSlots) {
    items::Item* item = equipment.GetItemFromSlot(slot);
    if (!item || (!item->GetComponent<items::IWeaponComponent>() && !item->GetComponent<items::UsableItemComponent>()))
      continue;
    const uint32_t seed = _random.NextUInt();
    if (HasWeapon(weapons, item->Id())) continue;
    // Hands out true at most once: with a new primary weapon and a new handgun, the primary one
    // becomes active and the handgun doesn't.
    const bool isActive = std::exchange(takesFirst, false);
    // The last value says that the weapon isn't complete yet; Complete finds the entry by its
    // entity and sets it to true.
    weapons.Add({SpawnWeapon(character, *item, isActive, seed), item->Id(), false});
    if (isActive) state.ActiveEquipmentId = item->Id();
  }
  // At home nobody fires, and the client takes no such message.
  const auto* magazines = world.Find<WeaponMagazineUpdateSystem>();
  const bool areWeaponsUsed = magazines && magazines->IsEnabled();
  // Goes backwards, because RemoveAt closes the gap it leaves, and a forward loop would pass over
  // an entry moved into it.
  for (int i = weapons.Count(); i-- > 0;) {
    if (equipment.IsEquipped(weapons[i].Id)) continue;
    if (areWeaponsUsed) SendMagazine(session, weapons[i].Id, world.Get<net::PlayerId>(character)->Value);
    // WeaponSpawnHandlerSystem::Remove does the rest of the cleaning up, and copes with the entry
    // already missing from the list.
    world.Destroy(weapons[i].Entity);
    weapons.RemoveAt(i);
  }
}

// Makes the entity from its template and fills in the owner, the item id, whether it is in hand,
// and the random states. The rest follows in Complete, which clients run as well. An item that is
// both a melee weapon and a firearm becomes a melee weapon, as that is asked first.
Entity CharacterEquipmentUpdateSystem::SpawnWeapon(Entity character, items::Item& item, bool isActive,
                                                   uint32_t randomSeed) {
  engine::World& world = GetWorld();
  const WeaponTemplates& templates = *world.Single<WeaponTemplates>();
  const bool isMelee = item.GetComponent<items::MeleeWeaponComponent>() != nullptr;
  const bool isFirearm = item.GetComponent<items::FirearmComponent>() != nullptr;
  const Entity weapon = world.Instantiate(isMelee     ? templates.Melee
                                          : isFirearm ? templates.Firearm
                                                      : templates.NonWeapon);
  // Gives the weapon the character's network owner, whose client then predicts it; a character
  // without an owner has a weapon without one.
  if (const auto* owner = world.Get<engine::ReplicaOwner>(character))
    world.Add(weapon, engine::ReplicaOwner{owner->networkId});
  *world.Get<UsableItem>(weapon) = {character, world.Get<net::PlayerId>(character)->Value, item.Id(), isActive};
  if (auto* predicted = world.Get<WeaponPredictedState>(weapon)) {
    // The state is among the replicated fields, so the owner's client can draw the same numbers as
    // the server.
    predicted->Random = engine::Xorshift32::FromSeed(randomSeed).state;
    if (const items::Item* magazine = WeaponUtils::FindMagazine(item)) predicted->MagazineId = magazine->Id();
  }
  if (const auto* damage = item.GetComponent<items::SelfInflictDamageComponent>())
    world.Add(weapon, SelfInflictDamageComponentExtensions::CreateEntityComponent(*damage));
  if (auto* cone = world.Get<ConeOfFire>(weapon))
    cone->Random = engine::Xorshift32::FromSeed(CalculateCoFRandomSeed(world));
  return weapon;
}

// --- WeaponSpawnHandlerSystem: components

void WeaponSpawnHandlerSystem::Describe(engine::TypeBuilder<WeaponSpawnHandlerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void WeaponSpawnHandlerSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").After("CharacterSpawnHandlerSystem").NeedsServices();
}

// Must run before the first update, as Complete uses these pointers unchecked. The sound system
// alone is optional, and is checked where it is used.
void WeaponSpawnHandlerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
  const core::ILoadableRepositoryManager& repositories = _battleSession->GetLoadableRepositoryManager();
  _animationSettings = &repositories.GetRepository<items::IWeaponAnimationSettingsDataRepository>()->GetData();
  _attributes = repositories.GetRepository<items::IAttributeDataRepository>();
  _soundSystem = scope.TryGet<ISoundSystem>();
}

// The queries are the stages of a weapon's life: without WeaponSpawnState it is new, with a model
// but no IsVisualAttachedTag it waits to be attached, and with WeaponSpawnState but no UsableItem
// it is gone.
void WeaponSpawnHandlerSystem::OnCreate() {
  _logger = engine::Logger::Get(GetWorld().Name() + ".WeaponSpawnHandlerSystem");
  _new = NewQuery().All<UsableItem>().None<WeaponSpawnState>();
  _newVisuals = NewQuery().All<UsableItem, WeaponSpawnState, HybridCompanionLink>().None<IsVisualAttachedTag>();
  _gone = NewQuery().All<WeaponSpawnState>().None<UsableItem>();
}

void WeaponSpawnHandlerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_new, [&](Entity weapon) {
    const UsableItem& usable = *world.Get<UsableItem>(weapon);
    items::Item* item = usable.ItemId.IsEmpty() ? nullptr : _battleSession->ItemsManager().Find(usable.ItemId);
    // Otherwise the weapon stays in the query and is tried again on the next update, as its item
    // or owner may arrive later than the weapon.
    if (item && world.Has<IsCharacterTag>(usable.Owner)) Complete(weapon, *item);
  });
  Each(_newVisuals, [this](Entity weapon) { AttachVisual(weapon); });
  Each(_gone, [this](Entity weapon) { Remove(weapon); });
}

// Undoes what Complete and AttachVisual entered on the owner. Each part is looked up anew and
// skipped when missing, since the owner may have been destroyed along with the weapon.
void WeaponSpawnHandlerSystem::Remove(Entity weapon) {
  engine::World& world = GetWorld();
  const WeaponSpawnState state = *world.Get<WeaponSpawnState>(weapon);
  world.Remove<WeaponSpawnState>(weapon);
  // Another weapon may have been taken in hand since, and its link has to stay.
  if (auto* link = world.Get<WeaponLink>(state.Owner); link && link->Value == weapon) link->Value = {};
  auto* weapons = world.Get<WeaponsList>(state.Owner);
  const int32_t index = weapons ? FindWeaponIndex(*weapons, weapon) : -1;
  if (index != -1) weapons->RemoveAt(index);
  if (auto* controller = WeaponUtils::FindAttachController(world, state.Owner))
    controller->RemoveWeapon(state.AttachedTransformHandle);
  if (auto* controller = WeaponUtils::FindAttachController(world, state.FirstPersonVisual))
    controller->RemoveWeapon(state.FpvAttachedTransformHandle);
}

void WeaponSpawnHandlerSystem::Complete(Entity weapon, items::Item& item) {
  engine::World& world = GetWorld();
  const auto* component = item.GetComponent<items::IWeaponComponent>();
  const auto* usableComponent = item.GetComponent<items::UsableItemComponent>();
  if (!component && !usableComponent) {
    // Without this empty state the item would stay in the query of new weapons, and the error
    // would be logged on every update.
    world.Add(weapon, WeaponSpawnState());
    return _logger.Error("Item with id {ItemId} and data id {TemplateId} is not a weapon", item.Id(),
                         item.TemplateId());
  }
  const UsableItem usable = *world.Get<UsableItem>(weapon);
  world.Add(weapon, WeaponSpawnState{.Owner = usable.Owner});
  world.Add(weapon, ItemId{item.Id()});
  world.Add(weapon, ItemLink{item.shared_from_this()});
  if (const auto* base = item.GetComponent<items::BaseComponent>(); base && !base->VisualName().empty()) {
    world.Add(weapon, HybridCompanionAssetTemplate{TransformationCopyType::SceneObjectToEntity, base->VisualName()});
    world.Add(weapon,
              HybridCompanionReusable{.ReusableAssetAddress = base->VisualName(), .ReusableVisualId = item.Id()});
  }
  // Weapons stay visible when put away; other items decide for themselves. The short circuit
  // matters, as a weapon may have no usableComponent.
  world.Get<UsableItemState>(weapon)->ShowWhenInactive = component || usableComponent->ShowWhenInactive();
  if (component) {
    world.Add(weapon, WeaponTypeInfo::CreateFrom(*component));
    world.Add(weapon, WeaponAimingSettings());
    // WeaponTypeInfo and WeaponAimingSettings have to be added first: ApplyModules writes to both
    // without a check.
    WeaponUtils::ApplyModules(world, weapon, item);
    if (const auto* firearm = item.GetComponent<items::FirearmComponent>()) AddFirearm(weapon, item, *firearm);
    if (const auto* melee = item.GetComponent<items::MeleeWeaponComponent>())
      world.Add(weapon, MeleeWeaponCharacteristics::CreateFrom(melee->Melee()));
    world.Add(weapon, WeaponAttributesHolder{std::make_shared<WeaponAttributes>(*_attributes)});
    world.Add(weapon, WeaponAttributesHolderState());
  } else {
    world.Add(weapon, WeaponTypeInfo::CreateFrom(*usableComponent));
  }

  if (usable.IsActive)
    if (auto* link = world.Get<WeaponLink>(usable.Owner)) link->Value = weapon;
  auto* weapons = world.Get<WeaponsList>(usable.Owner);
  if (!weapons) return;
  // On the server UpdateWeapons has already entered the weapon, and its entry is overwritten;
  // where there is none, a new one is added. The final true marks the weapon as complete.
  const int32_t index = FindWeaponIndex(*weapons, weapon);
  (index == -1 ? weapons->Add({}) : (*weapons)[index]) = {weapon, item.Id(), true};
}

// Characteristics and durations go on every firearm. What follows the check for
// WeaponPredictedState serves firing, and goes only on weapons that have that component.
void WeaponSpawnHandlerSystem::AddFirearm(Entity weapon, const items::Item& item,
                                          const items::FirearmComponent& firearm) {
  engine::World& world = GetWorld();
  WeaponCharacteristics characteristics{.BarrelShootPoint = GetBarrelShootPoint(item)};
  WeaponCharacteristics::UpdateFrom(characteristics, firearm);
  world.Add(weapon, characteristics);
  world.Add(weapon, GetDurations(*_animationSettings, firearm.Handling()));
  auto* predicted = world.Get<WeaponPredictedState>(weapon);
  if (!predicted) return;  // another player's weapon, on a client

  world.Add(weapon, ConeOfFireSettings::CreateFrom(firearm.Firearm().ConeOfFireSettings));
  const RecoilSettings recoil = RecoilSettings::CreateFrom(firearm.Firearm().RecoilSettings);
  world.Add(weapon, recoil);
  const items::AutoShootSettingsData& autoShoot = _battleSession->GameplayConstantsData().AutoShootSettings;
  world.Add(weapon, AutoShootGeneralSettings{autoShoot.GetAutoShootSettings(firearm.Firearm().AutoShootSettingsId)});
  const items::Item* magazineItem = WeaponUtils::FindMagazine(item);
  const auto* magazine = magazineItem ? magazineItem->GetComponent<items::MagazineComponent>() : nullptr;
  // Worked out on both sides since it isn't sent; 0 without a magazine.
  predicted->MagazineCapacity = magazine ? magazine->Capacity() : 0;
  // Writing these on a client too could replace the received state of a weapon already in use with
  // the item's count and default fire mode.
  if (world.IsServer()) {  // clients receive these values
    *world.Get<Recoil>(weapon) = {.RandomGenerator = recoil.CreateRandomGenerator()};
    predicted->AmmoInClip = magazine ? magazine->CartridgesLeft() : 0;
    predicted->SelectedFireMode = firearm.Firearm().DefaultFireMode;
  }
  world.Add(weapon, MagazineCache());
  world.Add(weapon, CartridgesList());
}

// --- WeaponSpawnHandlerSystem: visuals

void WeaponSpawnHandlerSystem::AttachVisual(Entity weapon) {
  engine::World& world = GetWorld();
  const UsableItem& usable = *world.Get<UsableItem>(weapon);
  engine::SceneObject* visual = FindCompanion(world, weapon);
  const auto* owner = world.Get<CharacterBase>(usable.Owner);
  if (!visual || !owner) return;
  // A first-person figure is awaited only while it may still come: once HybridCompanionFailedTag
  // is on it, the weapon is attached to the owner's figure without it.
  const bool waitsForFigure = !FindCompanion(world, usable.Owner) ||
                              (owner->FirstPersonVisual && !FindCompanion(world, owner->FirstPersonVisual) &&
                               !world.Has<HybridCompanionFailedTag>(owner->FirstPersonVisual));
  visual->SetActive(!waitsForFigure);
  if (waitsForFigure) return;
  world.Add(weapon, IsVisualAttachedTag());

  const items::Item& item = *world.Get<ItemLink>(weapon)->Item;
  const auto* component = item.GetComponent<items::IWeaponComponent>();
  const int32_t place = component ? component->Handling().InactiveAttachPoint
                                  : item.GetComponent<items::UsableItemComponent>()->Handling().InactiveAttachPoint;
  const bool showWhenInactive = world.Get<UsableItemState>(weapon)->ShowWhenInactive;
  auto& state = *world.Get<WeaponSpawnState>(weapon);
  state.FirstPersonVisual = owner->FirstPersonVisual;
  // Each controller returns a handle of its own, and Remove needs both to detach the model.
  if (auto* controller = WeaponUtils::FindAttachController(world, usable.Owner)) {
    state.AttachedTransformHandle = controller->AddWeapon(*visual, place, showWhenInactive);
    controller->SetWeaponActive(*visual, usable.IsActive, false, false);
  } else {
    visual->SetActive(false);  // the figure has no place for weapons
  }
  if (auto* controller = WeaponUtils::FindAttachController(world, owner->FirstPersonVisual))
    state.FpvAttachedTransformHandle = controller->AddWeapon(*visual, place, showWhenInactive);

  if (auto* sounds = visual->Find<TrackableSoundEventsPlayer>()) {
    if (_soundSystem) sounds->SetSoundSystem(*_soundSystem);
    sounds->OwnerId = usable.OwnerPlayerId;
  } else if (component) {
    _logger.Error("Can't find TrackableSoundEventsPlayer on the weapon: {Name}", visual->Name());
  }
  if (auto* weaponVisual = visual->Find<WeaponVisual>()) {
    weaponVisual->SetAnimatorEnabled(world.HasPresentation(), false);
    weaponVisual->EnableSightVisualChange = static_cast<bool>(owner->FirstPersonVisual);
  }
  // ApplyModules has already run in Complete, but there was no model to update then. The new pass
  // also leads to reading the sight and muzzle points from the model.
  if (component) world.Add(weapon, WeaponItemUpdatedTag());  // to show the modules on the model
}

}  // namespace battle
