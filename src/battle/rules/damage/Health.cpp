/*
 * Builds a character's list of body parts from its equipment and answers questions about that
 * list. AddBodyParts merges two sources: the equipped items give state and multipliers, and the
 * old list gives what it alone remembers, such as cut joints and last hits. The sum of the parts'
 * health becomes HealthState.Health. The layouts registered here choose the fields that are
 * replicated, so a new field stays local until it is added there.
 */
#include "battle/rules/damage/Health.h"

#include <algorithm>

#include "battle/rules/session/BattleSession.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/entity/World.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributeHost.h"
#include "items/equipment/Equipment.h"
#include "meta/attributes/AttributeModificationsUtils.h"

namespace battle {

using engine::Entity;
using items::BodyPartState;
using items::BodyPartStatus;

void RegisterHealthLayouts(engine::LayoutRegistry& layouts) {
  layouts.Component<HealthState>("HealthState")
      .Field("DeathTick", &HealthState::DeathTick)
      .Field("LastDamageTick", &HealthState::LastDamageTick)
      .Field("Health", &HealthState::Health, engine::Factor(BodyPartState::kQuantization));
  layouts.List<BodyPart>("BodyPartsList")
      .Field("Id", &BodyPart::Id)
      .Field("Type", &BodyPart::Type)
      .Field("Health", &BodyPart::State, &BodyPartState::Health)
      .Field("MaxHealth", &BodyPart::State, &BodyPartState::MaxHealth)
      .Field("Status", &BodyPart::State, &BodyPartState::Status)
      .Field("IsDismembered", &BodyPart::State, &BodyPartState::IsDismembered)
      .Field("DismemberedJointTypes", &BodyPart::DismemberedJointTypes);
}

bool IsAllPartsHasStatus(const BodyPartsList& parts, BodyPartStatus anyOf, items::BodyPartType type) {
  // Stays false when no part has the type, so a body without arms doesn't pass as one whose arms
  // are all disabled. Statuses may mix: with Leaking and Jammed both in anyOf, one leaking and one
  // jammed leg give true.
  bool isFound = false;
  for (const BodyPart& part : parts) {
    if (part.Type != type) continue;
    if (!HasStatus(part.State.Status, anyOf)) return false;
    isFound = true;
  }
  return isFound;
}

float GetMaxHealth(const BodyPartsList& parts) {
  float maxHealth = 0;
  // Parts of 60 and 40 and a separate head of 25 give 100. Parts that were taken off but kept by
  // AddBodyParts still count.
  for (const BodyPart& part : parts)
    if (part.Id != BodyPart::kSeparateHeadId) maxHealth += part.State.MaxHealth;
  return maxHealth;
}

BodyPart* FindBodyPart(BodyPartsList& parts, int32_t id) {
  const auto part = std::ranges::find(parts, id, &BodyPart::Id);
  return part == parts.end() ? nullptr : part;
}

void Describe(engine::TypeBuilder<BodyPartJointType>& t) {
  using enum BodyPartJointType;
  t.Value("None", None).Value("ToBodyConnection", ToBodyConnection).Value("ToMemberConnection", ToMemberConnection);
}

// Returns the joints of a body part, for characters without a figure; DamagedPartsController knows those of figures.
// The torso has none, because it holds the other parts together.
static BodyPartJointType GetSupportedJointTypes(items::BodyPartType type) {
  using enum BodyPartJointType;
  // The head gets one flag, arms and legs both (1 | 2 = 3). Where the result is None,
  // CanBeDismembered is false.
  if (type == items::BodyPartType::Head) return ToBodyConnection;
  if (type != items::BodyPartType::Arm && type != items::BodyPartType::Leg) return None;
  return ToBodyConnection | ToMemberConnection;
}

// Returns the factor for the part's leakage damage that its item, and everything built into the item, gives.
static float GetLeakageFactor(engine::World& world, const items::Item& item) {
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  if (!session) return 1;
  // The host is made anew for each call and gets the sources of this one item, so modifiers of
  // other equipment don't count. Without a session or the attribute, the factor is 1 and changes
  // nothing.
  items::AttributeHost attributes(
      *session->GetLoadableRepositoryManager().GetRepository<items::IAttributeDataRepository>());
  items::AttributeModificationsSourceGroup sources;
  meta::AttributeModificationsUtils::GatherItemModificationSources(
      sources, item, items::AttributeModifierComponent::ActivationType::Equipped);
  attributes.AddAttributeModificationSources(sources);
  return attributes.TryGetFloatValue(items::AttributeId::LeakageDamageMultiplier).value_or(1);
}

void AddBodyParts(engine::World& world, Entity character, const items::Equipment& equipment) {
  BodyPartsList& parts = *world.Get<BodyPartsList>(character);
  // Copied before Clear, because the loop below still looks up old parts, and the last loop puts
  // back those that are gone.
  BodyPartsList before = parts;
  parts.Clear();
  float health = 0;
  for (const items::EquipmentSlotType slotType : equipment.Settings().BodyPartSlots) {
    const items::Item* item = equipment.GetItemFromSlot(slotType);
    const auto* component = item ? item->GetComponent<items::BodyPartComponent>() : nullptr;
    if (!component) continue;
    const items::BodyPartComponentData& data = component->GetData();
    const auto chanceOf = [&](BodyPartStatus status) {
      const float* multiplier = data.StatusChanceMultipliers.Find(status);
      return multiplier ? *multiplier : 1;
    };
    // State and ItemState start equal, so damage that the item already knows isn't taken for a new
    // change.
    BodyPart part{.Id = data.BodyPartId,
                  .Type = data.BodyPartType,
                  .State = component->BodyPartState(),
                  .ItemId = item->Id(),
                  .ItemState = component->BodyPartState(),
                  .ApplyDamageMultiplier = data.ApplyDamageMultiplier,
                  .SpreadDamageMultiplier = data.DamageSpreadMultiplier,
                  .LeakageDamageMultiplier = data.LeakageDamageMultiplier * GetLeakageFactor(world, *item),
                  .LeakageChanceMultiplier = chanceOf(BodyPartStatus::Leaking),
                  .JammedChanceMultiplier = chanceOf(BodyPartStatus::Jammed),
                  .IsSpreadDamageReceiver = data.IsSpreadDamageReceiver,
                  .IsImmortal = data.IsImmortal,
                  .IgnoreCriticalHits = data.IgnoreCriticalHits,
                  .OnDisabledEffect = data.OnDisabledEffect,
                  .SupportedJointTypes = GetSupportedJointTypes(data.BodyPartType)};
    part.State.CheckHealthStatus();
    if (const BodyPart* known = FindBodyPart(before, part.Id)) {
      // Kept by id alone, even for a new item: the old value may come from the character's figure,
      // which the type can't tell.
      part.SupportedJointTypes = known->SupportedJointTypes;
      // Keeps the hits and cuts of a part whose item is still the same: another part was replaced.
      if (known->ItemId == part.ItemId) {
        part.DismemberedJointTypes = known->DismemberedJointTypes;
        part.LastHitTick = known->LastHitTick;
        part.LastHitDisabledTick = known->LastHitDisabledTick;
        part.LastHitDismemberChance = known->LastHitDismemberChance;
      }
    }
    health += part.State.Health;
    parts.Add(part);
  }
  // Must come before the lost parts are put back: the test and the sum are for worn parts only. If
  // the equipment gives none, Health keeps its value.
  if (!parts.IsEmpty()) world.Get<HealthState>(character)->Health = health;
  // Parts that were taken off stay in the list, and can't be hurt.
  for (BodyPart& lost : before) {
    // A replaced part has its id in the new list already and isn't added twice. A lost part keeps
    // its ItemId, so when the same item is put on again, its cuts come back.
    if (FindBodyPart(parts, lost.Id)) continue;
    lost.IsImmortal = true;
    parts.Add(lost);
  }
}

}  // namespace battle
