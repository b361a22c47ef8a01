/*
 * Creates one item from a fixed template and rolls its values. Generate asks the items manager for
 * the item, marks it as mint, sets quantity, durability and condition as far as the item has these
 * components, and lets the modificators change the result. ItemByCriteria uses this class too,
 * once it has picked a template.
 */
#include "items/spawn/ItemByTemplateId.h"

#include <algorithm>

#include "core/random/RandomUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/StackableComponent.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemByTemplateId");

void ItemByTemplateId::Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const {
  ItemPtr item;
  if (context.ItemsManager.TryGetTemplate(ItemTemplateId))
    item = context.WithoutRegistration ? context.ItemsManager.CreateWithoutRegistration(ItemTemplateId)
                                       : context.ItemsManager.Create(ItemTemplateId);
  // Covers both an unknown template and a failed creation. The output list stays untouched then.
  if (!item) {
    kLog.Error("Can't create item from template (ItemItemplateId={ItemItemplateId})", ItemTemplateId);
    return;
  }
  ItemUtils::SetStatusRecursively(*item, ItemStatusId::Mint, StatusMode::Add);
  // Raises the upper limit to the lower one if need be, so that the range is never reversed:
  // limits 5 and 2 become 5 and 5.
  auto draw = [](int32_t min, int32_t max) { return core::RandomUtils::Next(min, std::max(min, max)); };
  // Each count limit has its own default: with only MaxCount 10, the range is 1 to 10.
  if (auto* stack = item->GetComponent<StackableComponent>())
    stack->SetQuantity(draw(MinCount.value_or(1), MaxCount.value_or(1)));
  auto* durability = item->GetComponent<DurabilityComponent>();
  // Takes effect only if both limits are set. The draw is an integer, so the result is a whole
  // number.
  if (durability && MinDurability && MaxDurability)
    durability->SetDurability(static_cast<float>(draw(*MinDurability, *MaxDurability)));
  auto* condition = item->GetComponent<ConditionComponent>();
  if (condition && MinCondition && MaxCondition)
    condition->SetValue(static_cast<float>(draw(*MinCondition, *MaxCondition)));
  // Runs last, so modificators see the rolled values and can override them.
  for (const auto& modificator : Modificators)
    if (modificator) modificator->Modify(*item);
  generatedItems.push_back(std::move(item));
}

void ItemByTemplateId::Describe(engine::TypeBuilder<ItemByTemplateId>& t) {
  t.TypeId("ItemByTemplateId").Implements<IItemAtSpawnPoint>();
  t.Field("ItemItemplateId", &ItemByTemplateId::ItemTemplateId);
  t.Field("MinCount", &ItemByTemplateId::MinCount);
  t.Field("MaxCount", &ItemByTemplateId::MaxCount);
  t.Field("MinDurability", &ItemByTemplateId::MinDurability);
  t.Field("MaxDurability", &ItemByTemplateId::MaxDurability);
  t.Field("MinCondition", &ItemByTemplateId::MinCondition);
  t.Field("MaxCondition", &ItemByTemplateId::MaxCondition);
  t.Field("Modificators", &ItemByTemplateId::Modificators);
}

}  // namespace items
