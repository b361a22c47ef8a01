#include "ui/framework/LocalizationHelper.h"

#include "core/locale/LocalizationUtils.h"
#include "items/components/BaseComponent.h"
#include "items/filters/AccountFilters.h"
#include "items/filters/ItemValueFilters.h"
#include "meta/shelter/ShelterModuleFoundationFilter.h"

namespace ui {

static void SetNumber(engine::LocalizedString& text, std::string name, std::optional<int32_t> min,
                      std::optional<int32_t> max) {
  const std::optional<int32_t> level = min ? min : max;
  if (level) text.Variables().Set(std::move(name), std::make_shared<engine::IntVariable>(*level));
}

static void SetName(engine::LocalizedString& text, std::string name, const core::LocalizedReference& reference) {
  text.Variables().Set(std::move(name), std::make_shared<engine::LocalizedString>(
                                            core::LocalizationUtils::CreateLocalizedString(reference)));
}

void LocalizationHelper::AddVariableFromFilter(engine::LocalizedString& localizedString,
                                               const items::IItemsFilter& filter) const {
  if (const auto* module = dynamic_cast<const meta::ShelterModuleFoundationFilter*>(&filter)) {
    const auto* foundation = _moduleFoundationDataRepository.TryGetData(module->ShelterModuleFoundationId());
    if (!foundation) return;
    SetName(localizedString, "module-name", foundation->LocalizedName);
    SetNumber(localizedString, "module-level", module->MinModuleLevel(), module->MaxModuleLevel());
  } else if (const auto* account = dynamic_cast<const items::AccountLevelFilter*>(&filter)) {
    SetNumber(localizedString, "account-level", account->MinLevel(), account->MaxLevel());
  } else if (const auto* ids = dynamic_cast<const items::ItemTemplateIdFilter*>(&filter)) {
    const items::Item* item =
        ids->TemplateIds().empty() ? nullptr : _itemTemplatesRepository.TryGetData(ids->TemplateIds().front());
    if (item) SetName(localizedString, "item-name", item->GetComponent<items::BaseComponent>()->LocalizedName());
  }
}

}  // namespace ui
