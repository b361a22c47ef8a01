/*
 * Gives SmartFormat its access to the string tables: two sources find values by the dotted names
 * of a placeholder, and two formatters write numbers. A linked text goes back through
 * StringTables::Text, so it is formatted by a nested call. The plural formatter picks its form by
 * the rules of the selected language.
 */
#include "engine/locale/SmartExtensions.h"

#include <cmath>
#include <optional>

namespace engine {

namespace {

// For linked texts: they can use groups and further links, but not the values of the text that
// links to them.
struct NoValues final : ISmartSource {
  bool TryEvaluateSelector(SelectorInfo&) const override { return false; }
};

std::optional<double> NumberOf(const SmartValue& value) {
  if (const auto* number = std::get_if<int32_t>(&value)) return *number;
  if (const auto* number = std::get_if<int64_t>(&value)) return static_cast<double>(*number);
  if (const auto* number = std::get_if<float>(&value)) return *number;
  return std::nullopt;
}

bool IsOneOf(std::string_view language, std::initializer_list<std::string_view> list) {
  return std::find(list.begin(), list.end(), language) != list.end();
}

// Returns which of a language's plural forms goes with a number that isn't negative.
size_t PluralForm(std::string_view language, double number) {
  constexpr size_t kOther = 9;  // the last form, however many the language has
  language = language.substr(0, language.find('-'));
  if (IsOneOf(language, {"ja", "ko", "zh", "vi", "th", "id"})) return 0;
  // Stands before the check for fractions, because 1.5 takes the first form here.
  if (IsOneOf(language, {"fr", "pt"})) return number < 2 ? 0 : kOther;
  if (number != std::floor(number)) return kOther;
  const double ones = std::fmod(number, 10), tens = std::fmod(number, 100);
  const bool isFew = ones >= 2 && ones <= 4 && (tens < 12 || tens > 14);
  // 21 gives form 0, 22 gives form 1, and 12 gives form 2, because 11 to 14 are exceptions.
  if (IsOneOf(language, {"ru", "uk", "be"})) return ones == 1 && tens != 11 ? 0 : isFew ? 1 : 2;
  if (language == "pl") return number == 1 ? 0 : isFew ? 1 : 2;
  if (IsOneOf(language, {"cs", "sk"})) return number == 1 ? 0 : number >= 2 && number <= 4 ? 1 : 2;
  return number == 1 ? 0 : kOther;
}

}  // namespace

bool VariableGroupSource::TryEvaluateSelector(SelectorInfo& info) const {
  if (info.selectors.size() != 2) return false;
  const VariableList* group = _tables.Group(info.selectors[0]);
  const auto variable = group ? group->Find(info.selectors[1]) : nullptr;
  if (variable) info.result = variable->Value();
  return variable != nullptr;
}

bool LocalizationLinkSource::TryEvaluateSelector(SelectorInfo& info) const {
  if (info.selectors.size() != 3 || info.selectors[0] != "link") return false;
  if (info.selectors[1].empty() || info.selectors[2].empty()) return false;
  // A missing entry comes back as "Table/Key", so the link counts as handled either way. The last
  // selector is a key even if it is all digits.
  info.result = _tables.Text(std::string(info.selectors[1]), std::string(info.selectors[2]), NoValues());
  return true;
}

bool KiloFormatter::TryEvaluateFormat(FormattingInfo& info) const {
  const auto* number = std::get_if<int64_t>(&info.value);
  // Cuts towards zero: 1999 gives 1, and -1999 gives -1.
  if (number) info.out += std::to_string(*number / 1000);
  return number != nullptr;
}

bool PluralFormatter::TryEvaluateFormat(FormattingInfo& info) const {
  const std::optional<double> number = NumberOf(info.value);
  if (!number || info.options.empty()) return false;
  std::string_view form = info.options;
  // Drops one form per step: 5 in Russian gives 2, which leaves "many" of "one|few|many". When the
  // forms run out, the last one stays, which is how kOther works.
  for (size_t left =
           PluralForm(_tables.Languages().at(static_cast<size_t>(_tables.Selected())).code, std::abs(*number));
       left > 0 && form.find('|') != std::string_view::npos; --left)
    form.remove_prefix(form.find('|') + 1);
  form = form.substr(0, form.find('|'));
  // Writes the value itself, so a negative number keeps its sign although its form was chosen
  // without it.
  for (size_t hole; (hole = form.find("{}")) != std::string_view::npos; form.remove_prefix(hole + 2)) {
    info.out += form.substr(0, hole);
    AppendSmartValue(info.out, info.value);
  }
  info.out += form;
  return true;
}

}  // namespace engine
