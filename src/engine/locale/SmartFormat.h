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

// What a hole of a localized text can show.
using SmartValue = std::variant<std::string, bool, int32_t, int64_t, float>;

struct SelectorInfo {
  std::span<const std::string_view> selectors;  // link, Table, Key for {link.Table.Key}
  SmartValue result;
};

// Knows the values of some holes.
class ISmartSource {
 public:
  virtual ~ISmartSource() = default;

  // False leaves the hole to the next source.
  virtual bool TryEvaluateSelector(SelectorInfo& info) const = 0;
};

struct FormattingInfo {
  const SmartValue& value;
  std::string_view options;  // one|many for {n:plural:one|many}
  std::string& out;
};

// Writes some values its own way.
class ISmartFormatter {
 public:
  virtual ~ISmartFormatter() = default;

  virtual std::string_view Name() const = 0;
  // False leaves the value to the next formatter of that name, and at last to its plain text.
  virtual bool TryEvaluateFormat(FormattingInfo& info) const = 0;
};

// As a text for the player's eyes.
void AppendSmartValue(std::string& out, const SmartValue& value, std::string_view format = {});

// Fills the holes of localized texts: {0}, {name}, {group.name}, each with an optional format of TextFormat.h or the
// name of a formatter: {0:N0}, {n:plural:{} hour|{} hours}. {{ and }} are braces. A hole that nobody knows stays as
// written, and is logged once. Main thread.
class SmartFormat {
 public:
  // Asked in the order of adding.
  void AddSource(std::unique_ptr<ISmartSource> source) { _sources.push_back(std::move(source)); }
  void AddFormatter(std::unique_ptr<ISmartFormatter> formatter) { _formatters.push_back(std::move(formatter)); }

  // `own`, the values of this text, is asked first. Values may be texts that are formatted in turn, 8 deep.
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
