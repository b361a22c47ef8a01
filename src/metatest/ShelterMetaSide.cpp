/*
 * Plays the meta side for one account, without a network. The constructor puts the starting
 * modules into the account's shelter and makes a context over it. Enqueue then passes the client's
 * requests to the manager functions, which work on that context, so later requests see what
 * earlier ones changed.
 */
#include "metatest/ShelterMetaSide.h"

#include "meta/api/ShelterApi.h"
#include "meta/shelter/ShelterModuleBuildManagerUtils.h"
#include "meta/shelter/ShelterModuleManagerUtils.h"

namespace meta {

// Its shelter stays the same item: others may know it already.
static std::shared_ptr<AccountContext> MakeContext(TestAccount& account) {
  // Makes a second shelter, from which only the modules are taken.
  const items::ItemPtr shelter = ShelterModuleManagerUtils::Initialize(
      account.Account.GetId(), {}, TestDesignData::Get(), account.Events, account.Items, false);
  // ToList takes a copy first, because the loop removes items from the container that it would
  // otherwise be walking through.
  for (items::Item* module : items::ItemsEnumerable(shelter->Container(), false).ToList()) {
    shelter->Container()->RemoveItem(*module);
    account.ShelterItem->Container()->AddItem(*module);
  }
  // Made last, when the modules are already in the shelter that the context refers to.
  return account.MakeContext<CheckedAccountContext>();
}

ShelterMetaSide::ShelterMetaSide(TestAccount& account) : Context(MakeContext(account)) {}

void ShelterMetaSide::Enqueue(HttpCall call) {
  // Counts requests of other types too, though those get no answer here.
  ++Requests;
  if (const auto* get = dynamic_cast<const GetShelterModuleRequest*>(call.Request.get())) {
    GetShelterModuleResponse response;
    response.ShelterModuleDto = *ShelterModuleManagerUtils::GetShelterModule(get->ShelterModuleFoundationId, *Context);
    // Runs the callback before Enqueue returns, so a test needn't wait for the answer.
    call.Callback(response);
  } else if (dynamic_cast<const GetInventoryConfigurationUpdateRequest*>(call.Request.get())) {
    GetInventoryConfigurationUpdateResponse response;
    response.Inventory = Context->GetInventoryConfigurationUpdateDto();
    call.Callback(response);
  } else if (const auto* start = dynamic_cast<const StartBuildShelterModuleRequest*>(call.Request.get())) {
    StartBuildShelterModuleResponse response;
    response.StartBuildShelterModuleResultDto =
        ShelterModuleBuildManagerUtils::StartBuildShelterModule(start->ShelterModuleFoundationId, *Context);
    call.Callback(response);
  }
}

}  // namespace meta
