/*
 * Takes an account's global map missions from waiting, through payment, to the reward letter. A
 * mission waits while `StartedAtUtc` is empty, runs once that and `WillBeDoneAtUtc` are set, and
 * leaves the list when it is done, expired, superfluous or deleted. Nothing here runs on a timer:
 * `GetMissions` compares the stored times with the clock, so letters go out and old missions
 * disappear when the list is asked for. `StartMission` gets its price from
 * `TryGetPriceAndDurationMultiplier` and sets both times after the payment has succeeded. Apart
 * from the logger, the state lives in `AccountContext`.
 */
#include "meta/missions/GlobalMapMissionManagerUtils.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "core/data/LoadableRepositoryManager.h"
#include "core/random/RandomUtils.h"
#include "engine/base/Clock.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "items/attributes/IAttributeHost.h"
#include "items/dto/ItemFactory.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/model/MetaItemsManager.h"
#include "items/resources/ShoppingUtils.h"
#include "items/spawn/SpawnPointItemsHelper.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/missions/InsuranceMissionData.h"
#include "meta/payments/PaymentServices.h"

namespace meta::GlobalMapMissionManagerUtils {

static const engine::Logger kLog = engine::Logger::Get("GlobalMapMissionManagerUtils");

using engine::UtcTime;
using items::AttributeId;
using MissionPtr = std::shared_ptr<BaseMissionData>;

static const IMissionTemplateDataRepository& GetTemplates(const AccountContext& accountContext) {
  return *accountContext.GetRepositories().LoadableRepositoryManager.GetRepository<IMissionTemplateDataRepository>();
}

// Copies just the fields named below; the others, such as the unlock requirement, the durations
// and the letter's text, keep their defaults. A new template field reaches clients only when it is
// added to this list.
std::vector<MissionTemplateData> GetMissionTemplates(const AccountContext& accountContext) {
  std::vector<MissionTemplateData> projections;
  for (const auto& mission : GetTemplates(accountContext).GetAllData())
    projections.push_back({.Id = mission->Id,
                           .LocalizedName = mission->LocalizedName,
                           .LocalizedDescription = mission->LocalizedDescription,
                           .MainBuiltLeveledShelterModule = mission->MainBuiltLeveledShelterModule,
                           .RequiredUnitsCount = mission->RequiredUnitsCount,
                           .MissionType = mission->MissionType});
  return projections;
}

std::vector<items::EquipmentDto> GetBotEquipments(const AccountContext& accountContext) {
  const AccountContext::Repositories& repositories = accountContext.GetRepositories();
  const auto& start = *repositories.LoadableRepositoryManager.GetRepository<items::IStartEquipmentDataRepository>();
  // The start equipment comes first, followed by the default equipments in the order of their
  // repository.
  std::vector<items::EquipmentDto> equipments = {start.GetData().CreateDto()};
  for (const auto& collection : repositories.DefaultEquipment.GetAllData())
    for (const items::EquipmentData& equipment : collection->Equipments) equipments.push_back(equipment.CreateDto());
  return equipments;
}

// --- The list of missions

static std::vector<items::ItemWithContainerDto> DrawRewards(const RandomMission& random,
                                                            const items::IItemTemplatesRepository& itemTemplates) {
  std::vector<items::ItemWithContainerDto> rewards;
  items::MetaItemsManager itemsManager(itemTemplates);
  for (const RandomMission::RandomReward& reward : random.RandomRewards) {
    // Each reward is rolled on its own, so one mission can bring several or none. With a chance of
    // 0.25, a roll of 0.4 skips the reward and a roll of 0.2 grants it.
    if (core::RandomUtils::NextDouble() > reward.Chance) continue;
    std::vector<const items::Item*> candidates;
    for (const auto& itemTemplate : itemTemplates.GetAllData())
      if (items::IsNullOrCompatible(reward.RewardFilter, *itemTemplate)) candidates.push_back(itemTemplate.get());
    // A filter that matches no template leaves nothing to draw from, so the reward is dropped
    // before an index is drawn from an empty range.
    if (candidates.empty()) continue;
    // The draws are independent and leave the candidates as they are, so a count of 3 can bring
    // the same template more than once.
    for (int32_t i = 0; i < reward.RewardCount; ++i) {
      const items::Item* drawn = candidates[core::RandomUtils::Next(static_cast<int32_t>(candidates.size()))];
      const items::ItemPtr item = itemsManager.Create(drawn->Id());
      if (!item) continue;
      if (item->IsContainer()) item->Container()->SetInspected(true);
      // The defaults come before the status, so that whatever they put into the item is marked as
      // well. The DTO is made last because it has to show the finished item.
      items::SpawnPointItemsHelper::InitializeItemByDefaults(itemsManager, *item, itemTemplates.GetAllData());
      items::ItemUtils::SetStatusRecursively(*item, items::ItemStatusId::Mint, items::StatusMode::Add);
      rewards.push_back(items::ItemFactory::CreateDtoWithContainerFrom(*item));
    }
  }
  return rewards;
}

static void SendReward(const BaseMissionData& mission, const MissionTemplateData& missionTemplate,
                       AccountContext& accountContext) {
  auto reward = std::make_shared<items::ItemsReward>();
  const auto* insured = engine::As<InsuranceMissionData>(&mission);
  // The stored mission and its template must both be of the insurance kind. The reward was fixed
  // when the raid ended, whereas random rewards are drawn here, at the moment of sending.
  if (insured && engine::As<InsuranceMission>(missionTemplate.MissionType.get())) {
    reward->Items = insured->Reward;
  } else if (const auto* random = engine::As<RandomMission>(missionTemplate.MissionType.get())) {
    reward->Items = DrawRewards(*random, accountContext.GetRepositories().ItemTemplates);
  }
  // Without a reward no letter is sent; `GetMissions` still removes the mission.
  if (reward->HasRewards())
    MailboxManagerUtils::SendLetter({{reward}, missionTemplate.LetterDescription}, accountContext);
}

// Returns the waiting missions for which the account has no place: the oldest of each template.
static std::unordered_set<const BaseMissionData*> FindSuperfluous(
    const std::unordered_map<core::UniqueId, std::vector<MissionPtr>>& missionsByTemplate,
    AccountContext& accountContext) {
  std::unordered_set<const BaseMissionData*> superfluous;
  const items::UnlockRequirementChecker checker = accountContext.GetUnlockRequirementChecker(nullptr);
  for (const auto& missionTemplate : GetTemplates(accountContext).GetAllData()) {
    const auto group = missionsByTemplate.find(missionTemplate->Id);
    // Templates without missions in the list are passed over, and so are those whose unlock
    // requirement the account doesn't meet; the missions of the latter stay until they expire.
    if (group == missionsByTemplate.end()) continue;
    if (missionTemplate->UnlockRequirement && !checker.CheckAll(*missionTemplate->UnlockRequirement)) continue;
    // Stays 0 for a mission type that is neither random nor insurance, so its waiting missions are
    // all superfluous.
    int32_t places = 0;
    if (const auto* random = engine::As<RandomMission>(missionTemplate->MissionType.get())) {
      places = random->SimultaneousMissionsCount;
    } else if (engine::As<InsuranceMission>(missionTemplate->MissionType.get())) {
      // The fraction is cut off: 2.9 gives 2 places. Without the attribute there is no place at
      // all.
      places = engine::TruncToInt32(
          accountContext.GetAttributeHost().TryGetFloatValue(AttributeId::InsuranceMissionMaxCount).value_or(0));
    }
    std::vector<MissionPtr> waiting;
    for (const MissionPtr& mission : group->second) {
      if (mission->StartedAtUtc) {
        // Started missions occupy places but are not candidates for removal, so this can go below
        // zero.
        --places;
      } else {
        waiting.push_back(mission);
      }
    }
    // Newest first, so the places go to the latest missions. The sort is stable and the groups
    // were filled from the end of the list, so of two missions created at the same time the one
    // added later stays.
    std::ranges::stable_sort(waiting, std::ranges::greater(), [](const MissionPtr& m) { return m->CreatedAtUtc; });
    // With 3 places, 1 started and 4 waiting missions, 2 places are left: the waiting missions 0
    // and 1 stay, 2 and 3 go. The lower bound of 0 keeps a negative number from becoming a huge
    // index.
    for (size_t i = std::max(places, 0); i < waiting.size(); ++i) superfluous.insert(waiting[i].get());
  }
  return superfluous;
}

GetMissionsResultDto GetMissions(AccountContext& accountContext) {
  // One moment serves the whole call, so that all missions are judged by the same time.
  const UtcTime now = engine::UtcNow();
  const IMissionTemplateDataRepository& templates = GetTemplates(accountContext);
  AccountContext::MissionList& missions = accountContext.GetMissions();
  // Shared by the cleanup and the result, so clients see the same time that the removal goes by.
  // An hour with an attribute of 1.5 gives 5400 seconds after creation. A mission whose template
  // is gone counts as expired from its creation.
  const auto getExpiration = [&](const BaseMissionData& mission, const MissionTemplateData* missionTemplate) {
    if (!missionTemplate) return mission.CreatedAtUtc;
    std::optional<float> multiplier;
    if (engine::As<InsuranceMission>(missionTemplate->MissionType.get()))
      multiplier =
          accountContext.GetAttributeHost().TryGetFloatValue(AttributeId::InsuranceMissionExpirationMultiplier);
    return mission.CreatedAtUtc + static_cast<double>(missionTemplate->MissionExpiresAfter) * multiplier.value_or(1);
  };

  std::unordered_map<core::UniqueId, std::vector<MissionPtr>> missionsByTemplate;
  // Going backwards by index lets the loop erase an element without skipping the ones it has yet
  // to visit.
  for (size_t i = missions.size(); i-- > 0;) {
    // A copy of the pointer, which keeps the mission alive after it is erased from the list.
    const MissionPtr mission = missions[i];
    const MissionTemplateData* missionTemplate = templates.TryGetData(mission->TemplateId);
    const bool isDone = mission->WillBeDoneAtUtc && now >= *mission->WillBeDoneAtUtc;
    if (isDone && missionTemplate) SendReward(*mission, *missionTemplate, accountContext);
    // Expiration concerns waiting missions only; a started one stays until it is done, however old
    // it is.
    if (isDone || (!mission->StartedAtUtc && getExpiration(*mission, missionTemplate) < now)) {
      missions.erase(missions.begin() + static_cast<ptrdiff_t>(i));
    } else {
      missionsByTemplate[mission->TemplateId].push_back(mission);
    }
  }
  // Runs after the loop, so that finished and expired missions no longer take up places. The set
  // holds raw pointers, which stay valid during the removal because `missionsByTemplate` still
  // owns the missions.
  const auto superfluous = FindSuperfluous(missionsByTemplate, accountContext);
  std::erase_if(missions, [&](const MissionPtr& mission) { return superfluous.contains(mission.get()); });

  GetMissionsResultDto result;
  // New missions are appended to the list, so reading it from the end gives the newest first.
  for (size_t i = missions.size(); i-- > 0;) {
    const BaseMissionData& mission = *missions[i];
    MissionDto& dto = result.Missions.emplace_back();
    dto.Id = mission.Id;
    dto.TemplateId = mission.TemplateId;
    dto.CreatedAtUtc = mission.CreatedAtUtc;
    dto.WillBeExpiredAtUtc = getExpiration(mission, templates.TryGetData(mission.TemplateId));
    dto.StartedAtUtc = mission.StartedAtUtc;
    dto.WillBeDoneAtUtc = mission.WillBeDoneAtUtc;
    dto.MapName = mission.MapName;
    if (const auto* insured = engine::As<InsuranceMissionData>(&mission)) {
      dto.InsuredItemsPrice = insured->InsuredItemsPrice;
      dto.InsuredItems = insured->InsuredItems;
    }
  }
  return result;
}

// --- Starting and deleting a mission

void StartMission(const core::UniqueId& missionId, AccountContext& accountContext, IPaymentService& paymentService,
                  bool useAlternativePrice, std::function<void(std::optional<MissionDto>)> callback) {
  // Taken before the payment: the mission's time runs from the request, even if the payment
  // service answers later.
  const UtcTime now = engine::UtcNow();
  kLog.Info("Starting mission (missionId={missionId})", missionId);
  const AccountContext::MissionList& missions = accountContext.GetMissions();
  const auto found = std::ranges::find(missions, missionId, [](const MissionPtr& mission) { return mission->Id; });
  if (found == missions.end()) {
    kLog.Error("Can't find mission");
    return callback(std::nullopt);
  }
  if ((*found)->StartedAtUtc) {
    kLog.Error("Mission already started");
    return callback(std::nullopt);
  }
  // Missions of another kind can't be started here. The shared pointer also lets the payment
  // callback use the mission after it has left the list.
  const auto mission = std::dynamic_pointer_cast<InsuranceMissionData>(*found);
  if (!mission) return callback(std::nullopt);
  kLog.Info("Starting mission (missionTemplateId={missionTemplateId})", mission->TemplateId);

  MissionDto dto;
  dto.Id = mission->Id;
  dto.TemplateId = mission->TemplateId;
  dto.CreatedAtUtc = mission->CreatedAtUtc;
  dto.MapName = mission->MapName;
  const MissionTemplateData& missionTemplate = GetTemplates(accountContext).GetData(mission->TemplateId);
  const auto* insurance = engine::As<InsuranceMission>(missionTemplate.MissionType.get());
  if (!insurance) return callback(std::move(dto));

  const auto price = TryGetPriceAndDurationMultiplier(accountContext, *insurance, mission->InsuredItemsPrice);
  if (!price) return callback(std::nullopt);
  // Falls back to the main price when the account has no alternative at the moment.
  const std::shared_ptr<const IPrice> toPay =
      useAlternativePrice && price->Alternative ? price->Alternative : price->Main;
  // The multiplier shortens or extends the template's part only. A raid of 1200 seconds, a base of
  // 3600 and a multiplier of 0.5 give 1200 + 1800 = 3000 seconds.
  const float duration = mission->SessionDuration + missionTemplate.BaseDuration * price->DurationMultiplier;
  // Runs when the payment service reports its result. It captures the account by reference, so the
  // account must outlive the payment; the other values are its own copies.
  const auto begin = [=, &accountContext, dto = std::move(dto)](const PaymentResult& payment) mutable {
    // The start is checked again, because another request for the same mission may have come
    // through while this payment was under way.
    if (payment.Error != items::ErrorCodes::None || mission->StartedAtUtc) return callback(std::nullopt);
    mission->StartedAtUtc = now;
    mission->WillBeDoneAtUtc = now + static_cast<double>(duration);
    if (useAlternativePrice)
      accountContext.Account().Counters().AddToValue(items::CounterType::InsuranceDailyReturnStreak, 1);
    dto.StartedAtUtc = mission->StartedAtUtc;
    dto.WillBeDoneAtUtc = mission->WillBeDoneAtUtc;
    // Tells the client what the payment did to its items, so that it can update them without
    // loading them all.
    dto.DeletedItemIds = payment.DeletedItems;
    dto.ChangedItemDtos.emplace();
    for (const auto& [id, item] : payment.ChangedItems)
      dto.ChangedItemDtos->push_back(items::ItemFactory::CreateDtoFrom(*item));
    callback(std::move(dto));
  };
  paymentService.Pay(mission->Id, *toPay, begin);
}

void DeleteMission(const core::UniqueId& missionId, AccountContext& accountContext) {
  AccountContext::MissionList& missions = accountContext.GetMissions();
  // A started mission isn't found here, so what was paid for can't be deleted.
  const auto found = std::ranges::find_if(
      missions, [&](const MissionPtr& mission) { return mission->Id == missionId && !mission->StartedAtUtc; });
  if (found == missions.end()) {
    kLog.Info("Can't delete mission (missionId={missionId})", missionId);
  } else {
    missions.erase(found);
  }
}

// --- Prices

std::optional<MissionPrice> TryGetPriceAndDurationMultiplier(AccountContext& accountContext,
                                                             const InsuranceMission& insurance,
                                                             const items::PriceDto& itemsPrice) {
  const int32_t level = accountContext.Account().GetLevel();
  const auto* setting = core::LeveledWrapperUtils::TryGetDataForLevel(insurance.ReturnSettings, level);
  if (!setting) {
    kLog.Error("Can't start insurance mission, can't get price for level {0}", level);
    return std::nullopt;
  }
  const items::IAttributeHost& attributes = accountContext.GetAttributeHost();
  const float multiplier = attributes.TryGetFloatValue(AttributeId::InsuranceMissionDurationMultiplier).value_or(1);
  const float coefficient = attributes.TryGetFloatValue(AttributeId::InsuranceMissionPriceMultiplier).value_or(1);
  // Both factors apply: an attribute of 0.8 and a level coefficient of 0.5 give 0.4.
  MissionPrice price{.DurationMultiplier = multiplier * setting->DurationCoefficient};

  const auto& overrides = setting->FirstReturnsPriceOverride;
  // The streak counter is the index into the overrides. With two overrides, the values 0 and 1 use
  // them, and from 2 on the price comes from the items.
  const int64_t index = accountContext.Account().GetCounters().GetValue(items::CounterType::InsuranceDailyReturnStreak);
  if (index >= 0 && index < static_cast<int64_t>(overrides.size())) {
    const std::shared_ptr<const IPrice>& first = overrides[static_cast<size_t>(index)];
    // A free or currency price replaces the items' price outright, without the account's price
    // multiplier. Another kind of price is offered beside it as the alternative.
    if (engine::As<ForFree>(first.get()) || engine::As<CurrencyPrice>(first.get())) {
      price.Main = first;
      return price;
    }
    price.Alternative = first;
  }
  auto main = std::make_shared<CurrencyPrice>();
  // `itemsPrice` already contains the level's coefficient from the time when the mission was
  // created; the account's multiplier is applied on top, as it is now.
  main->Price = items::ShoppingUtils::Clone(itemsPrice, accountContext.ItemsManager(), coefficient);
  price.Main = std::move(main);
  return price;
}

}  // namespace meta::GlobalMapMissionManagerUtils
