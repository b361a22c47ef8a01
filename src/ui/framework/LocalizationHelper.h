#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/locale/LocalizedString.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/shelter/ShelterModuleFoundationData.h"

namespace battle {
enum class DayOfWeek : int32_t;
}
namespace core {
struct LocalizedReference;
}
namespace engine {
class Duration;
}
namespace items {
enum class CurrencyType : int32_t;
class IItemsFilter;
struct AccountNickname;
}  // namespace items

namespace ui {

// Sets variables in texts that many screens show. If a text already has the variable, the same variable gets the new
// value, so that copies of the text change, too. Ids that the design data doesn't have are ignored.
class LocalizationHelper {
 public:
  LocalizationHelper(const items::IItemTemplatesRepository& itemTemplatesRepository,
                     const meta::IShelterModuleFoundationDataRepository& moduleFoundationDataRepository)
      : _itemTemplatesRepository(itemTemplatesRepository),
        _moduleFoundationDataRepository(moduleFoundationDataRepository) {}

  // Sets a variable whose value is another text. Replaces the variable's previous value.
  static void ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName,
                              const engine::LocalizedString& value);
  static void ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName, int32_t value);
  static void ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName, int64_t value);
  static void ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName,
                              const std::string& value);

  // Sets {day-of-week}.
  void ApplyDayOfWeek(engine::LocalizedString& localizedString, battle::DayOfWeek dayOfWeek) const;
  // Sets {time}; the format is that of engine::FormatDuration.
  void ApplyTime(engine::LocalizedString& localizedString, engine::Duration time, std::string_view timeFormat) const;
  // Sets {currency-type} to the icon of the currency.
  void ApplyCurrencyVariable(engine::LocalizedString& localizedString, items::CurrencyType currencyType) const;
  // Sets {module-name} and {module-level}.
  void ApplyModuleNameVariable(engine::LocalizedString& localizedString, const core::UniqueId& foundationId,
                               std::optional<int32_t> level) const;
  // Sets {account-level}.
  void ApplyAccountLevelVariable(engine::LocalizedString& localizedString, std::optional<int32_t> level) const;
  // Sets {item-name}.
  void ApplyItemNameVariable(engine::LocalizedString& localizedString, const core::UniqueId& itemId) const;
  // Sets the variables for a filter that requires a module, an account level or an item. Ignores other filters.
  void AddVariableFromFilter(engine::LocalizedString& localizedString, const items::IItemsFilter& filter) const;

 private:
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  const meta::IShelterModuleFoundationDataRepository& _moduleFoundationDataRepository;
};

// The names of items and players, as screens show them.
namespace LocalizedReferenceUtils {

// The item's name as a variable. A character has the nickname from its authenticator chip; null without a chip.
std::shared_ptr<engine::LocalizedVariable> GetName(const items::Item& item);
// Joins the names. Each of them may be empty.
std::string GetLocalizedName(const core::LocalizedReference& firstName, const core::LocalizedReference& lastName);
// The nickname for labels: tags in the nickname are escaped.
std::string GetNicknameAsString(const items::AccountNickname& nickname);

}  // namespace LocalizedReferenceUtils
}  // namespace ui
