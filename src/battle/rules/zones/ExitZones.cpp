/*
 * Turns exits placed in a map into entities, completes them on servers, and answers questions
 * about them. Convert copies the designer's settings into components. The initialization system
 * then reads the exit's item, fills in the time to exit and the highlights, and adds
 * ExitZoneAssignedTag as its last step. The searches by distance and by number skip exits without
 * that tag. The lookup functions keep no state of their own: the caller hands them the list, the
 * exits or the items to look at.
 */
#include "battle/rules/zones/ExitZones.h"

#include <algorithm>
#include <limits>

#include "battle/client/modes/GameModesConfiguration.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/zones/Highlights.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/AccessComponents.h"
#include "items/components/ZoneComponents.h"
#include "items/filters/AccountFilters.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/model/Requirement.h"
#include "net/world/TransformUtils.h"

namespace battle {

using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("ExitZoneInitializationServerSystem");

// Returns a pointer into the caller's list, so a write through it changes the stored entry. It
// must not be kept once entries are added or removed. If an exit were listed twice, the first
// entry would win.
PlayerExitZoneAssigment* PlayerExitZoneAssigment::Find(engine::DynamicList<PlayerExitZoneAssigment>* list,
                                                       Entity exitZone) {
  if (!list) return nullptr;
  const auto found = std::ranges::find(*list, exitZone, &PlayerExitZoneAssigment::ExitZoneEntity);
  return found == list->end() ? nullptr : found;
}

// The first message carries all that a client has to know about an exit. The second repeats only
// UniqueId, to name the exit, and the two flags that can change during the raid.
void RegisterExitZoneLayouts(engine::LayoutRegistry& layouts) {
  using Assigned = ExitZoneAssignedMessage;
  layouts.Call<Assigned>("ExitZoneAssignedMessage", engine::Direction::ToClient)
      .Fields(&Assigned::UniqueId, &Assigned::TimeToExit, &Assigned::MainExit, &Assigned::Active,
              &Assigned::ConditionsAreMet, &Assigned::ActiveZoneHighlightItemTemplateId,
              &Assigned::DisabledZoneHighlightItemTemplateId);
  using Changed = ExitZoneStatusChangedMessage;
  layouts.Call<Changed>("ExitZoneStatusChangedMessage", engine::Direction::ToClient)
      .Fields(&Changed::UniqueId, &Changed::Active, &Changed::ConditionsAreMet);
}

// Compares squared distances, which gives the same order without a square root: exits 3 and 4
// metres away compare as 9 and 16. On a tie the earlier exit in the span stays. The result is a
// null entity when no exit qualifies.
static Entity FindNearest(const engine::World& world, std::span<const Entity> exitZones, engine::Vec3 position,
                          bool onlyMainExits) {
  Entity nearest;
  float nearestDistance = std::numeric_limits<float>::max();
  for (const Entity exitZone : exitZones) {
    // The place is checked before PoseOf is called below. Every tagged exit in the span must also
    // have an ExitZone, since that is read without a check.
    if (!world.Has<ExitZoneAssignedTag>(exitZone) || !net::TransformUtils::HasPlace(world, exitZone)) continue;
    if (onlyMainExits && !world.Get<ExitZone>(exitZone)->MainExit) continue;
    const float distance = LengthSquared(PoseOf(world, exitZone).position - position);
    if (distance >= nearestDistance) continue;
    nearestDistance = distance;
    nearest = exitZone;
  }
  return nearest;
}

Entity ExitZoneUtils::FindExitZoneEntity(const engine::World& world, std::span<const Entity> exitZoneEntities,
                                         Entity playerEntity, bool findNearest, int32_t exitZoneId) {
  if (findNearest) {
    if (!net::TransformUtils::HasPlace(world, playerEntity)) return {};
    const engine::Vec3 position = PoseOf(world, playerEntity).position;
    // A main exit wins however far away it is: with a main exit at 50 metres and another exit at
    // 5, the main one is returned. The second search runs only when no main exit qualifies.
    const Entity mainExit = FindNearest(world, exitZoneEntities, position, true);
    return mainExit ? mainExit : FindNearest(world, exitZoneEntities, position, false);
  }
  // Exits without a number hold -1. Without this check, a search for -1 would return the first of
  // them.
  if (exitZoneId < 1) return {};
  for (const Entity exitZone : exitZoneEntities)
    if (world.Has<ExitZoneAssignedTag>(exitZone) && world.Get<ExitZone>(exitZone)->ExitZoneId == exitZoneId)
      return exitZone;
  return {};
}

bool ExitZoneUtils::IsExitZoneConditionsAreMet(const engine::World& world, Entity exitZone,
                                               std::span<items::Item* const> allItems,
                                               std::span<items::Item* const> equippedItems) {
  // An exit without conditions accepts everyone. Otherwise both filters have to be met, and one of
  // them may be null here, because Convert adds the component as soon as either is set.
  const auto* conditions = world.Get<ExitZoneActivateConditions>(exitZone);
  return !conditions || (items::IsMet(conditions->CarriedItemsFilter, allItems) &&
                         items::IsMet(conditions->EquippedItemsFilter, equippedItems));
}

void Describe(engine::TypeBuilder<ExitZoneAuthoring::ActivationType>& t) {
  using Type = ExitZoneAuthoring::ActivationType;
  t.Value("ByTimer", Type::ByTimer).Value("ByEvent", Type::ByEvent).Value("InstantlyActive", Type::InstantlyActive);
}

// The number and the two levels each have a flag beside them. Convert ignores such a value unless
// its flag is set, so 0 can't be mistaken for a choice.
void ExitZoneAuthoring::Describe(engine::TypeBuilder<ExitZoneAuthoring>& t) {
  t.Base<Component>();
  t.Field("_index", &ExitZoneAuthoring::_index);
  t.Field("_templateId", &ExitZoneAuthoring::_templateId);
  t.Field("_mainExit", &ExitZoneAuthoring::_mainExit);
  t.Field("_setExitZoneId", &ExitZoneAuthoring::_setExitZoneId);
  t.Field("_exitZoneId", &ExitZoneAuthoring::_exitZoneId);
  t.Field("_activationType", &ExitZoneAuthoring::_activationType);
  t.Field("_activationDelay", &ExitZoneAuthoring::_activationDelay);
  t.Field("_forDemonstration", &ExitZoneAuthoring::_forDemonstration);
  t.Field("_setMinLevel", &ExitZoneAuthoring::_setMinLevel);
  t.Field("_minLevel", &ExitZoneAuthoring::_minLevel);
  t.Field("_setMaxLevel", &ExitZoneAuthoring::_setMaxLevel);
  t.Field("_maxLevel", &ExitZoneAuthoring::_maxLevel);
  t.Field("_carriedItemsFilter", &ExitZoneAuthoring::_carriedItemsFilter);
  t.Field("_equippedItemsFilter", &ExitZoneAuthoring::_equippedItemsFilter);
}

void ExitZoneAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(ExitZone{.TemplateId = _templateId,
                       .MainExit = _mainExit,
                       .UniqueId = _index,
                       .ExitZoneId = _setExitZoneId ? _exitZoneId : -1});
  // A limit whose flag is off stays empty, which leaves that side open: only a minimum of 5 gives
  // 5 and no maximum. Limits entered the wrong way round are swapped, so 20 and 10 become 10 to
  // 20.
  if (_setMinLevel || _setMaxLevel) {
    std::optional<int32_t> min, max;
    if (_setMinLevel) min = _minLevel;
    if (_setMaxLevel) max = _maxLevel;
    if (min && max && *min > *max) std::swap(min, max);
    context.Add(UnlockRequirementsForEntity{
        std::make_shared<items::AccountLevelFilter>(min, max, items::FilterPolicy::WithAll)});
    engine::Logger::Get("ExitZoneAuthoring")
        .Warn("ExitZone {Name} is using deprecated level requirements. Please use Unlock Requirements instead",
              context.Object().Name());
  }
  // ByEvent adds neither the tag nor the timer, so such an exit starts closed and no delay is
  // stored for it.
  if (_activationType == ActivationType::InstantlyActive) context.Add(ExitZoneActiveTag());
  if (_activationType == ActivationType::ByTimer) context.Add(ExitZoneActivateByTimer{_activationDelay});
  if (_carriedItemsFilter || _equippedItemsFilter)
    context.Add(ExitZoneActivateConditions{_carriedItemsFilter, _equippedItemsFilter});
  // The list is added empty, so it is there before the first character tries to leave.
  context.Add(engine::DynamicList<ExitCandidate>());
  // Works in both directions: a demonstration disables the ordinary exits, and a normal game
  // disables those meant for demonstrations.
  if (GameModesConfiguration::IsDemonstration() != _forDemonstration) context.Add<engine::Disabled>();
}

