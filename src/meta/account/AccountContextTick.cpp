/*
 * Advances the parts of an account that change with time: generator fuel, daily counters, craft
 * benches and repairs of equipment. Tick runs them in that order, because the benches need the
 * generator's boost for the same tick. Counter resets and finished crafts are first gathered as
 * notifications, then applied together. The repair code works on the equipment directly and also
 * answers questions about the countdown.
 */
#include <algorithm>
#include <array>

#include "core/events/GameEvents.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "items/attributes/IAttributeHost.h"
#include "items/components/ShelterComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/AccountCountersResetNotification.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/shelter/PowerGeneratorUtils.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("AccountContext");

// CheckCountersReset puts this whole list into its notification, including counters that are
// already zero, and AnyNonZeroDailyCounter looks at the same list.
static constexpr std::array kDailyCounters = {items::CounterType::InsuranceDailyReturnStreak,
                                              items::CounterType::CraftDailyBoostStreak,
                                              items::CounterType::DailyQuestsRefresh};

// Returns true while something still needs ticking: a daily counter that isn't zero, a bench that
// was crafting when the tick began, or an auto repair whose end lies ahead.
bool AccountContext::Tick(float deltaTime, engine::UtcTime utcNow) {
  _accountItem.reset();
  const PowerGeneratorUtils::Run generator =
      PowerGeneratorUtils::RunDuringTime(deltaTime, GetAttributeHost(), GetPowerGenerator());
  if (generator.RanOutOfFuel) PublishEvent(core::OutOfFuelInGeneratorEventArgs());

  std::vector<Notification> notifications;
  bool isRunning = CheckCountersReset(deltaTime, utcNow, notifications);
  // The |= operator doesn't short-circuit, so each bench is ticked even when isRunning is already
  // true.
  for (CraftBenchDto& bench : _craftBenches)
    isRunning |= TickCraftBench(bench, deltaTime, utcNow, generator.BoostCoefficient, notifications);
  // Only the meta side adds notifications to the account, and sends them to the client.
  for (const Notification& notification : notifications) {
    if (IsAuthoritative()) {
      AddNotification(notification);
    } else {
      // The client keeps no notification here, but has to apply the counter reset itself to stay
      // in step.
      ResetCountersOf(notification);
    }
  }
  // Published once per tick, however many notifications there are, and after the loop, so that
  // handlers find them already applied.
  if (!notifications.empty()) PublishEvent(core::ForceUpdateNotificationsEventArgs());

  // TickRepair has to stay on the left: after a true isRunning, || would skip it and repairs would
  // stand still while a bench is crafting.
  return TickRepair(utcNow) || isRunning;
}

// Searches the shelter only when its content version has changed, and remembers a null result too.
// The pointer isn't owned, so this relies on the version changing whenever the generator's module
// is replaced or removed.
const items::PowerGeneratorComponent* AccountContext::GetPowerGenerator() {
  const uint32_t version = Shelter().ContentVersion();
  if (_powerGeneratorVersion != version) {
    const items::Item* module = FindShelterModuleWithComponent<items::PowerGeneratorComponent>();
    _powerGenerator = module ? module->GetComponent<items::PowerGeneratorComponent>() : nullptr;
    _powerGeneratorVersion = version;
  }
  return _powerGenerator;
}

bool AccountContext::AnyNonZeroDailyCounter() const {
  return std::ranges::any_of(
      kDailyCounters, [this](items::CounterType counter) { return Account().GetCounters().GetValue(counter) != 0; });
}

bool AccountContext::CheckCountersReset(float deltaTime, engine::UtcTime utcNow,
                                        std::vector<Notification>& notifications) {
  // The first check has no earlier time to compare with, so it uses the start of this tick.
  const engine::UtcTime last = DailyCountersCheckedAtUtc.value_or(utcNow - deltaTime);
  // Stored before the early return below. Otherwise a counter raised today, after days with all
  // counters at zero, would be compared with an old date and reset at once.
  DailyCountersCheckedAtUtc = utcNow;
  if (!AnyNonZeroDailyCounter()) return false;
  // Compares calendar dates in UTC, not elapsed time: from 23:59 to 00:01 resets the counters,
  // from 00:01 to 23:59 doesn't. A gap of several days gives a single reset.
  if (last.Date() != utcNow.Date()) {
    auto reset = std::make_shared<AccountCountersResetNotification>();
    reset->CountersToReset.emplace(kDailyCounters.begin(), kDailyCounters.end());
    notifications.push_back(Notification::Create(std::move(reset), false));
  }
  return true;
}

// False for a module that isn't found or lacks the component. Fuel plays no part here; the
// generator's effect reaches a bench through boostCoefficient.
bool AccountContext::HasPower(const core::UniqueId& shelterModuleFoundationId) const {
  const items::Item* module = GetShelterModule(shelterModuleFoundationId);
  const auto* component = module ? module->GetComponent<items::ShelterModuleComponent>() : nullptr;
  return component && component->IsPowerGeneratorCompatible() && component->IsPowerGeneratorConnected;
}

