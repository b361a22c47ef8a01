/*
 * Answers requests for the shelter from the caller's account context. Three of them only need that
 * context. The request for all data first takes over raid results, then builds the answer, and may
 * remove the context at the end, so its order of steps matters.
 */
#include "net/offline/handlers/OfflineShelterHandler.h"

#include "meta/api/ShelterApi.h"
#include "meta/handlers/GetAllDataForShelterHandler.h"
#include "meta/shelter/ShelterModuleBuildManagerUtils.h"
#include "meta/shelter/ShelterModuleManagerUtils.h"
#include "net/offline/OfflineAccount.h"

namespace net {

void OfflineShelterHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.AddForAccount<meta::GetShelterModulesRequest>(
      [](auto& context, const auto&, auto& response) { response.ShelterDto = context.GetShelterDto(); });
  registration.AddForAccount<meta::StartBuildShelterModuleRequest>(
      [](auto& context, const auto& request, auto& response) {
        response.StartBuildShelterModuleResultDto =
            meta::ShelterModuleBuildManagerUtils::StartBuildShelterModule(request.ShelterModuleFoundationId, context);
        // The empty result is already in the response; the error is added to it.
        if (!response.StartBuildShelterModuleResultDto)
          HandlerRegistration::SetError(response, "Can't start build module");
      });
  registration.AddForAccount<meta::GetShelterModuleRequest>([](auto& context, const auto& request, auto& response) {
    HandlerRegistration::SetOrRefuse(
        response, response.ShelterModuleDto,
        meta::ShelterModuleManagerUtils::GetShelterModule(request.ShelterModuleFoundationId, context),
        "Can't get shelter module");
  });
  using ShelterData = meta::GetAllDataForShelterApi::Request;
  registration.Add<ShelterData>([this, &registration](const ShelterData& request, const OfflineCaller& caller) {
    // Runs before AnswerForAccount provides the context, which is why this request is registered
    // with Add.
    _metaServer.TakeOverRaidResults(caller.AccountId);
    return registration.AnswerForAccount(caller.AccountId, request, [this](auto& context, const auto&, auto& response) {
      response.Result = meta::GetAllDataForShelterHandler::Handle(context, _eventCalendarManager);
      // Has to be last: the result is complete by now, and the context must not be used after its
      // deletion.
      if (context.PartialWipeRequested) _metaServer.SaveAndDeleteContext(context.GetAccountId());
    });
  });
}

}  // namespace net
