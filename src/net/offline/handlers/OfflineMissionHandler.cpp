/*
 * Answers requests for missions from the caller's account context. Reading and deleting are done
 * at once, but starting a mission may need a payment, so that request is answered through a task
 * whose result a callback sets.
 */
#include "net/offline/handlers/OfflineMissionHandler.h"

#include "meta/api/GlobalMapApi.h"
#include "meta/missions/GlobalMapMissionManagerUtils.h"
#include "meta/payments/PaymentServices.h"
#include "net/offline/OfflineAccount.h"

namespace net {

void OfflineMissionHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.AddForAccount<meta::GetMissionsRequest>([](auto& context, const auto&, auto& response) {
    response.Missions = meta::GlobalMapMissionManagerUtils::GetMissions(context);
  });
  registration.AddForAccount<meta::GetInitialInformationRequest>([](auto& context, const auto&, auto& response) {
    response.MissionTemplates = meta::GlobalMapMissionManagerUtils::GetMissionTemplates(context);
    response.BotEquipments = meta::GlobalMapMissionManagerUtils::GetBotEquipments(context);
  });
  registration.AddForAccount<meta::DeleteMissionRequest>([](auto& context, const auto& request, auto&) {
    meta::GlobalMapMissionManagerUtils::DeleteMission(request.MissionId, context);
  });
  registration.Add<meta::StartMissionRequest>([this](const auto& request, const OfflineCaller& caller) {
    // Copies of this source have to share one state: the task comes from this one, the result
    // through the copy in the callback.
    engine::TaskSource<meta::StartMissionResponse> answer;
    const auto context = _metaServer.GetAccountContext(caller.AccountId);
    if (!context) {
      meta::StartMissionResponse response;
      HandlerRegistration::SetError(response, "No context");
      // Set before the task is returned, so the caller gets one that already has its result.
      answer.Set(std::move(response));
      return answer.GetTask();
    }
    // The callback keeps the context and the payment alive until the player has paid.
    const std::shared_ptr<meta::IPaymentService> payment = meta::MetaPaymentServiceFactory::Create(*context);
    meta::GlobalMapMissionManagerUtils::StartMission(
        request.MissionId, *context, *payment, request.UseAlternativePrice,
        [answer, context, payment](std::optional<meta::MissionDto> mission) {
          meta::StartMissionResponse response;
          response.StartedMission = std::move(mission);
          // A captured copy is const in a lambda that isn't mutable, so Set is called on a
          // temporary copy.
          engine::TaskSource(answer).Set(std::move(response));
        });
    return answer.GetTask();
  });
}

}  // namespace net
