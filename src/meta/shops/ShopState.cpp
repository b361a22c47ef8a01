/*
 * Brings an account's shops up to date whenever the list of shops is requested. GetShops creates
 * one ShopUpdate, finds or creates the account's state for each template, and passes both to
 * TryUpdateShop. That asks either the cron schedule or the alternating cycle for the current phase
 * and stores the result in the AccountShop. New commodities aren't generated here: the shop is
 * just marked with UpdatePriceListOnNextRequest.
 */
#include "meta/shops/ShopState.h"

#include <algorithm>

#include "core/data/LoadableRepositoryManager.h"
#include "core/time/CronScheduler.h"
#include "engine/base/Clock.h"
#include "engine/log/Log.h"
#include "items/model/Requirement.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/shops/ShopNotifications.h"
#include "meta/shops/ShoppingManagerUtils.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("ShoppingManagerUtils");

using engine::Duration;
using engine::UtcTime;

ShopUpdate::ShopUpdate(AccountContext& accountContext)
    : accountContext(accountContext),
      shopTemplates(
          *accountContext.GetRepositories().LoadableRepositoryManager.GetRepository<IShopTemplateDataRepository>()),
      accountItems(accountContext.GetAccountItemsForUnlockRequirementsCheck()),
      now(engine::UtcNow()) {}

namespace {

struct Phase {
  ShopStatus status;
  UtcTime next;     // when the phase ends
  UtcTime changed;  // when the phase counts as begun, if the shop's status changes
};

// Returns the phase after `elapsed` seconds. The cycle begins with the phase that the shop had until now.
Phase GetPhaseOfCycle(const ShopTemplateData& shopTemplate, const AccountShop& shop, UtcTime now, int64_t elapsed,
                      int32_t cycle) {
  // A change less than a second ago, or still ahead, counts as the start of the cycle. The test
  // for 0 keeps the remainder from dividing by zero.
  const int64_t position = elapsed < 1 ? 0 : cycle == 0 ? elapsed : elapsed % cycle;
  const bool isOpened = shop.Status == ShopStatus::Opened;
  const int32_t firstPhase = isOpened ? shopTemplate.WorkDuration : shopTemplate.RestDuration;
  const bool isFirst = position < firstPhase;
  // Example: an open shop with 3600 s of work and 1800 s of rest. After 4000 s it is past the
  // first phase, so it is Closed, since 400 s ago and for another 1400 s. After 6000 s the
  // position is 600: Opened again, for another 3000 s.
  return {isOpened == isFirst ? ShopStatus::Opened : ShopStatus::Closed,
          now + static_cast<double>((isFirst ? firstPhase : cycle) - position),
          now - static_cast<double>(isFirst ? position : position - firstPhase)};
}

Phase GetPhaseOfSchedule(const ShopTemplateData& shopTemplate, AccountShop& shop, UtcTime now) {
  const Duration workDuration = Duration::FromSeconds(shopTemplate.WorkDuration);
  const core::CronScheduler scheduler(shopTemplate.WorkSchedule, shop.LastStartTimeAtUtc, workDuration);
  // While the shop is open, `changed` is the end of its hours, not their start. The stored
  // StatusChangedAtUtc then lies ahead, and `elapsed` in TryUpdateShop is negative until closing
  // time.
  if (scheduler.InTime(now)) return {ShopStatus::Opened, scheduler.GetEndTime(), scheduler.GetEndTime()};
  // Once a closed phase is stored, StatusChangedAtUtc is the next opening. Requests before that
  // time reuse it instead of asking the scheduler, whose last start has by then been moved to that
  // same opening.
  const std::optional<UtcTime> next =
      now < shop.StatusChangedAtUtc ? std::optional(shop.StatusChangedAtUtc) : scheduler.GetNextStartTime();
  if (!next) {
    kLog.Error("Can't get next time for cron schedule");
    // Without a next start the shop is locked and keeps its old time of change; the end of this
    // phase is simply one work duration from now.
    return {ShopStatus::Locked, now + workDuration, shop.StatusChangedAtUtc};
  }
  shop.LastStartTimeAtUtc = *next;
  return {shopTemplate.HideWhenClosed ? ShopStatus::Locked : ShopStatus::Closed, *next, *next};
}

AccountShop CreateShop(const ShopTemplateData& shopTemplate, UtcTime now) {
  AccountShop shop;
  shop.Id = core::UniqueId::New();
  shop.ShopTemplateId = shopTemplate.Id;
  shop.PricelistId = core::UniqueId::New();
  // Starting as Locked sends a new shop through the unlocking path of TryUpdateShop, including its
  // notification.
  shop.Status = ShopStatus::Locked;
  shop.Balance = shopTemplate.ShopBalance;
  shop.IsInAppShop = shopTemplate.InAppShop;
  shop.DoNotOpenAutomatically = shopTemplate.DoNotOpenAutomatically;
  std::optional<UtcTime> start;
  if (shopTemplate.IsScheduledByCron()) {
    start = core::CronScheduler(shopTemplate.WorkSchedule, now, Duration::FromSeconds(shopTemplate.WorkDuration))
                .GetFirstStartTime();
  }
  // One second before the first start, or before `now` if there is none. A shop without a schedule
  // thus begins its cycle at position 1.
  shop.LastStartTimeAtUtc = shop.StatusChangedAtUtc = start.value_or(now) - 1.0;
  return shop;
}

}  // namespace

