/*
 * Repairs the bodies of accounts over time, without an operation that stays alive between calls. A
 * start restores the sound parts, lets a new operation plan the rest, and stores the times of that
 * plan. Each later update builds another operation, feeds it the time that has passed, and stores
 * the new end, or clears the times when the repair is refused or done. Answers for clients run
 * such an update first, and a change of the body parts starts a new plan.
 */
#include <cmath>

#include "core/events/MetaEventManager.h"
#include "core/time/DateTimeUtils.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/body/AutoRepairContinuousOperation.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/events/TrustedEvents.h"
#include "meta/operations/ItemsOperationContextFactory.h"

namespace meta::EquipmentManagerUtils {

using items::AutoRepairContinuousOperation;
using items::Item;

// Worn-out parts are left as they are, since their repair belongs to the operation that is started
// afterwards. Empty slots and items that aren't body parts are passed over.
static void RestoreBody(const items::Equipment& equipment) {
  for (const items::EquipmentSlotType slotType : equipment.Settings().BodyPartSlots) {
    Item* item = equipment.GetItemFromSlot(slotType);
    auto* bodyPart = item ? item->GetComponent<items::BodyPartComponent>() : nullptr;
    if (!bodyPart || items::ItemUtils::IsWornOut(*item)) continue;
    items::BodyPartState state = bodyPart->BodyPartState();
    state.Reset();
    bodyPart->Set(state);
  }
}

void UpdateEquipmentAndEnableAutoRepair(AccountContext& accountContext,
                                        core::ILoadableRepositoryManager& loadableRepositoryManager,
                                        engine::UtcTime utcNow) {
  // Comes before the operation is asked, so that its plan starts from a body whose sound parts are
  // already restored.
  RestoreBody(*accountContext.Account().GetEquipment());
  const auto context = ItemsOperationContextFactory::Create(accountContext, loadableRepositoryManager);
  AutoRepairContinuousOperation repair;
  items::EquipmentAutoRepairData& times = accountContext.GetAutoRepairData();
  if (items::IsRefusal(repair.BeforeStartAuthoritative(*context, nullptr).get())) return times.Clear();
  const engine::UtcTime end = utcNow + repair.RemainingTime();
  // Both ends are equal at first. Later updates move the third time, while the fourth keeps the
  // end that was planned at the start.
  times = {utcNow, utcNow, end, end};
}

void UpdateAutoRepair(AccountContext& accountContext, core::ILoadableRepositoryManager& loadableRepositoryManager,
                      engine::UtcTime utcNow) {
  items::EquipmentAutoRepairData& times = accountContext.GetAutoRepairData();
  if (!times.AutoRepairWillBeDoneAtUtc || !times.AutoRepairStartedAtUtc) return;
  const engine::UtcTime started = *times.AutoRepairStartedAtUtc;
  // Without a stored update, the time counts from the start, and `elapsed` below is 0.
  const engine::UtcTime lastUpdated = times.AutoRepairLastUpdatedAtUtc.value_or(started);
  if (!times.AutoRepairInitialWillBeDoneAtUtc) times.AutoRepairInitialWillBeDoneAtUtc = times.AutoRepairWillBeDoneAtUtc;

  const auto context = ItemsOperationContextFactory::Create(accountContext, loadableRepositoryManager);
  AutoRepairContinuousOperation repair;
  if (items::IsRefusal(repair.BeforeStartAuthoritative(*context, nullptr).get())) return times.Clear();

  // The new operation starts the action that was under way at the last update from its beginning, so the time that the
  // action had already taken is added.
  double timeStep = (utcNow - lastUpdated).Seconds();
  const double elapsed = (lastUpdated - started).Seconds();
  // With an action of 60 s, a last update 130 s after the start and 20 s since then, the action
  // had already taken 130 mod 60 = 10 s, so the step is 30 s. Without this part, updates every 20
  // s would begin the same action again and again. A duration of 0 can't be a divisor, so the
  // whole elapsed time is added then.
  if (const auto duration = repair.GetCurrentActionDuration(*context, nullptr); duration && elapsed > 0)
    timeStep += *duration > 0 ? std::fmod(elapsed, double{*duration}) : elapsed;
  if (repair.UpdatedAuthoritative(static_cast<float>(timeStep), *context, nullptr)) return times.Clear();
  times.AutoRepairLastUpdatedAtUtc = utcNow;
  times.AutoRepairWillBeDoneAtUtc = utcNow + repair.RemainingTime();
}

// --- Answers for clients

static items::EquipmentDtoResult GetEquipmentDto(AccountContext& accountContext,
                                                 core::ILoadableRepositoryManager& loadableRepositoryManager,
                                                 bool slotsOnly) {
  // Has to come first: it can change the body as well as the times, and both go into the answer.
  UpdateAutoRepair(accountContext, loadableRepositoryManager, core::DateTimeUtils::UtcNow());
  const items::EquipmentAutoRepairData& times = accountContext.GetAutoRepairData();
  return {accountContext.GetEquipmentDto(slotsOnly), times.AutoRepairStartedAtUtc, times.AutoRepairLastUpdatedAtUtc,
          times.AutoRepairWillBeDoneAtUtc, times.AutoRepairInitialWillBeDoneAtUtc};
}

items::EquipmentDtoResult GetEquipmentDto(AccountContext& accountContext,
                                          core::ILoadableRepositoryManager& loadableRepositoryManager) {
  return GetEquipmentDto(accountContext, loadableRepositoryManager, false);
}

items::EquipmentDtoResult GetEquipmentSlotsOnlyDto(AccountContext& accountContext,
                                                   core::ILoadableRepositoryManager& loadableRepositoryManager) {
  return GetEquipmentDto(accountContext, loadableRepositoryManager, true);
}

void SubscribeToEvents(core::MetaEventManager& eventManager, AccountContext& accountContext,
                       core::ILoadableRepositoryManager& loadableRepositoryManager) {
  // The handlers hold references to the context and the repository manager, so both have to
  // outlive the subscriptions.
  eventManager.Subscribe<items::EquippedBodyPartsChangedEventArgs>(
      [&](const items::EquippedBodyPartsChangedEventArgs&) {
        UpdateEquipmentAndEnableAutoRepair(accountContext, loadableRepositoryManager, core::DateTimeUtils::UtcNow());
      },
      &accountContext);
  eventManager.Subscribe<MoveItemsToInventoryAfterSessionControllerClosedEventArgs>(
      [&](const auto&) { accountContext.SetMoveItemsToInventoryAfterSessionIds(std::nullopt); }, &accountContext);
}

}  // namespace meta::EquipmentManagerUtils
