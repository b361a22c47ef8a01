/*
 * Fills named variables of localised texts with days, times, currencies, shelter modules, account
 * levels and items. The Apply methods look up or format a value and pass it on: numbers and
 * strings end in SetValue, which changes an existing variable in place, while texts and item names
 * replace the variable object. AddVariableFromFilter chooses among these methods by the filter's
 * type. Where a lookup finds nothing, the variable isn't touched, so a text that is used again can
 * still show its former value.
 */
#include "ui/framework/LocalizationHelper.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/localization/LocalizedTexts.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/filters/AccountFilters.h"
#include "items/filters/ItemValueFilters.h"
#include "items/model/BaseComponent.h"
#include "meta/shelter/ShelterModuleFoundationFilter.h"

namespace ui {

namespace {

const engine::Logger kLog = engine::Logger::Get("LocalizationHelper");

template <class T>
void SetValue(engine::LocalizedString& text, std::string name, const T& value) {
  // The variable is sought together with its type, so keep to one type for each name. Without a
  // match a new object is set under the name, and whoever holds a former one doesn't see the new
  // value.
  if (const auto variable = text.Variables().Find<engine::ValueVariable<T>>(name)) {
    variable->Set(value);
  } else {
    text.Variables().Set(std::move(name), std::make_shared<engine::ValueVariable<T>>(value));
  }
}

}  // namespace

void LocalizationHelper::ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName,
                                         const engine::LocalizedString& value) {
  localizedString.Variables().Set(std::move(variableName), std::make_shared<engine::LocalizedString>(value));
}

void LocalizationHelper::ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName,
                                         int32_t value) {
  SetValue(localizedString, std::move(variableName), value);
}

void LocalizationHelper::ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName,
                                         int64_t value) {
  SetValue(localizedString, std::move(variableName), value);
}

void LocalizationHelper::ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName,
                                         const std::string& value) {
  SetValue(localizedString, std::move(variableName), value);
}

void LocalizationHelper::ApplyDayOfWeek(engine::LocalizedString& localizedString, battle::DayOfWeek dayOfWeek) const {
  const auto* name = battle::LocalizationConstantsAsset::Instance()->GetDayOfWeekLocalization(dayOfWeek);
  if (name) ApplyOrAddValue(localizedString, "day-of-week", *name);
}

void LocalizationHelper::ApplyTime(engine::LocalizedString& localizedString, engine::Duration time,
                                   std::string_view timeFormat) const {
  // The duration becomes a plain string here, so a countdown has to call this again for each new
  // value.
  ApplyOrAddValue(localizedString, "time", engine::FormatDuration(time, timeFormat));
}

void LocalizationHelper::ApplyCurrencyVariable(engine::LocalizedString& localizedString,
                                               items::CurrencyType currencyType) const {
  // One currency has an icon. For another the error is logged and the text stays as it is.
  if (currencyType != items::CurrencyType::Zazoru)
    return kLog.Error("Unknown currency type {0}", static_cast<int32_t>(currencyType));
  ApplyOrAddValue(localizedString, "currency-type", std::string(R"(<sprite="TextIcons" name="Vazar_0" tint=1>)"));
}

void LocalizationHelper::ApplyModuleNameVariable(engine::LocalizedString& localizedString,
                                                 const core::UniqueId& foundationId,
                                                 std::optional<int32_t> level) const {
  const auto* foundation = _moduleFoundationDataRepository.TryGetData(foundationId);
  // An unknown module sets neither variable, not even a level that was given. A known one without
  // a level leaves module-level as it was.
  if (!foundation) return;
  ApplyOrAddValue(localizedString, "module-name",
                  core::LocalizationUtils::CreateLocalizedString(foundation->LocalizedName));
  if (level) ApplyOrAddValue(localizedString, "module-level", *level);
}

void LocalizationHelper::ApplyAccountLevelVariable(engine::LocalizedString& localizedString,
                                                   std::optional<int32_t> level) const {
  // The test is for presence, not for the value, so level 0 is set, too.
  if (level) ApplyOrAddValue(localizedString, "account-level", *level);
}

void LocalizationHelper::ApplyItemNameVariable(engine::LocalizedString& localizedString,
                                               const core::UniqueId& itemId) const {
  const items::Item* item = _itemTemplatesRepository.TryGetData(itemId);
  if (!item) return;
  // GetName gives a finished variable, either a text or a plain string, so it is set directly.
  // Null, for a character without a chip, leaves the former name.
  if (auto name = LocalizedReferenceUtils::GetName(*item))
    localizedString.Variables().Set("item-name", std::move(name));
}

void LocalizationHelper::AddVariableFromFilter(engine::LocalizedString& localizedString,
                                               const items::IItemsFilter& filter) const {
  // The lower bound comes first: 3 to 5 gives 3, an upper bound of 5 alone gives 5, and without
  // bounds no level is set.
  const auto first = [](std::optional<int32_t> min, std::optional<int32_t> max) { return min ? min : max; };
  if (const auto* module = dynamic_cast<const meta::ShelterModuleFoundationFilter*>(&filter)) {
    ApplyModuleNameVariable(localizedString, module->ShelterModuleFoundationId(),
                            first(module->MinModuleLevel(), module->MaxModuleLevel()));
  } else if (const auto* account = dynamic_cast<const items::AccountLevelFilter*>(&filter)) {
    ApplyAccountLevelVariable(localizedString, first(account->MinLevel(), account->MaxLevel()));
  } else if (const auto* ids = dynamic_cast<const items::ItemTemplateIdFilter*>(&filter)) {
    // The filter can hold several ids, but there is one variable for the name, so the first id is
    // taken.
    if (!ids->TemplateIds().empty()) ApplyItemNameVariable(localizedString, ids->TemplateIds().front());
  }
}

namespace LocalizedReferenceUtils {

std::shared_ptr<engine::LocalizedVariable> GetName(const items::Item& item) {
  // An equipment container marks the item as a character. An item without a container takes the
  // way below, as dynamic_cast of null gives null.
  if (const auto* equipment = dynamic_cast<const items::EquipmentContainerAdapter*>(item.Container())) {
    for (const items::Item& equipped : equipment->GetItems(false)) {
      const auto* chip = equipped.GetComponent<items::AuthenticatorChipComponent>();
      if (!chip) continue;
      // The first chip found decides. One without a nickname gives an empty name, which does
      // replace the variable, unlike the null for no chip at all.
      return std::make_shared<engine::StringVariable>(chip->Nickname ? GetNicknameAsString(*chip->Nickname) : "");
    }
    return nullptr;
  }
  // An item that gets here needs a BaseComponent, as its name is read from it without a test. The
  // name stays a localised text instead of becoming a string.
  return std::make_shared<engine::LocalizedString>(
      core::LocalizationUtils::CreateLocalizedString(item.GetComponent<items::BaseComponent>()->LocalizedName()));
}

std::string GetLocalizedName(const core::LocalizedReference& firstName, const core::LocalizedReference& lastName) {
  // Trimming removes the blank that is left over when a name is empty: "Fox" and "" give "Fox "
  // and then "Fox", and two empty names give an empty string.
  return std::string(engine::TrimBlanks(battle::TextOf(firstName) + " " + battle::TextOf(lastName)));
}

// A full name wins over the two parts, which are looked up as localised texts and joined when
// there is none.
std::string GetNicknameAsString(const items::AccountNickname& nickname) {
  return nickname.FullName ? engine::EscapeMarkup(*nickname.FullName)
                           : GetLocalizedName(nickname.FirstName, nickname.LastName);
}

}  // namespace LocalizedReferenceUtils
}  // namespace ui