void ExitZoneInitializationServerSystem::Describe(engine::TypeBuilder<ExitZoneInitializationServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ExitZoneInitializationServerSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Server).NeedsServices();
}

void ExitZoneInitializationServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_itemTemplatesRepository);
}

void ExitZoneInitializationServerSystem::OnCreate() {
  // The tag that OnUpdate adds takes an exit out of this query, so each exit is completed once,
  // and exits that appear later are still picked up.
  _newZones = NewQuery().All<ExitZone>().None<ExitZoneAssignedTag>();
}

void ExitZoneInitializationServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newZones, [&](Entity entity) {
    ExitZone& zone = *world.Get<ExitZone>(entity);
    const items::Item* itemTemplate = _itemTemplatesRepository->TryGetData(zone.TemplateId);
    if (!itemTemplate) {
      kLog.Error("Can't find item template for exit zone (templeteId={TemplateId};exitZoneUniqueId={UNiqueId})",
                 zone.TemplateId, zone.UniqueId);
      // Leaves only this exit's callback; the remaining new exits are still handled. Nothing below
      // may run for the destroyed entity.
      return world.Destroy(entity);
    }
    // The item's own data comes first, and the marker on the entity is looked at only when the
    // item has no ExitZoneComponent. In that case TimeToExit keeps its default of 10 seconds, and
    // only the highlight of the open exit is set.
    if (const auto* component = itemTemplate->GetComponent<items::ExitZoneComponent>()) {
      zone.TimeToExit = component->TimeToExit();
      zone.ActiveZoneHighlightItemTemplateId = component->ActiveHighlightItemTemplateId();
      zone.DisabledZoneHighlightItemTemplateId = component->DisabledHighlightItemTemplateId();
    } else if (const auto* marker = world.Get<HighlightZoneMarker>(entity)) {
      zone.ActiveZoneHighlightItemTemplateId = marker->HighlightTemplateId;
    }
    if (const auto* component = itemTemplate->GetComponent<items::UnlockRequirementsComponent>())
      world.Add(entity, UnlockRequirementsForEntity{component->Requirements()});
    // Has to stay the last step: the tag tells the searches above that the exit's data is
    // complete.
    world.Add(entity, ExitZoneAssignedTag());
  });
}

}  // namespace battle
