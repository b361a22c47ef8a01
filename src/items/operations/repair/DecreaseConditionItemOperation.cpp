/*
 * Lowers the condition of one item on both client and authority. ExecuteLocally and
 * ExecuteAuthoritative share the private Execute, so the same checks and the same change apply on
 * both sides; the authority only wraps the result in a response. Execute looks up the item and its
 * ConditionComponent before it changes anything, so a failure leaves the item as it was.
 */
#include "items/operations/repair/DecreaseConditionItemOperation.h"

#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/ConditionComponent.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("DecreaseConditionItemOperation");

void DecreaseConditionItemOperation::Describe(engine::TypeBuilder<DecreaseConditionItemOperation>& t) {
  t.TypeId("DecreaseConditionItemOperation").Base<AbstractServerStartedItemOperation>();
  t.Field("ItemId", &DecreaseConditionItemOperation::ItemId).Key(2);
  t.Field("Quantity", &DecreaseConditionItemOperation::Quantity).Key(3);
}

std::string DecreaseConditionItemOperation::ToString() const {
  return engine::Format("{0} ItemId: {1} Quantity: {2}", AbstractItemOperation::ToString(), ItemId.ToString(),
                        Quantity);
}

bool DecreaseConditionItemOperation::Execute(ItemsOperationContext& context) const {
  Item* item = context.FindItem(ItemId);
  if (!item) {
    kLog.Error("Can't find item (ItemId={ItemId})", ItemId);
    return false;
  }
  auto* condition = item->GetComponent<ConditionComponent>();
  if (!condition) {
    kLog.Error("Item doesn't contain ConditionComponent (ItemId={ItemId};ItemTemplateId={ItemTemplateId})", ItemId,
               item->TemplateId());
    return false;
  }
  condition->Decrease(Quantity);
  // The event takes a signed change: a Quantity of 5 is published as -5, while a repair publishes
  // a positive number. It reports the requested amount and not a measured difference.
  Utils::PublishItemConditionChanged(context, ItemId, -Quantity);
  return true;
}

bool DecreaseConditionItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  return Execute(context);
}

ItemOperationPtr DecreaseConditionItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                      const core::ConnectionIdPtr&) {
  // A failure isn't dropped here: Respond gets the false result and turns it into the answer.
  return Respond(Execute(context));
}

}  // namespace items
