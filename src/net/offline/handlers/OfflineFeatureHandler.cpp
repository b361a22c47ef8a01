/*
 * Connects requests to the rules that answer them: a handler mostly calls one rule on the caller's
 * context and puts the result into the response. Where a rule can refuse, an empty result usually
 * becomes an error text. RegisterHandlers goes through the features one by one; missions and the
 * shelter also need the server. Two requests take a longer path: starting a mission may be
 * answered only after a payment, and the data for the whole shelter is gathered after raid results
 * have been taken over.
 */
#include "net/offline/handlers/OfflineFeatureHandler.h"

#include "core/data/LoadableRepositoryManager.h"
#include "meta/api/GlobalMapApi.h"
#include "meta/api/NotificationsApi.h"
#include "meta/api/QuestApi.h"
#include "meta/api/ShelterApi.h"
#include "meta/api/ShopApi.h"
#include "meta/handlers/GetAllDataForShelterHandler.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/missions/GlobalMapMissionManagerUtils.h"
#include "meta/payments/PaymentServices.h"
#include "meta/shelter/ShelterModuleBuildManagerUtils.h"
#include "meta/shelter/ShelterModuleManagerUtils.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "net/offline/OfflineAccount.h"

namespace net {

namespace {

// Stores the result of a rule in `target`, or sets the error when the rule has refused.
template <class T, class Target>
void SetOrRefuse(meta::BaseHttpResponse& response, Target& target, std::optional<T> result, const char* error) {
  if (result) {
    target = std::move(*result);
  } else {
    // Leaves `target` as it was, so the response holds no partial result beside the error.
    HandlerRegistration::SetError(response, error);
  }
}

void AddLettersAndNotifications(HandlerRegistration& registration) {
  registration.AddForAccount<meta::GetMailboxRequest>([](auto& context, const auto&, auto& response) {
    response.MailboxDto = meta::MailboxManagerUtils::GetMailboxDto(context);
  });
  registration.AddForAccount<meta::MarkLetterAsReadRequest>([](auto& context, const auto& request, auto& response) {
    // No error is set here: the time is the whole answer, whatever the rule returns.
    response.ReadTimeUtc = meta::MailboxManagerUtils::TryMarkLetterAsRead(request.LetterId, context);
  });
  registration.AddForAccount<meta::GetNotificationsRequest>(
      [](auto& context, const auto&, auto& response) { response.Notifications = context.GetNotifications(); });
  registration.AddForAccount<meta::MarkNotificationsAsReadRequest>(
      [](auto& context, const auto& request, auto&) { context.MarkNotificationsAsRead(request.NotificationIds); });
}

void AddQuests(HandlerRegistration& registration) {
  registration.AddForAccount<meta::GetQuestInfoRequest>([](auto& context, const auto&, auto& response) {
    // The rule also refreshes the quests, so this request can change the account and isn't a plain
    // read.
    response.AccountQuests = meta::QuestManagerUtils::GetAccountQuestsAndRefresh(context);
  });
  registration.AddForAccount<meta::AcceptQuestRequest>([](auto& context, const auto& request, auto& response) {
    auto accepted = meta::QuestManagerUtils::AcceptQuest(request.QuestDataId, context);
    // Has to leave here, because `accepted` is empty after a refusal and is dereferenced below.
    if (!accepted) return HandlerRegistration::SetError(response, "Can't accept quest");
    response.AcceptedQuestDto = std::move(accepted->AcceptedQuest);
    response.ReadyToGiveReward = accepted->ReadyToGiveReward;
  });
}

void AddShops(HandlerRegistration& registration) {
  registration.AddForAccount<meta::GetShopsRequest>([](auto& context, const auto&, auto& response) {
    response.Shops = meta::ShoppingManagerUtils::GetShops(context, engine::UtcTime::Min());
  });
  registration.AddForAccount<meta::GetShopDetailsRequest>([](auto& context, const auto& request, auto& response) {
    SetOrRefuse(response, response.Pricelist, meta::ShoppingManagerUtils::GetShopDetails(request.ShopId, context),
                "Can't get shop details");
  });
  // Gives a default response without looking up an account, so a caller without a context gets no
  // error either.
  registration.Add<meta::CheckShopsStateApi::Request>(
      [](const auto&, const auto&) { return meta::CheckShopsStateApi::Response(); });
}

void AddGlobalMap(HandlerRegistration& registration, OfflineMetaServer& metaServer) {
  registration.AddForAccount<meta::GetMissionsRequest>([](auto& context, const auto&, auto& response) {
    response.Missions = meta::GlobalMapMissionManagerUtils::GetMissions(context);
  });
  registration.AddForAccount<meta::GetInitialInformationRequest>([](auto& context, const auto&, auto& response) {
    response.MissionTemplates = meta::GlobalMapMissionManagerUtils::GetMissionTemplates(context);
    response.BotEquipments = meta::GlobalMapMissionManagerUtils::GetBotEquipments(context);
  });
  // The response stays at its defaults, so the client isn't told what became of the mission.
  registration.AddForAccount<meta::DeleteMissionRequest>([](auto& context, const auto& request, auto&) {
    meta::GlobalMapMissionManagerUtils::DeleteMission(request.MissionId, context);
  });
  // Uses Add because the answer may come long after this callback has returned: the task is handed
  // out now and completed when the rule calls back. The price of that is looking up the context by
  // hand.
  registration.Add<meta::StartMissionRequest>([&metaServer](const auto& request, const OfflineCaller& caller) {
    engine::TaskSource<meta::StartMissionResponse> answer;
    const auto context = metaServer.GetAccountContext(caller.AccountId);
    if (!context) {
      meta::StartMissionResponse response;
      HandlerRegistration::SetError(response, "No context");
      // Completes the task before it is handed out, so the caller can treat an early error like
      // any other answer.
      answer.Set(std::move(response));
      return answer.GetTask();
    }
    // The callback holds the context and the payment service until the player has paid.
    const std::shared_ptr<meta::IPaymentService> payment = meta::MetaPaymentServiceFactory::Create(*context);
    // The rule gets the objects and not the shared pointers, so it keeps nothing alive by itself.
    // Removing `context` or `payment` from the capture list, though the body doesn't use them,
    // could destroy them while a payment is still open.
    meta::GlobalMapMissionManagerUtils::StartMission(
        request.MissionId, *context, *payment, request.UseAlternativePrice,
        [answer, context, payment](std::optional<meta::MissionDto> mission) {
          // An empty mission isn't turned into an error; the client has to look at StartedMission
          // to learn whether the mission has begun.
          meta::StartMissionResponse response;
          response.StartedMission = std::move(mission);
          // The captured `answer` is const in this lambda, so Set is called on a copy. This relies
          // on copies of a TaskSource completing the same task.
          engine::TaskSource(answer).Set(std::move(response));
        });
    // The task may already be complete here, if the rule called back before it returned.
    return answer.GetTask();
  });
}

}  // namespace

void OfflineFeatureHandler::RegisterHandlers(HandlerRegistration& registration) {
  AddLettersAndNotifications(registration);
  AddQuests(registration);
  AddShelter(registration);
  AddShops(registration);
  AddGlobalMap(registration, _metaServer);
}

// A member, unlike the other groups, because its last handler needs both the server and the event
// calendar.
void OfflineFeatureHandler::AddShelter(HandlerRegistration& registration) {
  registration.AddForAccount<meta::GetShelterModulesRequest>(
      [](auto& context, const auto&, auto& response) { response.ShelterDto = context.GetShelterDto(); });
  registration.AddForAccount<meta::StartBuildShelterModuleRequest>(
      [](auto& context, const auto& request, auto& response) {
        response.StartBuildShelterModuleResultDto =
            meta::ShelterModuleBuildManagerUtils::StartBuildShelterModule(request.ShelterModuleFoundationId, context);
        // The result is stored first and tested in the response, so an empty one stays there
        // beside the error.
        if (!response.StartBuildShelterModuleResultDto)
          HandlerRegistration::SetError(response, "Can't start build module");
      });
  registration.AddForAccount<meta::GetShelterModuleRequest>([](auto& context, const auto& request, auto& response) {
    SetOrRefuse(response, response.ShelterModuleDto,
                meta::ShelterModuleManagerUtils::GetShelterModule(request.ShelterModuleFoundationId, context),
                "Can't get shelter module");
  });
  using ShelterData = meta::GetAllDataForShelterApi::Request;
  // Keeps a reference to `registration` and uses it again at each request, so the registration
  // must live as long as its handlers are called.
  registration.Add<ShelterData>([this, &registration](const ShelterData& request, const OfflineCaller& caller) {
    // Must come before the answer is put together, so that Handle sees the account with the raid
    // results already in it. AddForAccount would leave no room for this step ahead of its
    // callback.
    _metaServer.TakeOverRaidResults(caller.AccountId);
    return registration.AnswerForAccount(caller.AccountId, request, [this](auto& context, const auto&, auto& response) {
      response.Result = meta::GetAllDataForShelterHandler::Handle(context, _eventCalendarManager);
      // Last for the same reason as the order above: Handle needs the context, which may be gone
      // after this call.
      if (context.PartialWipeRequested) _metaServer.SaveAndDeleteContext(context.GetAccountId());
    });
  });
}

}  // namespace net
