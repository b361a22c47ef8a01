#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/locale/StringTables.h"
#include "engine/locale/Variables.h"

namespace engine {

// A text of the string tables in the player's language, with the values that it shows.
//
//   auto time = std::make_shared<StringVariable>();
//   LocalizedString text("Shop", "opens-in");             // "Opens in {time}"
//   text.Variables().Set("time", time);
//   _watching = text.OnChanged([this] { Redraw(); });
//   time->Set("02:15");                                   // every text with this variable changes
//
// A copy has lists of its own, shares the variables, and nobody watches it. One text can be a variable of another. Main
// thread.
class LocalizedString final : public LocalizedVariable {
 public:
  // A kind of value that described objects can have. With them the variables are copied, too.
  using ValueFamily = LocalizedString;
  static void CopyField(LocalizedString& to, const LocalizedString& from);

  LocalizedString() = default;
  LocalizedString(std::string table, EntryReference entry) : _table(std::move(table)), _entry(std::move(entry)) {}
  LocalizedString(const LocalizedString& other);
  LocalizedString& operator=(const LocalizedString& other);  // those who watch this one stay

  void SetReference(std::string table, EntryReference entry);
  const std::string& Table() const { return _table; }
  const EntryReference& Entry() const { return _entry; }
  bool IsEmpty() const { return _table.empty() || _entry.IsEmpty(); }

  // For {0}, {1} ...
  void SetArguments(std::vector<SmartValue> arguments);
  const std::vector<SmartValue>& Arguments() const { return _arguments; }
  // For {name}.
  VariableList& Variables() { return _variables; }
  const VariableList& Variables() const { return _variables; }

  // As it reads now: empty without reference, "table/entry" when the tables don't have it.
  std::string Text() const;
  SmartValue Value() const override { return Text(); }
  // Of reference, arguments and variables, in their order.
  uint32_t Hash() const override;
  std::shared_ptr<LocalizedVariable> Clone() const override;

  // Called whenever the text may read differently, and by Refresh.
  [[nodiscard]] Subscription OnChanged(std::function<void()> handler) override;
  void Refresh() { _changed.Raise(); }

 private:
  std::string _table;
  EntryReference _entry;
  std::vector<SmartValue> _arguments;
  VariableList _variables{[this] { Refresh(); }};
  Subscription _tableChanges;  // only once somebody watches: most texts are never shown
};

}  // namespace engine
