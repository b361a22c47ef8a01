#pragma once

#include "meta/api/ShelterApi.h"

namespace meta {

class AccountContext;
class EventCalendarManager;

// What the meta side answers a client that enters the shelter.
namespace GetAllDataForShelterHandler {

// Brings everything of the account up to date, and collects it. Before a wipe that was asked for there is only the
// account, which tells of it. Builds that are over stay as they are: the client asks for those modules.
GetAllDataForShelterApi::Result Handle(AccountContext& accountContext,
                                       const EventCalendarManager& eventCalendarManager);

}  // namespace GetAllDataForShelterHandler
}  // namespace meta
