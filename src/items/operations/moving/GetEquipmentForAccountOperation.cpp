/*
 * Loads the stored equipment of an account and answers with a view limited to what others may see.
 * The request does its work in a coroutine that waits for the database, and the response carries
 * the result back under the same OperationId.
 */
#include "items/operations/moving/GetEquipmentForAccountOperation.h"

#include "core/data/LoadableRepositoryManager.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/IMetaEquipmentManager.h"
#include "items/model/MetaItemsManager.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("GetEquipmentForAccountOperationRequest");

void GetEquipmentForAccountOperationRequest::Describe(engine::TypeBuilder<GetEquipmentForAccountOperationRequest>& t) {
  t.TypeId("GetEquipmentForAccountOperationRequest")
      .Base<AbstractItemOperation>()
      .Implements<IExecuteAuthoritativeAsync>()
      .Mark(core::kSentByClients);
  t.Field("AccountId", &GetEquipmentForAccountOperationRequest::AccountId);
}

void GetEquipmentForAccountOperationResponse::Describe(
    engine::TypeBuilder<GetEquipmentForAccountOperationResponse>& t) {
  t.TypeId("GetEquipmentForAccountOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("EquipmentDto", &GetEquipmentForAccountOperationResponse::EquipmentDto);
}

// The context is a reference and must outlive the suspension at co_await. The same goes for the
// two repositories, which are looked up before the load and used after it.
engine::Task<ItemOperationPtr> GetEquipmentForAccountOperationRequest::ExecuteAuthoritativeAsync(
    ItemsOperationContext& context, core::ConnectionIdPtr) {
  // Created before the checks, so both exits return a response. Its EquipmentDto stays empty if a
  // repository is absent or nothing is stored for the account.
  const auto response = std::make_shared<GetEquipmentForAccountOperationResponse>();
  response->OperationId = OperationId;
  const core::ILoadableRepositoryManager& repositories = context.GetLoadableRepositoryManager();
  const auto* itemTemplates = repositories.GetRepository<IItemTemplatesRepository>();
  const auto* equipmentSettings = repositories.GetRepository<IEquipmentSettingsRepository>();
  if (!itemTemplates || !equipmentSettings) {
    kLog.Error("Cannot get itemTemplatesRepository and equipmentSettingsRepository");
    co_return response;
  }
  const engine::Task<std::optional<EquipmentDto>> task =
      context.MetaEquipmentManager().GetEquipmentFromDatabase(AccountId);
  const std::optional<EquipmentDto> stored = co_await task;
  if (stored) {
    MetaItemsManager itemsManager(*itemTemplates);  // a manager of its own: the item ids belong to the other account
    // The equipment is built as real items just to derive the view from it. It and its manager are
    // gone at the end of this block, and only the DTO remains.
    const auto equipment = EquipmentFactory::CreateEquipment(itemsManager, *equipmentSettings, *stored);
    response->EquipmentDto = EquipmentFactory::CreateSlotsOnlyDataDtoFrom(*equipment, ItemSlotAccess::ForOthers);
  }
  co_return response;
}

}  // namespace items
