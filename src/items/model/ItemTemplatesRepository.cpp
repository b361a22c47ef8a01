/*
 * Checks the rows of item templates and describes the record of an item status. The check only
 * logs: it neither changes nor rejects a row, so code that uses templates still has to cope with
 * the values reported here.
 */
#include "items/model/ItemTemplatesRepository.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/model/BaseComponent.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemTemplatesRepository");

void ItemTemplatesRepository::CheckRow(const Item& row) const {
  const auto* base = row.GetComponent<BaseComponent>();
  if (!base) {
    kLog.Error("Item template without BaseComponent (TemplateId={TemplateId})", row.Id());
  } else if (base->IsResizable() &&
             (base->MaxSize().Width < base->Size().Width || base->MaxSize().Height < base->Size().Height)) {
    // One dimension is enough: a Size of 2x1 with a MaxSize of 3x0 is reported.
    kLog.Error("Resizable item template whose MaxSize is below its Size (TemplateId={TemplateId})", row.Id());
  }
  const auto* firearm = row.GetComponent<FirearmComponent>();
  if (firearm && firearm->Firearm().ShotDuration < 0)
    kLog.Error("Firearm template with a negative ShotDuration, which counts as 0 (TemplateId={TemplateId})", row.Id());
}

void ItemStatusData::Describe(engine::TypeBuilder<ItemStatusData>& t) {
  t.Field("Id", &ItemStatusData::Id);
}

}  // namespace items