UtcTime ShopUpdate::TryUpdateShop(const ShopTemplateData& shopTemplate, AccountShop& shop) const {
  // Only the status changes here. The money, the level and the times stay as they were until the
  // requirement is met.
  if (!items::IsMet(shopTemplate.UnlockRequirements, accountItems.Items)) {
    shop.Status = ShopStatus::Locked;
    return UtcTime::Max();
  }
  const bool wasLocked = shop.Status == ShopStatus::Locked;
  // Locked is not a phase of the cycle, so an unlocked shop begins with its working hours. For a
  // schedule, the temporary Opened makes a closed or locked phase count as a change below, so that
  // its times are stored.
  if (wasLocked) shop.Status = ShopStatus::Opened;

  const int32_t accountLevel = accountContext.Account().GetLevel();
  const int32_t cycle = shopTemplate.WorkDuration + shopTemplate.RestDuration;
  // Whole seconds; a fraction is cut off.
  const int64_t elapsed = (now - shop.StatusChangedAtUtc).Ticks() / Duration::kTicksPerSecond;
  const bool isScheduled = shopTemplate.IsScheduledByCron();
  const Phase phase = isScheduled ? GetPhaseOfSchedule(shopTemplate, shop, now)
                                  : GetPhaseOfCycle(shopTemplate, shop, now, elapsed, cycle);
  // Shops that hide while they are closed have the status Locked until they open again.
  const bool isStillLocked = wasLocked && phase.status == ShopStatus::Locked;
  // A shop that hides between its scheduled hours was Locked until now, so it sends this at its
  // openings too, not just when its requirement is first met.
  if (wasLocked && !isStillLocked && shopTemplate.UnlockRequirements && !shopTemplate.HideInInterface)
    accountContext.AddNotification(Notification::Create(std::make_shared<UnlockShopNotification>(shop.Id), false));
  // More than a full cycle counts as a change even if the status is the same: with a cycle of 5400
  // s, a shop that opened 6000 s ago has been closed in between. A new account level alone is
  // enough only without a schedule.
  if (elapsed > cycle || phase.status != shop.Status || (!isScheduled && accountLevel != shop.AccountLevel)) {
    shop.Status = phase.status;
    shop.StatusChangedAtUtc = phase.changed;
    // A shop that stays locked passes here at each request, because its status was set to Opened
    // above; its money must not be refilled each time.
    if (!isStillLocked) shop.Balance = shopTemplate.ShopBalance;
    // Closing alone brings new money but keeps the commodities.
    if (phase.status == ShopStatus::Opened || accountLevel != shop.AccountLevel) {
      shop.AccountLevel = accountLevel;
      shop.UpdatePriceListOnNextRequest = true;
    }
  }
  // Adds to the mark and doesn't clear it, so an update that is still pending isn't lost.
  shop.UpdatePriceListOnNextRequest |= shop.PricelistTemplateTimestampUtc < shopTemplate.PricelistTemplate.UpdatedAtUtc;
  return phase.next;
}

std::vector<ShopDto> ShoppingManagerUtils::GetShops(AccountContext& accountContext, UtcTime repositoryUpdated) {
  const ShopUpdate update(accountContext);
  std::vector<AccountShop>& shops = accountContext.GetAccountShops();
  if (accountContext.ShopTemplateRepositoryUpdatedAtUtc < repositoryUpdated) {
    accountContext.ShopTemplateRepositoryUpdatedAtUtc = repositoryUpdated;
    // A level of -1 differs from the account's real level, so TryUpdateShop refreshes shops
    // without a schedule even if their phase is unchanged.
    for (AccountShop& shop : shops) shop.AccountLevel = -1;
  }
  std::vector<ShopDto> dtos;
  for (const auto& shopTemplate : update.shopTemplates.GetAllData()) {
    if (shopTemplate->ForSession) continue;
    auto shop = std::ranges::find(shops, shopTemplate->Id, &AccountShop::ShopTemplateId);
    // Inserting can move the vector's elements, so the iterator has to be replaced by the returned
    // one.
    if (shop == shops.end()) shop = shops.insert(shop, CreateShop(*shopTemplate, update.now));
    const UtcTime nextStatusWillBeAtUtc = update.TryUpdateShop(*shopTemplate, *shop);
    // Checked after the update, so shops left out of the list still keep their state current and
    // can appear once they unlock.
    if (shop->Status == ShopStatus::Locked && shopTemplate->HideWhenLocked) continue;
    dtos.push_back({.Id = shop->Id,
                    .ShopTemplateDataId = shopTemplate->Id,
                    .TemplateId = ShopItemTemplateId,
                    .OrderNumber = shopTemplate->OrderNumber,
                    .NpcBioId = shopTemplate->NpcBioId,
                    .Status = shop->Status,
                    .NextStatusWillBeAtUtc = nextStatusWillBeAtUtc,
                    .Balance = shop->Balance,
                    .UnlockRequirementMessage = shopTemplate->UnlockRequirementsMessage,
                    .InAppShop = shopTemplate->InAppShop,
                    .IsScheduled = shopTemplate->IsScheduledByCron(),
                    .DoNotOpenAutomatically = shopTemplate->DoNotOpenAutomatically,
                    .SpawnAsBotInShelter = shopTemplate->SpawnAsBotInShelter,
                    .HideBotInShelterWhenClosed = shopTemplate->HideBotInShelterWhenClosed,
                    .HideCountdownTimer = shopTemplate->HideCountdownTimer,
                    .HideInInterface = shopTemplate->HideInInterface});
  }
  return dtos;
}

}  // namespace meta
