#pragma once

#include "meta/api/ShelterApi.h"

namespace meta {

class AccountContext;
class EventCalendarManager;

// The meta server's answer to a client that enters the shelter.
namespace GetAllDataForShelterHandler {

// Updates all data of the account, and returns it. Before a requested wipe, returns only the account, which contains
// the request. Doesn't finish builds whose time is over: the client requests those modules.
GetAllDataForShelterApi::Result Handle(AccountContext& accountContext,
                                       const EventCalendarManager& eventCalendarManager);

}  // namespace GetAllDataForShelterHandler
}  // namespace meta
