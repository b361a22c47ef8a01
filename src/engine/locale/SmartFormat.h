#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/base/TextFormat.h"

namespace engine {

// A value for a placeholder of a localized text.
using SmartValue = std::variant<std::string, bool, int32_t, int64_t, float>;

struct SelectorInfo {
  std::span<const std::string_view> selectors;  // link, Table and Key for {link.Table.Key}
  SmartValue result;
};

// Provides the values of some placeholders.
class ISmartSource {
 public:
  virtual ~ISmartSource() = default;

  // False passes the placeholder to the next source.
  virtual bool TryEvaluateSelector(SelectorInfo& info) const = 0;
};

struct FormattingInfo {
  const SmartValue& value;
  std::string_view options;  // one|many for {n:plural:one|many}
  std::string& out;
};

// Writes some values in a special format.
class ISmartFormatter {
 public:
  virtual ~ISmartFormatter() = default;

  virtual std::string_view Name() const = 0;
  // False passes the value to the next formatter with that name. If none writes it, the plain text is used.
  virtual bool TryEvaluateFormat(FormattingInfo& info) const = 0;
};

// Appends the value in the player's language.
void AppendSmartValue(std::string& out, const SmartValue& value, std::string_view format = {});

// Replaces the placeholders of localized texts: {0}, {name}, {group.name}, each with an optional format of TextFormat.h
// or the name of a formatter: {0:N0}, {n:plural:{} hour|{} hours}. {{ and }} are braces. An unknown placeholder stays
// unchanged, and is logged once. Main thread only.
class SmartFormat {
 public:
  // Sources and formatters are used in the order in which they were added.
  void AddSource(std::unique_ptr<ISmartSource> source) { _sources.push_back(std::move(source)); }
  void AddFormatter(std::unique_ptr<ISmartFormatter> formatter) { _formatters.push_back(std::move(formatter)); }

  // `own` has the values of this text, and is used first. Values may be texts with placeholders, up to 8 levels.
  std::string Format(std::string_view text, const ISmartSource& own);

 private:
  bool FillHole(std::string& out, std::string_view hole, const ISmartSource& own) const;
  void AppendFormatted(std::string& out, const SmartValue& value, std::string_view format) const;
  void ReportOnce(std::string_view problem, std::string_view text);

  std::vector<std::unique_ptr<ISmartSource>> _sources;
  std::vector<std::unique_ptr<ISmartFormatter>> _formatters;
  std::set<std::string, std::less<>> _reported;
  int _depth = 0;
};

}  // namespace engine
