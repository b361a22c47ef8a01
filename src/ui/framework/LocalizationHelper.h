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

// Gives texts the values that many screens show. A text that has such a value already keeps its variable, so that
// copies which show it change, too. Nothing happens for what the design data doesn't know.
class LocalizationHelper {
 public:
  LocalizationHelper(const items::IItemTemplatesRepository& itemTemplatesRepository,
                     const meta::IShelterModuleFoundationDataRepository& moduleFoundationDataRepository)
      : _itemTemplatesRepository(itemTemplatesRepository),
        _moduleFoundationDataRepository(moduleFoundationDataRepository) {}

  // A text within the text replaces what was there.
  static void ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName,
                              const engine::LocalizedString& value);
  static void ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName, int32_t value);
  static void ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName, int64_t value);
  static void ApplyOrAddValue(engine::LocalizedString& localizedString, std::string variableName,
                              const std::string& value);

  // {day-of-week}
  void ApplyDayOfWeek(engine::LocalizedString& localizedString, battle::DayOfWeek dayOfWeek) const;
  // {time}; the format is that of engine::FormatDuration.
  void ApplyTime(engine::LocalizedString& localizedString, engine::Duration time, std::string_view timeFormat) const;
  // {currency-type}: its icon
  void ApplyCurrencyVariable(engine::LocalizedString& localizedString, items::CurrencyType currencyType) const;
  // {module-name} and {module-level}
  void ApplyModuleNameVariable(engine::LocalizedString& localizedString, const core::UniqueId& foundationId,
                               std::optional<int32_t> level) const;
  // {account-level}
  void ApplyAccountLevelVariable(engine::LocalizedString& localizedString, std::optional<int32_t> level) const;
  // {item-name}
  void ApplyItemNameVariable(engine::LocalizedString& localizedString, const core::UniqueId& itemId) const;
  // From what the filter asks for: a module, the account's level or an item. Others have nothing to show.
  void AddVariableFromFilter(engine::LocalizedString& localizedString, const items::IItemsFilter& filter) const;

 private:
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  const meta::IShelterModuleFoundationDataRepository& _moduleFoundationDataRepository;
};

// Names as they are shown.
namespace LocalizedReferenceUtils {

// To be put into a text. That of a character is the name on the chip that he carries: null without one.
std::shared_ptr<engine::LocalizedVariable> GetName(const items::Item& item);
// Either of them may be empty.
std::string GetLocalizedName(const core::LocalizedReference& firstName, const core::LocalizedReference& lastName);
// For labels: tags that a player has put into his name are escaped.
std::string GetNicknameAsString(const items::AccountNickname& nickname);

}  // namespace LocalizedReferenceUtils
}  // namespace ui
