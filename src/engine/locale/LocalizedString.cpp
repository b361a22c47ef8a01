/*
 * Produces a text from a string table entry together with the string's own arguments and
 * variables. Text hands the tables an OwnValues, which answers selectors from this object.
 * SetReference and SetArguments call Refresh, as does a change of the tables once a handler has
 * been added.
 */
#include "engine/locale/LocalizedString.h"

#include <optional>

#include "engine/base/Text.h"

namespace engine {

namespace {

class OwnValues final : public ISmartSource {
 public:
  explicit OwnValues(const LocalizedString& text) : _text(text) {}

  // Variables win over arguments: "0" means the first argument unless a variable has that name.
  // Answers false for more than one selector and for an index past the end.
  bool TryEvaluateSelector(SelectorInfo& info) const override {
    if (info.selectors.size() != 1) return false;
    const std::string_view name = info.selectors.front();
    if (const auto variable = _text.Variables().Find(name)) {
      info.result = variable->Value();
      return true;
    }
    const std::optional<uint64_t> index = ParseUInt64(name);
    if (!index || *index >= _text.Arguments().size()) return false;
    info.result = _text.Arguments()[*index];
    return true;
  }

 private:
  const LocalizedString& _text;
};

}  // namespace

// Leaves out `_tableChanges`, whose handler holds the other object's `this`.
LocalizedString::LocalizedString(const LocalizedString& other) : LocalizedString(other._table, other._entry) {
  _arguments = other._arguments;
  _variables.ShareFrom(other._variables);
}

LocalizedString& LocalizedString::operator=(const LocalizedString& other) {
  if (this == &other) return *this;
  _table = other._table;
  _entry = other._entry;
  _arguments = other._arguments;
  _variables.ShareFrom(other._variables);
  return *this;
}

void LocalizedString::CopyField(LocalizedString& to, const LocalizedString& from) {
  to = from;
  // Replaces what the assignment took over through ShareFrom.
  to._variables.CopyFrom(from._variables);
}

std::shared_ptr<LocalizedVariable> LocalizedString::Clone() const {
  auto clone = std::make_shared<LocalizedString>();
  CopyField(*clone, *this);
  return clone;
}

void LocalizedString::SetReference(std::string table, EntryReference entry) {
  _table = std::move(table);
  _entry = std::move(entry);
  Refresh();
}

void LocalizedString::SetArguments(std::vector<SmartValue> arguments) {
  _arguments = std::move(arguments);
  Refresh();
}

std::string LocalizedString::Text() const {
  return IsEmpty() ? std::string() : StringTables::Shared().Text(_table, _entry, OwnValues(*this));
}

uint32_t LocalizedString::Hash() const {
  const auto hashOf = [](const auto& value) {
    return static_cast<uint32_t>(std::hash<std::remove_cvref_t<decltype(value)>>()(value));
  };
  // Wraps at 32 bits. The sums below ignore order: argument hashes 1 and 2 add 23 + 46 = 69, just
  // as 2 and 1 do.
  uint32_t hash = (hashOf(_entry.id) ^ hashOf(_entry.key)) * 17 + hashOf(_table) * 11;
  for (const SmartValue& argument : _arguments) hash += hashOf(argument) * 23;
  for (const auto& variable : _variables.All()) hash += variable->Hash() * 19;
  return hash;
}

Subscription LocalizedString::OnChanged(std::function<void()> handler) {
  // Subscribes with the first handler; the check keeps later ones from subscribing again while
  // that is active.
  if (!_tableChanges.IsActive()) _tableChanges = StringTables::Shared().OnChanged([this] { Refresh(); });
  return LocalizedVariable::OnChanged(std::move(handler));
}

}  // namespace engine