bool AccountContext::TickCraftBench(CraftBenchDto& bench, float deltaTime, engine::UtcTime utcNow,
                                    float boostCoefficient, std::vector<Notification>& notifications) {
  if (bench.Status != CraftBenchStatus::Crafting) return false;
  core::UniqueId foundationId;
  // Without its recipe a bench still counts down and finishes, but with a default foundation ID in
  // the lookup of power and in the notification.
  if (const CraftRecipeData* recipe = _repositories.CraftRecipes.TryGetData(bench.CraftRecipeDataId)) {
    foundationId = recipe->MainBuiltLeveledShelterModule.ShelterModuleFoundationId;
  } else {
    kLog.Error("Can't find craft recipe by ID (CraftRecipeDataId={CraftRecipeDataId})", bench.CraftRecipeDataId);
  }
  // With a coefficient of 1.5 and a deltaTime of 2, a powered bench loses 3 from DurationLeft and
  // an unpowered one 2. Testing the coefficient first saves the module lookup when there is no
  // boost.
  bench.DurationLeft -= boostCoefficient != 1 && HasPower(foundationId) ? boostCoefficient * deltaTime : deltaTime;
  // A tiny remainder from float rounding counts as finished.
  if (bench.DurationLeft > engine::kSmallestFloat) return true;

  // Leaving the Crafting status makes later ticks return early, so each craft is announced once.
  bench.Status = CraftBenchStatus::Done;
  auto finished = std::make_shared<CraftNotification>();
  finished->Id = bench.Id;
  finished->CraftRecipeDataId = bench.CraftRecipeDataId;
  finished->ModuleFoundationId = foundationId;
  finished->DeliveryTimeUtc = utcNow;
  notifications.push_back(Notification::Create(std::move(finished), false));
  return true;
}

bool AccountContext::TickRepair(engine::UtcTime utcNow) {
  // A session in any state but these two counts as a raid, and then no repair is advanced or
  // completed.
  const bool isInRaid = CurrentSession && CurrentSession->State != SessionState::CancelationCompleted &&
                        CurrentSession->State != SessionState::Finished;
  items::Equipment* equipment = Account().GetEquipment();
  if (isInRaid || !equipment) return false;

  bool hasEnded = false;
  for (const items::EquipmentSlotType slotType : equipment->Settings().BodyPartSlots) {
    items::Item* bodyPart = equipment->GetItemFromSlot(slotType);
    if (!bodyPart || !bodyPart->IsLocked()) continue;
    auto* base = bodyPart->GetComponent<items::BaseComponent>();
    // An operation that ends exactly now counts as ended.
    if (base->ParticipateInOperation()->GetEndDateTime() > utcNow) continue;
    base->SetParticipateInContinuousOperation(std::nullopt);
    items::ItemChangedEventArgs changed;
    changed.ItemId = bodyPart->Id();
    PublishEvent(std::move(changed));
    hasEnded = true;
  }
  core::ILoadableRepositoryManager& repositories = _repositories.LoadableRepositoryManager;
  // Runs only when a body part has just finished, and before the regular update, which then works
  // with the refreshed equipment.
  if (hasEnded) EquipmentManagerUtils::UpdateEquipmentAndEnableAutoRepair(*this, repositories, utcNow);
  EquipmentManagerUtils::UpdateAutoRepair(*this, repositories, utcNow);
  // Read after the updates above, since they may move the end time.
  const std::optional<engine::UtcTime>& repairEnd = GetAutoRepairData().AutoRepairWillBeDoneAtUtc;
  return repairEnd && utcNow < *repairEnd;
}

// Gives the planned length, the time left and the last update. Started at 12:00 with a first end
// of 12:10 and a current end of 12:08, it gives 600 and 180 seconds at 12:05. The time left isn't
// clamped at zero.
std::optional<AccountContext::AutoRepairCountdown> AccountContext::GetAutoRepairCountdown(
    engine::UtcTime utcNow) const {
  const items::EquipmentAutoRepairData& repair = GetAutoRepairData();
  if (!repair.AutoRepairStartedAtUtc || !repair.AutoRepairWillBeDoneAtUtc || !repair.AutoRepairInitialWillBeDoneAtUtc)
    return std::nullopt;
  const auto secondsBetween = [](engine::UtcTime from, engine::UtcTime to) {
    return static_cast<float>((to - from).Seconds());
  };
  return AutoRepairCountdown{secondsBetween(*repair.AutoRepairStartedAtUtc, *repair.AutoRepairInitialWillBeDoneAtUtc),
                             secondsBetween(utcNow, *repair.AutoRepairWillBeDoneAtUtc),
                             repair.AutoRepairLastUpdatedAtUtc};
}

// No end time counts as complete. At the exact end time the answer is still false.
bool AccountContext::IsCompleteAutoRepair(engine::UtcTime utcNow) const {
  const std::optional<engine::UtcTime>& end = GetAutoRepairData().AutoRepairWillBeDoneAtUtc;
  return !end || *end < utcNow;
}

}  // namespace meta
