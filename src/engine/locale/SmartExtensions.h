#pragma once

#include "engine/locale/StringTables.h"

// Extensions of SmartFormat for the texts in string tables.
namespace engine {

// Handles {global.account-level}: a variable of a group.
class VariableGroupSource final : public ISmartSource {
 public:
  explicit VariableGroupSource(const StringTables& tables) : _tables(tables) {}
  bool TryEvaluateSelector(SelectorInfo& info) const override;

 private:
  const StringTables& _tables;
};

// Handles {link.Table.Key}: the text of another entry.
class LocalizationLinkSource final : public ISmartSource {
 public:
  explicit LocalizationLinkSource(StringTables& tables) : _tables(tables) {}
  bool TryEvaluateSelector(SelectorInfo& info) const override;

 private:
  StringTables& _tables;
};

// Handles {n:kilo}: a 64-bit integer in thousands.
class KiloFormatter final : public ISmartFormatter {
 public:
  std::string_view Name() const override { return "kilo"; }
  bool TryEvaluateFormat(FormattingInfo& info) const override;
};

// Handles {n:plural:{} hour|{} hours}: the plural form for that number in the selected language. The forms are in the
// order one, few, many, as far as the language has them. {} is the number itself.
class PluralFormatter final : public ISmartFormatter {
 public:
  explicit PluralFormatter(const StringTables& tables) : _tables(tables) {}
  std::string_view Name() const override { return "plural"; }
  bool TryEvaluateFormat(FormattingInfo& info) const override;

 private:
  const StringTables& _tables;
};

}  // namespace engine
