#pragma once

#include "engine/locale/StringTables.h"

// What texts can do beside showing their own values.
namespace engine {

// {global.account-level}: a variable of a group.
class VariableGroupSource final : public ISmartSource {
 public:
  explicit VariableGroupSource(const StringTables& tables) : _tables(tables) {}
  bool TryEvaluateSelector(SelectorInfo& info) const override;

 private:
  const StringTables& _tables;
};

// {link.Table.Key}: the text of another entry.
class LocalizationLinkSource final : public ISmartSource {
 public:
  explicit LocalizationLinkSource(StringTables& tables) : _tables(tables) {}
  bool TryEvaluateSelector(SelectorInfo& info) const override;

 private:
  StringTables& _tables;
};

// {n:kilo}: a 64-bit integer in thousands.
class KiloFormatter final : public ISmartFormatter {
 public:
  std::string_view Name() const override { return "kilo"; }
  bool TryEvaluateFormat(FormattingInfo& info) const override;
};

// {n:plural:{} hour|{} hours}: the form that the selected language uses with that number, as many as it has, in the
// order one, few, many. {} is the number itself.
class PluralFormatter final : public ISmartFormatter {
 public:
  explicit PluralFormatter(const StringTables& tables) : _tables(tables) {}
  std::string_view Name() const override { return "plural"; }
  bool TryEvaluateFormat(FormattingInfo& info) const override;

 private:
  const StringTables& _tables;
};

}  // namespace engine
