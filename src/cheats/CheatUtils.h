#pragma once

#include <memory>

#include "items/operations/processing/ItemOperationBases.h"

namespace engine {
class Logger;
}
namespace items {
class ItemsOperationContext;
}

// What several cheat operations need on the meta server.
namespace cheats {

template <class Response>
std::shared_ptr<Response> Answer(const items::AbstractItemOperation& request) {
  auto response = std::make_shared<Response>();
  response->OperationId = request.OperationId;
  return response;
}

// Whether all design data for quests is available. Logs an error otherwise.
bool HasQuestRepositories(const items::ItemsOperationContext& context, const engine::Logger& log);

}  // namespace cheats
