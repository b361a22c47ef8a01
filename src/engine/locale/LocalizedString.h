#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/locale/StringTables.h"
#include "engine/locale/Variables.h"

namespace engine {

// A translated text from the string tables, with its variables.
//
//   auto time = std::make_shared<StringVariable>();
//   LocalizedString text("Shop", "opens-in");             // "Opens in {time}"
//   text.Variables().Set("time", time);
//   _watching = text.OnChanged([this] { Redraw(); });
//   time->Set("02:15");                                   // every text with this variable changes
//
// A copy has its own lists but shares the variables, and has no observers. A text can be a variable of another text.
// Main thread only.
class LocalizedString final : public LocalizedVariable {
 public:
  // Allows described objects to have fields of this type. Copying such a field also copies the variables.
  using ValueFamily = LocalizedString;
  static void CopyField(LocalizedString& to, const LocalizedString& from);

  LocalizedString() = default;
  LocalizedString(std::string table, EntryReference entry) : _table(std::move(table)), _entry(std::move(entry)) {}
  LocalizedString(const LocalizedString& other);
  LocalizedString& operator=(const LocalizedString& other);  // keeps the observers of this text

  void SetReference(std::string table, EntryReference entry);
  const std::string& Table() const { return _table; }
  const EntryReference& Entry() const { return _entry; }
  bool IsEmpty() const { return _table.empty() || _entry.IsEmpty(); }

  // The values for {0}, {1} ...
  void SetArguments(std::vector<SmartValue> arguments);
  const std::vector<SmartValue>& Arguments() const { return _arguments; }
  // The values for {name}.
  VariableList& Variables() { return _variables; }
  const VariableList& Variables() const { return _variables; }

  // The current text: empty without a reference, "table/entry" when the tables don't have the entry.
  std::string Text() const;
  SmartValue Value() const override { return Text(); }
  // The hash of reference, arguments and variables, in their order.
  uint32_t Hash() const override;
  std::shared_ptr<LocalizedVariable> Clone() const override;

  // Called when the text may have changed, and by Refresh.
  [[nodiscard]] Subscription OnChanged(std::function<void()> handler) override;
  void Refresh() { _changed.Raise(); }

 private:
  std::string _table;
  EntryReference _entry;
  std::vector<SmartValue> _arguments;
  VariableList _variables{[this] { Refresh(); }};
  Subscription _tableChanges;  // set by the first observer, because most texts are never shown
};

}  // namespace engine
